/*
 * Gives the timeline's commands what they share: the owner and target, a check whether these are
 * still the same characters, rotations and positions, pools, and the pausing of effects. Init has
 * to come first, as it looks up both characters and notes their Turn, with which IsSomebodyElse
 * compares later. PauseEffects keeps the times of paused trails until the pause ends or Init runs
 * again.
 */
#include "client/battle/commands/VantorCmtBase.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/log/Log.h"
#include "engine/model/Animation.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

constexpr float Standstill = 1000000;  // seconds: so long that nothing of a trail disappears in a pause

// The static_cast relies on the list holding nothing but components of class T, for which Info()
// asks.
template <class T, class F> void ForEach(const SceneObject& root, bool inactiveToo, F visit) {
    for (Component* const component : root.GetComponentsInChildren(Class<T>::Info(), inactiveToo))
        visit(*static_cast<T*>(component));
}

}  // namespace

void VantorCmtBase::Init(VantorCmtTimeLineCtrl& ctrl) {
    Playing = Paused = false;
    TrailTimes.clear();
    TimeLineCtrl = &ctrl;
    if (!ctrl.OwnerActor) {
        Log::Error("[VantorCmtAnimation.Play]no OwnerActor on VantorCmtTimeLineCtrl");
        return;
    }
    OwnerCtrl = ctrl.OwnerActor->GetComponent<VantorActorCtrl>();
    if (!OwnerCtrl) {
        Log::Error("[VantorCmtAnimation.Play]no VantorActorCtrl on OwnerActor");
        return;
    }
    m_OwnerTurn = OwnerCtrl->Turn();
    // Nothing is logged here: a timeline may do without a target, but not without an owner.
    if (!ctrl.TargetActor)
        return;
    TargetCtrl = ctrl.TargetActor->GetComponent<VantorActorCtrl>();
    m_TargetTurn = TargetCtrl ? TargetCtrl->Turn() : 0;
}

bool VantorCmtBase::IsSomebodyElse(const VantorActorCtrl& actor) const {
    // Whoever is not the owner is compared with the target's number, so only these two characters
    // may be passed. If one character is both, the owner's number is taken, which is from the same
    // Init.
    return actor.IsSomebodyElse(&actor == OwnerCtrl.Get() ? m_OwnerTurn : m_TargetTurn);
}

SceneObject* VantorCmtBase::Owner() const {
    SceneObject* const owner = TimeLineCtrl ? TimeLineCtrl->OwnerActor.Get() : nullptr;
    // Without an OwnerCtrl there is no Turn to compare, and the object is returned as it is.
    return OwnerCtrl && IsSomebodyElse(*OwnerCtrl) ? nullptr : owner;
}

Vector3 VantorCmtBase::PlaceOf(const SceneObject& part) {
    const auto* const actor = part.GetComponentInParent<VantorActorCtrl>(true);
    // Adding the depth undoes the hiding: a part at height -995 whose character has a Depth of
    // 1000 is reported at height 5.
    return part.GetTransform().Position() + Vector3::Up * (actor ? actor->Depth() : 0);
}

Quaternion VantorCmtBase::TurnRoundTo(const Vector3& way, const Vector3& forward) {
    // The heights are dropped from both directions. With forward (0, 0, 1) and way (1, 5, 0), only
    // the quarter turn from z to x remains.
    return Quaternion::FromTo({forward.x, 0, forward.z}, {way.x, 0, way.z});
}

Quaternion VantorCmtBase::TurnTo(const Vector3& way, const Vector3& forward) {
    const Quaternion round = TurnRoundTo(way, forward);
    // The right factor acts first: after `round`, the character already faces the side of `way`,
    // and the second rotation only has to make up the difference in height.
    return Quaternion::FromTo(round * forward, way) * round;
}

std::shared_ptr<GameObjectPool> VantorCmtBase::CreateCmtPool(const std::string& prefix, PoolRootType rootType, SceneObject* original) {
    // The Id keeps apart the pools of commands that share a prefix, so that ClearCmtPool, which
    // goes by name, clears just this command's pool.
    return PoolModule::Instance().CreatePool(prefix + std::to_string(Id()), original, 1, false, PoolRoots::GetPoolRoot(rootType), nullptr);
}

void VantorCmtBase::ClearCmtPool(const std::shared_ptr<GameObjectPool>& pool) {
    if (pool)
        PoolModule::Instance().Clear(true, pool->Name());
}

void VantorCmtBase::PauseEffects(const SceneObject& root, bool pause) {
    const float speed = pause ? 0 : 1;
    const bool inactiveToo = !pause;  // objects may have been hidden since they were paused
    ForEach<Animation>(root, inactiveToo, [speed](Animation& animation) {
        for (const auto& state : animation.States())
            state->Speed = speed;
    });
    ForEach<Animator>(root, inactiveToo, [speed](Animator& animator) { animator.Speed = speed; });
    ForEach<ParticleSystem>(root, inactiveToo, [speed](ParticleSystem& particles) { particles.SetPlaybackSpeed(speed); });
    ForEach<TrailRenderer>(root, inactiveToo, [this, pause](TrailRenderer& trail) {
        if (pause) {
            // A trail with a time of 0.5 is noted as 0.5, has 1000000 during the pause and gets
            // its 0.5 back afterwards. A trail without an entry keeps the time it has.
            TrailTimes[trail.Id()] = trail.Time();
            trail.SetTime(Standstill);
        } else if (const auto time = TrailTimes.find(trail.Id()); time != TrailTimes.end()) {
            trail.SetTime(time->second);
        }
    });
    if (!pause)
        TrailTimes.clear();
}

const Class<VantorCmtBase> VantorCmtBase::s_Class("VantorCmtBase", [](Builder<VantorCmtBase>& c) {
    c.Base<Behaviour>();
    c.Saved("Start", &VantorCmtBase::Start);
    c.Saved("End", &VantorCmtBase::End);
});
