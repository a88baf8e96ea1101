#include "client/ui/controls/uButtonScale.h"

#include "client/anim/tweens/places/uTweenScale.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void uButtonScale::OnStarted() {
    if (!tweenTarget)
        tweenTarget = RectTransform::Of(&GetTransform());
    if (!tweenTarget)
        return;
    FindNormalScale();
    m_BeganWithoutSize = normalScale->x * normalScale->y == 0;
}

void uButtonScale::FindNormalScale() {
    normalScale = tweenTarget->LocalScale();
    // If a tween makes the button pop in, its scale is still small: the tween's end is the normal one.
    for (Component* const component : tweenTarget->GetSceneObject().GetComponents(Class<uTweenScale>::Info()))
        if (auto& tween = static_cast<uTweenScale&>(*component); tween.IsEnabled() && tween.style == uTweener::Style::Once)
            normalScale = tween.GetDirection() == Direction::Reverse ? tween.from : tween.to;
}

// A disabled component isn't told when the touch ends: the button would still be enlarged when it comes back.
void uButtonScale::OnDisabled() {
    if (IsAsShown())
        tweenTarget->SetLocalScale(*normalScale);
    m_Glide.reset();
    m_Shown.reset();
}

bool uButtonScale::IsAsShown() const { return m_Shown && tweenTarget && Exactly(tweenTarget->LocalScale(), *m_Shown); }

void uButtonScale::ScaleTo(const std::optional<Vector3>& scale) {
    if (!tweenTarget || !normalScale)
        return;
    // The button had no size at first. Now it is touched, so something has given it its normal scale since.
    if (m_BeganWithoutSize && !IsAsShown())
        FindNormalScale();
    m_Shown = tweenTarget->LocalScale();
    m_Glide = {*m_Shown, scale.value_or(*normalScale)};
}

void uButtonScale::OnFrame() {
    if (!m_Glide)
        return;
    if (!IsAsShown())
        return m_Glide.reset();
    m_Glide->Seconds += Clock::UnscaledDeltaTime();
    const float part = m_Glide->Seconds < duration ? m_Glide->Seconds / duration : 1;
    m_Shown = m_Glide->From + (m_Glide->To - m_Glide->From) * part;
    tweenTarget->SetLocalScale(*m_Shown);
    if (part == 1)
        m_Glide.reset();
}

const Class<uButtonScale> uButtonScale::s_Class("Motiva.uButtonScale", [](Builder<uButtonScale>& c) {
    c.Base<Behaviour>();
    c.Saved("tweenTarget", &uButtonScale::tweenTarget);  // none: its own object
    c.Saved("enter", &uButtonScale::enter);              // scale from when the pointer enters the button until it presses
    c.Saved("down", &uButtonScale::down);                // scale while the button is pressed
    c.Saved("duration", &uButtonScale::duration);        // seconds that each change of the scale takes
});
