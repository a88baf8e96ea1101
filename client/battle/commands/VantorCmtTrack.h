#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/anim/TimerMgr.h"
#include "client/battle/commands/VantorCmtEffect.h"

// Plays an effect between the owner and the target: a shot that flies, or a beam that is stretched from one to the other. The template
// of a beam is 10 long along z. Scripts decide when the target is hurt and numbers appear.
class VantorCmtTrack final : public VantorCmtEffect {
public:
    enum class TrackMode : int {
        FLY_TO_TARGET = 0,
        FLY_TO_TARGET_ROW_CENTER = 1,
        FLY_TO_TARGET_FORMATION_CENTER = 2,    // the middle of the target's side
        POINT_TO_POINT = 3,                    // a beam to the target
        POINT_TO_TARGET_FORMATION_CENTER = 4,  // a beam to the middle of the target's side
    };

    void Stop(bool immediately) override;
    void Play() override;

    void OnFrame() override;

private:
    static const Class<VantorCmtTrack> s_Class;

    void Fly(PoolCtrl& shot, SceneObject* target, const Vector3& offset);
    static void Reach(Transform& beam, const Vector3& way);

    TrackMode Mode = TrackMode::FLY_TO_TARGET;
    RootType SelfNode = RootType::ROOT;    // the part of the owner's model where the effect starts
    RootType TargetNode = RootType::ROOT;  // the part of the target's model where the effect ends, unless Mode names a center
    float DelayReleaseTime = 0;            // seconds after the command's end in which the last particles may still be seen
    float Acceleration = 0;                // of a shot: above 1, it starts slowly; with 0, it keeps an even speed

    TimerMgr m_kFlightTimers;
};
