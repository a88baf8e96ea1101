#include "client/story/TutorialLookAt.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void TutorialLookAt::LookAt(const std::string& name) {
    SceneObject* const found = name.empty() ? nullptr : SceneObject::Find(name);
    if (!found)
        return;
    Target = &found->GetTransform();
    _isLooking = true;
}

void TutorialLookAt::StopLookAt() {
    _isLooking = false;
    Target = nullptr;
}

void TutorialLookAt::ResetTransform() {
    GetTransform().SetLocalPosition({});
    GetTransform().SetLocalRotation(Quaternion::Identity);
    GetTransform().SetLocalScale({1, 1, 1});
}

void TutorialLookAt::OnFrame() {
    if (!_isLooking || !Target)
        return;
    const Vector3 way = Target->Position() - GetTransform().Position();
    if (Vector3(way.x, 0, way.z) == Vector3::Zero)
        return;  // right above or below the target, there is no direction to turn to
    GetTransform().SetRotation(Quaternion::Look(way));
    GetTransform().SetLocalEulerAngles({0, GetTransform().LocalEulerAngles().y, 0});
}

const Class<TutorialLookAt> TutorialLookAt::s_Class("TutorialLookAt", [](Builder<TutorialLookAt>& c) {
    c.Base<Behaviour>();
    c.Function("LookAt", &TutorialLookAt::LookAt);
    c.Function("StopLookAt", &TutorialLookAt::StopLookAt);
    c.Function("ResetTransform", &TutorialLookAt::ResetTransform);
    c.Field("Target", &TutorialLookAt::Target);
});
