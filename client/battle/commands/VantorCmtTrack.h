#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/anim/TimerMgr.h"
#include "client/battle/commands/VantorCmtEffect.h"

// A shot or a beam: an effect that flies from the owner to the target, or one that reaches from one to the other. The template of a
// beam is 10 long along z. Scripts decide when the target is hurt and numbers appear.
class VantorCmtTrack final : public VantorCmtEffect {
public:
    enum class TrackMode : int {
        FLY_TO_TARGET = 0,
        FLY_TO_TARGET_ROW_CENTER = 1,
        FLY_TO_TARGET_FORMATION_CENTER = 2,  // the middle of the target's side
        POINT_TO_POINT = 3,                  // reaches to the target
        POINT_TO_TARGET_FORMATION_CENTER = 4,
    };

    void Stop(bool immediately) override;
    void Play() override;

    void OnFrame() override;

private:
    static const Class<VantorCmtTrack> s_Class;

    void Fly(PoolCtrl& shot, SceneObject* target, const Vector3& offset);
    static void Reach(Transform& beam, const Vector3& way);

    TrackMode Mode = TrackMode::FLY_TO_TARGET;
    RootType SelfNode = RootType::ROOT;    // of the owner's model
    RootType TargetNode = RootType::ROOT;  // of the target's
    float DelayReleaseTime = 0;            // seconds that particles have to run out
    float Acceleration = 0;                // above 1 it begins slowly; 0 goes evenly

    TimerMgr m_kFlightTimers;
};
