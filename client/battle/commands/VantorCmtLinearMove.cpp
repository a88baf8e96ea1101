/*
 * Turns the time that VantorCmtMotion counts into a point between StartPos and EndPos, and puts
 * the owner there.
 */
#include "client/battle/commands/VantorCmtLinearMove.h"

#include "client/actors/VantorActorCtrl.h"
#include "engine/object/Class.h"

#include <cmath>

void VantorCmtLinearMove::Step(Transform& owner, float seconds) { Put(owner, GetPosAtTime(seconds)); }

void VantorCmtLinearMove::Finish(Transform& owner) { Put(owner, EndPos); }

Vector3 VantorCmtLinearMove::GetPosAtTime(float seconds) const {
    const float duration = End - Start;
    // Also catches a duration of 0 before the division.
    if (seconds >= duration)
        return EndPos;
    const float part = seconds / duration;
    // With Acceleration 2, half the time gives 0.25 of the way. 0 is a case of its own, as
    // pow(part, 0) is 1 and would put the owner at the end at once.
    return Lerp(StartPos, EndPos, Acceleration == 0 ? part : std::pow(part, Acceleration));
}

// Keeps a hidden owner below the ground, wherever the move leads.
void VantorCmtLinearMove::Put(Transform& owner, const Vector3& place) const {
    owner.SetPosition({place.x, place.y - (OwnerCtrl ? OwnerCtrl->Depth() : 0), place.z});
}

const Class<VantorCmtLinearMove> VantorCmtLinearMove::s_Class("VantorCmtLinearMove", [](Builder<VantorCmtLinearMove>& c) {
    c.Base<VantorCmtMotion>();
    c.Saved("Acceleration", &VantorCmtLinearMove::Acceleration);
});
