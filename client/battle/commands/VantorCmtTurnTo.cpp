/*
 * Turns the owner by blending between two rotations that Play works out once, so a target that
 * moves later isn't followed. Init clears StartRot, and until Play sets it, Step and Finish leave
 * the owner alone.
 */
#include "client/battle/commands/VantorCmtTurnTo.h"

#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/object/Class.h"

void VantorCmtTurnTo::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtMotion::Init(ctrl);
    StartRot.reset();
}

void VantorCmtTurnTo::Play() {
    VantorCmtBase::Play();
    const SceneObject& owner = *TimeLineCtrl->OwnerActor;
    const Vector3 way = PlaceOf(*TimeLineCtrl->TargetActor) - PlaceOf(owner);
    StartRot = owner.GetTransform().Rotation();
    TargetRot = TurnTo(way, owner.GetTransform().Forward()) * *StartRot;
}

void VantorCmtTurnTo::Step(Transform& owner, float seconds) {
    if (!StartRot)
        return;
    // With a length of 2 and both times 0.5, back is 1.5: at 0.25 and at 1.75 seconds, the blend
    // is halfway. A time of 0 makes the turn a jump, without a division by 0.
    const float back = End - Start - ThirdTime;
    if (seconds >= back)
        owner.SetRotation(ThirdTime > 0 ? Lerp(TargetRot, *StartRot, (seconds - back) / ThirdTime) : *StartRot);
    else
        owner.SetRotation(seconds >= FirstTime ? TargetRot : Lerp(*StartRot, TargetRot, seconds / FirstTime));
}

// Sets the exact rotation, as the last Step may come before the way back is complete.
void VantorCmtTurnTo::Finish(Transform& owner) {
    if (StartRot)
        owner.SetRotation(*StartRot);
}

const Class<VantorCmtTurnTo> VantorCmtTurnTo::s_Class("VantorCmtTurnTo", [](Builder<VantorCmtTurnTo>& c) {
    c.Base<VantorCmtMotion>();
    c.Saved("FirstTime", &VantorCmtTurnTo::FirstTime);
    c.Saved("ThirdTime", &VantorCmtTurnTo::ThirdTime);
});
