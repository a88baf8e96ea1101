/*
 * Feeds the tween's factor to a slider, looked up anew at each step.
 */
#include "client/anim/tweens/elements/uTweenSlider.h"

#include "client/anim/tweens/TweenedTrack.h"
#include "engine/controls/Slider.h"
#include "engine/object/Class.h"

uTweenSlider* uTweenSlider::Begin(Slider& slider, float from, float to, float duration, float delay) {
    return BeginBetween<uTweenSlider>(slider.GetSceneObject(), from, to, duration, delay);
}

void uTweenSlider::OnTweenUpdate(float factor, bool) {
    // Takes the factor and not Between(factor): at 0.25 the slider gets 0.25, whether from and to
    // are 0 and 1 or 20 and 80.
    if (Slider* const slider = TweenedTrack::Find<Slider>(*this, "uTweenSlider"))
        slider->SetValue(TweenedTrack::Shown(factor, NeedCarry));
}

const Class<uTweenSlider> uTweenSlider::s_Class("Motiva.uTweenSlider", [](Builder<uTweenSlider>& c) {
    c.Base<uTween<float>>();
    c.Saved("NeedCarry", &uTweenSlider::NeedCarry);
});
