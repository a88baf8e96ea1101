/*
 * Feeds the tween's factor to a slider, either as it is or mirrored around the middle of from and
 * to.
 */
#include "client/anim/tweens/elements/uTweenSliderExt.h"

#include "client/anim/tweens/TweenedTrack.h"
#include "engine/controls/Slider.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

uTweenSliderExt* uTweenSliderExt::Begin(Slider& slider, float from, float to, float duration, float delay) {
    return BeginBetween<uTweenSliderExt>(slider.GetSceneObject(), from, to, duration, delay);
}

Slider* uTweenSliderExt::CacheSlider() const { return TweenedTrack::Find<Slider>(*this, "uTweenSliderExt"); }

void uTweenSliderExt::SetSliderValue(float value) {
    // With transpose, from 0.2, to 0.6 and a value of 0.5, the slider gets 0.3; a value of 1 would
    // give -0.2, which is clamped to 0. Without transpose, the false keeps a value of exactly 1 a
    // full slider.
    if (Slider* const slider = CacheSlider())
        slider->SetValue(transpose ? Math::Clamp01(from + to - value) : TweenedTrack::Shown(value, false));
}

const Class<uTweenSliderExt> uTweenSliderExt::s_Class("Motiva.uTweenSliderExt", [](Builder<uTweenSliderExt>& c) {
    c.Base<uTween<float>>();
    c.Field("transpose", &uTweenSliderExt::transpose);
    c.Property("cacheSlider", &uTweenSliderExt::CacheSlider);
    c.Property("sliderValue", nullptr, &uTweenSliderExt::SetSliderValue);
    c.Function("Begin", &uTweenSliderExt::Begin);
});
