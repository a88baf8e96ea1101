/*
 * Shakes an object by random offsets that shrink as the tween goes on. The placement is recorded
 * once, before the first change, and each offset is added to that record, not to where the object
 * is now. Steps and direct calls of SetValue take the same way, which shakeType and space choose.
 */
#include "client/anim/tweens/places/uTweenShake.h"

#include "engine/base/Random.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

uTweenShake* uTweenShake::Begin(SceneObject& object, const Vector3& limit, float duration, float delay) {
    const Ref tween = uTweener::Begin<uTweenShake>(object, duration);
    tween->limit = limit;
    tween->delay = delay;
    tween->EndIfInstant();
    return tween.Get();
}

Transform* uTweenShake::Target() {
    // Called for its effect: it records the placement before the caller gets a Transform that it
    // could change.
    Origin();
    return &GetTransform();
}

const uTweenShake::Placement& uTweenShake::Origin() {
    // Filled once and not renewed. All five values are taken together, so shakeType or space can
    // change later and still find an unshaken value.
    if (!m_Origin) {
        const Transform& own = GetTransform();
        m_Origin = {own.LocalPosition(), own.Position(), own.LocalScale(), own.LocalEulerAngles(), own.EulerAngles()};
    }
    return *m_Origin;
}

void uTweenShake::OnTweenUpdate(float factor, bool) {
    // With a limit of 10, a factor of 0.75 leaves offsets from -2.5 to 2.5. At 1 nothing is left,
    // which puts the object back.
    const Vector3 most = limit * (1 - factor);
    const float x = Random::Float(-most.x, most.x), y = Random::Float(-most.y, most.y), z = Random::Float(-most.z, most.z);
    SetValue({x, y, z});
}

void uTweenShake::SetValue(const Vector3& offset) {
    // Has to come first, as ShakePosition reads the offset from here.
    m_Offset = offset;
    if (shakeType == eShake::Position)
        ShakePosition();
    else if (shakeType == eShake::Scale)
        GetTransform().SetLocalScale(Origin().LocalScale + offset);
    else if (space == Space::Local)
        GetTransform().SetLocalEulerAngles(Origin().LocalEulerAngles + offset);
    else
        GetTransform().SetEulerAngles(Origin().EulerAngles + offset);
}

void uTweenShake::ShakePosition() {
    const bool isLocal = space == Space::Local;
    // Counted from the origin, so offsets don't add up: from 100, offsets of 5 and then -3 give
    // 105 and then 97.
    const Vector3 position = (isLocal ? Origin().LocalPosition : Origin().Position) + m_Offset;
    Transform& own = GetTransform();
    if (RectTransform* const rect = RectTransform::Of(&own))
        isLocal ? rect->SetAnchoredPosition(Vector2(position)) : rect->SetAnchoredPosition3D(position);
    else
        isLocal ? own.SetLocalPosition(position) : own.SetPosition(position);
}

const Class<uTweenShake> uTweenShake::s_Class("Motiva.uTweenShake", [](Builder<uTweenShake>& c) {
    c.Base<uTweener>();
    c.Saved("limit", &uTweenShake::limit);
    c.Field("space", &uTweenShake::space);
    c.Field("shakeType", &uTweenShake::shakeType);
    // Reading this property also records the origin, if that hasn't happened yet.
    c.Property("target", &uTweenShake::Target);
    c.Property("value", &uTweenShake::Value, &uTweenShake::SetValue);
    c.Function("Begin", &uTweenShake::Begin);
    c.Function("SetShakeType", &uTweenShake::SetShakeType);
});

namespace {

const Class<eShake> s_TypeClass("Motiva.eShake");

const Class<uTweenShake::Space> s_SpaceClass("Motiva.uTweenShake.Space");

}  // namespace
