#include "client/ui/controls/uButtonScale.h"

#include "client/anim/tweens/places/uTweenScale.h"
#include "engine/object/SceneObject.h"

void uButtonScale::OnStarted() {
    if (!tweenTarget)
        tweenTarget = RectTransform::Of(&GetTransform());
    if (tweenTarget)
        normalScale = tweenTarget->LocalScale();
}

// Nobody tells the end of a touch then: it would come back grown.
void uButtonScale::OnDisabled() {
    if (m_IsGrown)
        Return(0);
}

void uButtonScale::ScaleTo(const Vector3& scale) {
    m_IsGrown = true;
    Glide(scale, duration);
}

void uButtonScale::Return(float seconds) {
    m_IsGrown = false;
    if (normalScale)
        Glide(*normalScale, seconds);
}

void uButtonScale::Glide(const Vector3& scale, float seconds) {
    if (tweenTarget && normalScale)
        uTweenScale::Begin(tweenTarget->GetSceneObject(), tweenTarget->LocalScale(), scale, seconds, 0);
}

const Class<uButtonScale> uButtonScale::s_Class("Motiva.uButtonScale", [](Builder<uButtonScale>& c) {
    c.Base<Behaviour>();
    c.Saved("tweenTarget", &uButtonScale::tweenTarget);  // none: its own object
    c.Saved("enter", &uButtonScale::enter);              // scale while the pointer is on it
    c.Saved("down", &uButtonScale::down);                // scale while it is pressed
    c.Saved("duration", &uButtonScale::duration);        // seconds from one to the next
});
