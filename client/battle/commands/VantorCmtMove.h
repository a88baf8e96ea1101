#pragma once

#include "client/battle/commands/VantorCmtLinearMove.h"

// The place beside which a move ends, and the directions of its offset.
enum class MovePosType : int {
    SELF = 0,          // the owner's place, in the owner's own directions: z is forward
    TARGET = 1,        // the target: z is towards the owner
    FORMATION = 2,     // the middle of the target's side, in the scene's directions; turned round unless the owner is on side 1
    TARGET_FRONT = 3,  // the target; z is the direction in which it looks
};

// Moves the owner. Start and end depend on where owner and target stood when the timeline began, whatever has moved them since.
class VantorCmtMove final : public VantorCmtLinearMove {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;

private:
    static const Class<VantorCmtMove> s_Class;

    Vector3 GetEndPos(const SceneObject& owner) const;

    MovePosType PosType = MovePosType::TARGET;  // the place beside which the move ends
    Vector3 OffsetPos;                          // from the place of PosType to the end of the move: {0, 0, 1.25} is in front of a target
};
