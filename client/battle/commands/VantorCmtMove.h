#pragma once

#include "client/battle/commands/VantorCmtLinearMove.h"

// What a move ends beside.
enum class MovePosType : int {
    SELF = 0,          // the owner's place, as he looks: z is forward
    TARGET = 1,        // the target: z is towards the owner
    FORMATION = 2,     // the middle of the target's side, in the scene's directions for force 1, and for others from behind
    TARGET_FRONT = 3,  // the target, as it looks
};

// The owner goes somewhere. Both ends are where owner and target stood when the timeline began, whatever has moved them since.
class VantorCmtMove final : public VantorCmtLinearMove {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;

private:
    static const Class<VantorCmtMove> s_Class;

    Vector3 GetEndPos(const SceneObject& owner) const;

    MovePosType PosType = MovePosType::TARGET;  // beside what the way ends
    Vector3 OffsetPos;                          // how far from there, in its directions: {0, 0, 1.25} is so far before a target
};
