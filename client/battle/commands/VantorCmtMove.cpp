/*
 * Works out both ends of the move once, in Init; the inherited Step and Finish then place the
 * owner from them.
 */
#include "client/battle/commands/VantorCmtMove.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/object/Class.h"

void VantorCmtMove::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtMotion::Init(ctrl);
    StartPos = EndPos = PlaceOf(*ctrl.OwnerActor);  // the owner stays there if GetEndPos throws, as without a target
    EndPos = GetEndPos(*ctrl.OwnerActor);
}

// Needs StartPos and TimeLineCtrl, so Init sets them before the call.
Vector3 VantorCmtMove::GetEndPos(const SceneObject& owner) const {
    const auto& target = TimeLineCtrl->TargetActor;
    switch (PosType) {
    case MovePosType::SELF: return StartPos + owner.GetTransform().Rotation() * OffsetPos;
    case MovePosType::TARGET: {
        const Vector3 place = PlaceOf(*target);
        // With the owner at {0, 0, 0}, the target at {0, 0, 5} and an offset of {0, 0, 1.25}, z
        // points back to the owner, and the move ends at {0, 0, 3.75}.
        return place + Quaternion::Look(StartPos - place) * OffsetPos;
    }
    case MovePosType::FORMATION: {
        // The owner's side decides the sign, though the centre is the target's: {1, 0, 2} becomes
        // {-1, 0, -2} unless the owner is on side 1.
        const float side = OwnerCtrl->ForceID == 1 ? 1 : -1;
        return VantorBattleFormation::GetFormationCenterPos(TargetCtrl->ForceID) +
               Vector3(side * OffsetPos.x, OffsetPos.y, side * OffsetPos.z);
    }
    case MovePosType::TARGET_FRONT: return PlaceOf(*target) + target->GetTransform().Rotation() * OffsetPos;
    }
    return StartPos;
}

static const Class<MovePosType> s_MovePosType("MovePosType");

const Class<VantorCmtMove> VantorCmtMove::s_Class("VantorCmtMove", [](Builder<VantorCmtMove>& c) {
    c.Base<VantorCmtLinearMove>();
    c.Saved("PosType", &VantorCmtMove::PosType);
    c.Saved("OffsetPos", &VantorCmtMove::OffsetPos);
});
