/*
 * Places an effect at a node of the owner, then moves or stretches it, depending on Mode. Play
 * sets position, scale and direction. It hands a shot to Fly, which adds a timer that OnFrame
 * advances, or a beam to Reach, which sets its length once. Stop hides what isn't a particle
 * before EndEffect takes the effect away, so Play has to show these renderers again when the
 * object is reused.
 */
#include "client/battle/commands/VantorCmtTrack.h"

#include "client/anim/LinearMoveTimer.h"
#include "client/battle/VantorBattleFormation.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

namespace {

// Shows or hides everything but particles, which have to run out.
void ShowAllButSparks(const SceneObject& effect, bool visible) {
    for (Component* const renderer : effect.GetComponentsInChildren(Class<Renderer>::Info()))
        if (!dynamic_cast<ParticleSystem*>(renderer))
            static_cast<Renderer*>(renderer)->SetEnabled(visible);
}

}  // namespace

void VantorCmtTrack::Play() {
    VantorCmtBase::Play();
    m_kFlightTimers.Clear();  // the timer of the last flight may still run, and would move an object that is in use again
    const Ref<SceneObject> start = OwnerCtrl->GetRoot(SelfNode), goal = TargetCtrl->GetRoot(TargetNode);
    const Vector3 from = PlaceOf(*start), way = PlaceOf(*goal) - from;
    if (IsSomebodyElse(*OwnerCtrl) || IsSomebodyElse(*TargetCtrl))
        return;
    PoolCtrl* const shot = BeginEffect(nullptr, false);
    if (!shot)
        return;
    Transform& place = shot->GetTransform();
    place.SetPosition(from);
    place.SetLocalScale(OwnerCtrl->GetTransform().LocalScale());
    place.SetForward(way);
    ShowAllButSparks(shot->GetSceneObject(), true);
    OwnerCtrl->ShowWithIt(shot->GetSceneObject());

    using Formation = VantorBattleFormation;
    const int force = TargetCtrl->ForceID;
    // Each mode listed here returns. With another value, the effect stays at its start, turned to
    // the target.
    switch (Mode) {
    case TrackMode::FLY_TO_TARGET: return Fly(*shot, goal.Get(), Vector3::Up * TargetCtrl->Depth());
    case TrackMode::FLY_TO_TARGET_ROW_CENTER: return Fly(*shot, nullptr, Formation::GetRowCenter(force, TargetCtrl->FormationID));
    case TrackMode::FLY_TO_TARGET_FORMATION_CENTER: return Fly(*shot, nullptr, Formation::GetFormationCenterPos(force));
    case TrackMode::POINT_TO_POINT: return Reach(place, way);
    case TrackMode::POINT_TO_TARGET_FORMATION_CENTER: return Reach(place, Formation::GetFormationCenterPos(force) - from);
    }
}

// For a center, there is no target object, and offset holds the point itself. For a single target,
// it holds the distance upwards from the goal node. The flight takes the whole length of the
// command: a Start of 0.5 and an End of 1.25 give 0.75 seconds.
void VantorCmtTrack::Fly(PoolCtrl& shot, SceneObject* target, const Vector3& offset) {
    const float seconds = End - Start;
    m_kFlightTimers.AddTimer(std::make_shared<LinearMoveTimer>(
        0.0f, seconds, seconds, &shot.GetSceneObject(), target, offset, Acceleration, false, false, false));
}

void VantorCmtTrack::Reach(Transform& beam, const Vector3& way) {
    constexpr float TemplateLength = 10;
    // Turns the beam again, as the way to a center differs from the way to the target node that
    // Play has used.
    beam.SetForward(way);
    const Vector3& scale = beam.LocalScale();
    // x and y keep the scale of the owner, while z comes from the distance: a way of 25 gives 25 /
    // 10 = 2.5.
    beam.SetLocalScale({scale.x, scale.y, way.Length() / TemplateLength});
}

void VantorCmtTrack::OnFrame() {
    // A shot stands still during a pause, since its timer gets no time.
    if (!IsPause())
        m_kFlightTimers.OnUpdate(Clock::DeltaTime());
}

void VantorCmtTrack::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    if (const PoolCtrl* const shot = Effect())
        ShowAllButSparks(shot->GetSceneObject(), false);
    EndEffect(immediately ? 0 : DelayReleaseTime);
}

static const Class<VantorCmtTrack::TrackMode> s_TrackMode("VantorCmtTrack.TrackMode");

const Class<VantorCmtTrack> VantorCmtTrack::s_Class("VantorCmtTrack", [](Builder<VantorCmtTrack>& c) {
    c.Base<VantorCmtEffect>();
    c.Saved("Mode", &VantorCmtTrack::Mode);
    c.Saved("SelfNode", &VantorCmtTrack::SelfNode);
    c.Saved("TargetNode", &VantorCmtTrack::TargetNode);
    c.Saved("DelayReleaseTime", &VantorCmtTrack::DelayReleaseTime);
    c.Saved("Acceleration", &VantorCmtTrack::Acceleration);
});
