#pragma once

#include "client/anim/Timer.h"
#include "engine/math/Vector.h"

class SceneObject;

// Moves an object to a point or to another object. The moved object arrives at the end of the move time, and is kept there until the end
// of the hold time. Both times count from the timer's first step.
class LinearMoveTimer : public Timer {
public:
    // The offset goes from the target to where the object moves, in units of the world; a local one turns with the target.
    // Without a target, the offset is the point to move to. With a power above 1, the move begins slowly; 0 makes it even.
    LinearMoveTimer(float triggerTime, float holdTime, float moveTime, SceneObject* obj, SceneObject* target, const Vector3& offset,
                    float power, bool lookAt, bool follow, bool localOffset);

    // Sets the point to move to. With `follow`, this is called in each step, else only in the first.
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
