/*
 * Turns the owner a little further in each frame, and restores the rotation noted in Init at the
 * end.
 */
#include "client/battle/commands/VantorCmtRotate.h"

#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

void VantorCmtRotate::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtMotion::Init(ctrl);
    StartRotation = ctrl.OwnerActor->GetTransform().Rotation();
}

void VantorCmtRotate::Step(Transform& owner, float seconds) {
    const float frame = Clock::DeltaTime();
    // The speed is that of the frame's end: with 180 and 90, after 1 second, a frame of 0.1 turns
    // by 0.1 * (180 + 1.1 * 90) = 27.9 degrees.
    owner.Rotate({0, frame * (RotateSpeed + (seconds + frame) * Acceleration), 0});
}

void VantorCmtRotate::Finish(Transform& owner) { owner.SetRotation(StartRotation); }

const Class<VantorCmtRotate> VantorCmtRotate::s_Class("VantorCmtRotate", [](Builder<VantorCmtRotate>& c) {
    c.Base<VantorCmtMotion>();
    c.Saved("RotateSpeed", &VantorCmtRotate::RotateSpeed);
    c.Saved("Acceleration", &VantorCmtRotate::Acceleration);
});
