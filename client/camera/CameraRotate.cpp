/*
 * Turns the object to the target first, then carries it along a circle about the vertical axis; at
 * a speedMod of 0.1, a full round takes 180 seconds.
 */
#include "client/camera/CameraRotate.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

void CameraRotate::OnFrame() {
    if (!target)
        return;
    const Vector3 targetPosition = target->Position();
    GetTransform().LookAt(targetPosition);
    GetTransform().RotateAround(targetPosition, Vector3::Up, Clock::DeltaTime() * 20 * speedMod);
}

const Class<CameraRotate> CameraRotate::s_Class("CameraRotate", [](Builder<CameraRotate>& c) {
    c.Base<Behaviour>();
    c.Saved("target", &CameraRotate::target);
    c.Saved("speedMod", &CameraRotate::speedMod);
});
