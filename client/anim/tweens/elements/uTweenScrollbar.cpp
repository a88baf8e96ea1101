/*
 * Turns each step's amount, from `from` to `to`, into the size of a scroll bar's handle.
 */
#include "client/anim/tweens/elements/uTweenScrollbar.h"

#include "client/anim/tweens/TweenedTrack.h"
#include "engine/controls/Scrollbar.h"
#include "engine/object/Class.h"

uTweenScrollbar* uTweenScrollbar::Begin(Scrollbar& bar, float from, float to, float duration, float delay) {
    return BeginBetween<uTweenScrollbar>(bar.GetSceneObject(), from, to, duration, delay);
}

Scrollbar* uTweenScrollbar::CacheScrollbar() const { return TweenedTrack::Find<Scrollbar>(*this, "uTweenScrollbar"); }

void uTweenScrollbar::SetScrollbarValue(float amount) {
    // The bar is looked up at each call. Shown brings the amount into the bar's range, so from 0
    // to 2.5 the bar fills up twice and then halfway.
    if (Scrollbar* const bar = CacheScrollbar())
        bar->SetSize(TweenedTrack::Shown(amount, NeedCarry));
}

const Class<uTweenScrollbar> uTweenScrollbar::s_Class("Motiva.uTweenScrollbar", [](Builder<uTweenScrollbar>& c) {
    c.Base<uTween<float>>();
    c.Field("NeedCarry", &uTweenScrollbar::NeedCarry);
    c.Property("cacheScrollbar", &uTweenScrollbar::CacheScrollbar);
    // The nullptr stands in the getter's place: this property can only be set.
    c.Property("ScrollbarValue", nullptr, &uTweenScrollbar::SetScrollbarValue);
    c.Function("Begin", &uTweenScrollbar::Begin);
});
