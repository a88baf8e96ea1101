#pragma once

#include "client/battle/commands/VantorCmtMotion.h"

// Moves the timeline's owner in a straight line. Derived classes set StartPos and EndPos.
class VantorCmtLinearMove : public VantorCmtMotion {
protected:
    void Step(Transform& owner, float seconds) override;
    void Finish(Transform& owner) override;

    Vector3 StartPos, EndPos;

private:
    static const Class<VantorCmtLinearMove> s_Class;

    Vector3 GetPosAtTime(float seconds) const;
    void Put(Transform& owner, const Vector3& place) const;

    float Acceleration = 0;  // above 1, the move begins slowly; below 1, it ends slowly; 0 and 1: even
};
