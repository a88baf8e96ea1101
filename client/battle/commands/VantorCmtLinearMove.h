#pragma once

#include "client/battle/commands/VantorCmtMotion.h"

// Moves its owner in a straight line. Derived classes say from where to where.
class VantorCmtLinearMove : public VantorCmtMotion {
protected:
    void Step(Transform& owner, float seconds) override;
    void Finish(Transform& owner) override;

    Vector3 StartPos, EndPos;

private:
    static const Class<VantorCmtLinearMove> s_Class;

    Vector3 GetPosAtTime(float seconds) const;
    void Put(Transform& owner, const Vector3& place) const;

    float Acceleration = 0;  // above 1 it begins slowly, below 1 it ends so; 0 goes evenly
};
