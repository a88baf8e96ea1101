#pragma once

#include "client/anim/Timer.h"
#include "engine/math/Vector.h"

class SceneObject;

// Moves an object to a point or to another object. One step later than its time says, it is there, and stays until the hold time is over.
class LinearMoveTimer : public Timer {
public:
    // The offset belongs to the target, and turns with it if it is a local one; its length is that of the world. Without a target,
    // it is the point itself. With a power above 1, the way begins slowly; 0 goes evenly.
    LinearMoveTimer(float triggerTime, float holdTime, float moveTime, SceneObject* obj, SceneObject* target, const Vector3& offset,
                    float power, bool lookAt, bool follow, bool localOffset);

    // Where it goes from now on. One that follows does this in each step, others only in the first.
    virtual void UpdateTargetPos();

protected:
    void OnTimerInit() override;
    void OnTimerUpdate(float stepTime) override;

private:
    float WayAt(float time) const;

    float MoveTime, MoveElapsed = 0;
    Ref<SceneObject> GameObj, TargetObj;
    Vector3 Offset, TargetPos;
    float Power;
    bool LookAtTarget, FollowTarget, LocalOffset;
};
