#include "client/anim/LinearMoveTimer.h"

#include "engine/object/SceneObject.h"

#include <cmath>

namespace {

constexpr float Instant = 0.0001f;

// 0 for a scale of 0: a target that is flat along an axis can't have a local offset there.
float InUnitsOf(float scale, float length) { return scale == 0 ? 0 : length / scale; }

}  // namespace

LinearMoveTimer::LinearMoveTimer(float triggerTime, float holdTime, float moveTime, SceneObject* obj, SceneObject* target,
                                 const Vector3& offset, float power, bool lookAt, bool follow, bool localOffset)
    : Timer(triggerTime, holdTime),
      MoveTime(moveTime),
      GameObj(obj),
      TargetObj(target),
      Offset(offset),
      Power(power),
      LookAtTarget(lookAt),
      FollowTarget(follow),
      LocalOffset(localOffset) {
    if (!LocalOffset || !TargetObj)
        return;
    const Vector3 scale = TargetObj->GetTransform().WorldScale();
    Offset = {InUnitsOf(scale.x, offset.x), InUnitsOf(scale.y, offset.y), InUnitsOf(scale.z, offset.z)};
}

void LinearMoveTimer::UpdateTargetPos() {
    if (!TargetObj)
        TargetPos = Offset;
    else if (const Transform& target = TargetObj->GetTransform(); LocalOffset)
        TargetPos = target.TransformPoint(Offset);
    else
        TargetPos = target.Position() + Offset;
}

void LinearMoveTimer::OnTimerInit() {
    if (!FollowTarget)
        UpdateTargetPos();
}

void LinearMoveTimer::OnTimerUpdate(float stepTime) {
    if (FollowTarget)
        UpdateTargetPos();
    Transform& place = GameObj->GetTransform();
    if (LookAtTarget)
        place.LookAt(TargetPos);
    const float left = MoveTime - MoveElapsed + stepTime;
    if (MoveElapsed >= MoveTime)
        place.SetPosition(TargetPos);
    else if (MoveElapsed > Instant && left > Instant)
        place.SetPosition(Lerp(place.Position(), TargetPos, (WayAt(MoveElapsed) - WayAt(MoveElapsed - stepTime)) / left));
    MoveElapsed += stepTime;
}

// Returns how far the move should be after this time, as the time that an even move needs to get as far.
float LinearMoveTimer::WayAt(float time) const {
    if (Power == 0)
        return time;
    const float part = time / MoveTime;
    return part > Instant ? std::pow(part, Power) * MoveTime : part;
}
