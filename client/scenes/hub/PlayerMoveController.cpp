// How characters walk, and how the player steers their own.
#include "client/scenes/hub/PlayerMoveController.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/audio/AudioManager.h"
#include "client/scripting/Util.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshSurface.h"
#include "engine/object/Class.h"

#include <cmath>

namespace {

constexpr float AngularSpeed = 1000;
constexpr float GroundWithin = 10;
constexpr float ArrivalTolerance = 0.5f;
// Inputs up to a length of 0.1 are ignored, as 0.1 squared is 0.01.
constexpr float DeadZone = 0.01f;  // squared length of the joystick's input that counts as none
constexpr float LeastWay = 0.2f;   // part of a step: a player who gets less far stands in front of a wall

}  // namespace

// --- Who it is ---

void PlayerMoveController::Init() {
    // Later calls do nothing, even if the first one found no doll or agent. SetIsOwePlayer has to
    // come before this, since the code below reads m_IsOwnPlayer for the turning and for the
    // collider.
    if (std::exchange(m_IsInited, true))
        return;
    m_PlayerDoll = GetSceneObject().GetComponentInChildren<DollControl>(true);
    m_NavAgent = GetSceneObject().GetComponent<NavMeshAgent>();
    if (NavMeshAgent* const agent = Agent()) {
        ApplySettings(*agent);
        agent->SetSpeed(m_Speed);
        agent->SetAcceleration(m_Acceleration);
    }
    // LookAlong turns the player's own character instead. This asks m_NavAgent rather than
    // Agent(), so it also reaches an agent that is disabled at the moment.
    if (m_NavAgent && m_IsOwnPlayer)
        m_NavAgent->SetTurnsObject(false);
    UpdateCapsuleCollider();
}

DollControl* PlayerMoveController::PlayerDoll() {
    // Others may ask for the doll before the first frame has run Init.
    if (!m_PlayerDoll)
        Init();
    return m_PlayerDoll.Get();
}

NavMeshAgent* PlayerMoveController::Agent() const { return m_NavAgent && m_NavAgent->IsActiveAndEnabled() ? m_NavAgent.Get() : nullptr; }

VantorActorCtrl* PlayerMoveController::Actor() const { return m_PlayerDoll ? m_PlayerDoll->ActorCtrl() : nullptr; }

// --- How it goes ---

void PlayerMoveController::ApplySettings(NavMeshAgent& agent) {
    agent.SetHeight(1.65f);
    agent.SetRadius(0.01f);
    agent.SetAngularSpeed(AngularSpeed);
    agent.SetAvoidanceQuality(ObstacleAvoidance::Low);
}

void PlayerMoveController::SetPlayerSpeed(float speed, float acceleration) {
    m_Speed = speed;
    m_Acceleration = acceleration;
    if (NavMeshAgent* const agent = Agent()) {
        agent->SetSpeed(speed);
        agent->SetAcceleration(acceleration);
    }
}

void PlayerMoveController::SetStopDistance(float distance) {
    NavMeshAgent* const agent = Agent();
    if (!agent)
        return;
    m_StopDistance = distance;
    // FindRest doesn't look at the stopping distance. Without this, a resting character would go
    // on skipping its frames and never act on the new distance.
    m_Rest.reset();
    agent->SetStoppingDistance(distance);
}

void PlayerMoveController::SetPlayerMoveInfo(bool useDeltaTime, float fixedStepSeconds) {
    m_UseDeltaTime = useDeltaTime;
    m_FixedStepTime = fixedStepSeconds;
}

float PlayerMoveController::StepSeconds() const {
    const float frame = Clock::DeltaTime();
    // With the fixed time, a step has the same length however long the frame took: at speed 3.5
    // and 0.018 seconds, a full push moves 0.063 units.
    return m_UseDeltaTime || frame == 0 ? frame : m_FixedStepTime;  // while game time is paused, characters stand still
}

void PlayerMoveController::SetTargetDirection(const Vector3& step) {
    if (NavMeshAgent* const agent = Agent()) {
        agent->Move(step);
        LookAlong(step);
    }
}

// People stand upright, also where the ground rises.
void PlayerMoveController::LookAlong(const Vector3& direction) {
    // A direction straight up or down has no level part, and the character keeps its rotation.
    const Vector3 level = Vector3(direction.x, 0, direction.z).Normalized();
    if (level != Vector3::Zero)
        GetTransform().SetRotation(Quaternion::Look(level));
}

// --- Where it goes ---

bool PlayerMoveController::GotoTarget(const Vector3& target, bool snapToNavMesh, bool* arrived) {
    if (arrived)
        *arrived = false;
    NavMeshAgent* const agent = Agent();
    if (!agent)
        return false;
    const Vector3 place = GetTransform().Position();
    // If there is no ground near the target, the target itself is tried, and SetDestination
    // decides.
    const Vector3 goal = snapToNavMesh ? NavMesh::Sample(target, GroundWithin).value_or(target) : target;
    // With a stopping distance of 3, a goal less than 3.5 units away counts as reached.
    if (agent->StoppingDistance() + ArrivalTolerance > Vector3(goal.x - place.x, 0, goal.z - place.z).Length()) {
        if (arrived)
            *arrived = true;
        if (std::exchange(m_Way, Way::None) != Way::None) {  // ends the present walk, which would report a second arrival
            agent->ResetPath();
            m_IsWalkingAni = false;
            StopWalkAni();
        }
        // For other characters, StopMoveFunc isn't called here, even if a walk was cut short.
        // Their callers learn of the arrival from `arrived`.
        if (m_IsOwnPlayer)
            Tell(StopMoveFunc);
        return false;
    }
    if (!agent->SetDestination(goal))
        return false;
    agent->Resume();
    LookAlong(goal - place);
    m_IsJoyStickMoving = false;  // else UpdateJoyStick would end this walk together with the one by joystick
    // A walk that has already begun stays Begun when it gets a new target, so StartMoveFunc isn't
    // called a second time.
    if (m_Way == Way::None)
        m_Way = Way::Given;
    return true;
}

bool PlayerMoveController::GotoTargetObj(SceneObject& target, bool snapToNavMesh, bool* arrived) {
    // Set first, because GotoTarget may call StopMoveFunc, which is given this object. It stays
    // set even if the character can't set out.
    m_MoveTargetObj = &target;
    return GotoTarget(target.GetTransform().Position(), snapToNavMesh, arrived);
}

void PlayerMoveController::SetTagetObj(SceneObject* target) { m_MoveTargetObj = target; }
SceneObject* PlayerMoveController::MoveTargetObj() const { return m_MoveTargetObj.Get(); }

void PlayerMoveController::StopMove() {
    // Only redirects the agent. m_Way and the animation stay as they are until OnFrame finds the
    // remaining distance below the stopping distance and calls Arrive, which reports the stop.
    if (NavMeshAgent* const agent = Agent())
        agent->SetDestination(GetTransform().Position());
}

void PlayerMoveController::StopWalk() {
    NavMeshAgent* const agent = Agent();
    if (m_IsOwnPlayer && agent)
        agent->Warp(GetTransform().Position());
}

float PlayerMoveController::remainingDistance() { return m_NavAgent->RemainingDistance(); }

void PlayerMoveController::Tell(const MoveFunc& who) {
    if (who)
        who(this, m_PlayerDoll ? m_PlayerDoll->GetTransform().Position() : GetTransform().Position(), m_MoveTargetObj.Get());
}

// --- Each frame ---

void PlayerMoveController::OnFrame() {
    if (m_HeadWordTimer)
        m_TimerManager.OnUpdate(Clock::DeltaTime());
    // Resting can't keep the joystick from being read, as m_Rest is never set for the player's own
    // character. The test of Actor() also ensures that m_PlayerDoll exists for the code below.
    if (IsResting() || !Actor() || (m_IsOwnPlayer && IsJoyStickMode && UpdateJoyStick()))
        return;
    NavMeshAgent* const agent = Agent();
    if (!agent)
        return;
    // Init or SetPlayerSpeed may have run while the agent was disabled.
    agent->SetStoppingDistance(m_StopDistance);
    agent->SetSpeed(m_Speed);
    agent->SetAcceleration(m_Acceleration);
    // A different angular speed is the sign that this agent hasn't had its settings yet, as when
    // it was disabled during Init.
    if (agent->AngularSpeed() != AngularSpeed)
        ApplySettings(*agent);
    if (PetTarget && FollowTarget(*agent))
        return;

    if (m_IsOwnPlayer)
        MoveEars();
    if (Transform& doll = m_PlayerDoll->GetTransform(); &doll != &GetTransform())
        doll.SetLocalRotation(GetTransform().LocalRotation());
    const float remaining = agent->RemainingDistance();
    if (remaining < agent->StoppingDistance())
        return Arrive();
    if (std::isinf(remaining))
        return;  // off the mesh
    KeepWalkAni();
    // Reports the start in the first frame that still has way to go, not in GotoTarget. That
    // includes walks that FollowTarget begins, for which m_Way was None.
    if (std::exchange(m_Way, Way::Begun) != Way::Begun)
        Tell(StartMoveFunc);
}

// Most characters stand still most of the time: their frames are skipped.
bool PlayerMoveController::IsResting() const {
    // The places are compared exactly, so the slightest move of PetTarget wakes the character, and
    // so does a new version of the ground.
    return m_Rest && m_Way == Way::None && m_NavAgent && !m_NavAgent->HasPath() && *m_Rest == FindRest();
}

PlayerMoveController::Rest PlayerMoveController::FindRest() const {
    return {GetTransform().Position(), PetTarget ? std::optional(PetTarget->Position()) : std::nullopt, NavMeshSurface::Version()};
}

void PlayerMoveController::Arrive() {
    // This runs in each frame of standing still, and only the first of them has a walk to end. The
    // player's own character gets no m_Rest: a skipped frame would return before UpdateJoyStick.
    if (!m_IsWalkingAni && !WalkTimeline() && m_Way == Way::None) {
        if (!m_IsOwnPlayer)
            m_Rest = FindRest();
        return;
    }
    m_IsWalkingAni = false;
    // Cleared before the callback, which may call GotoTarget again and set m_Way anew.
    m_Way = Way::None;
    StopWalkAni();
    Tell(StopMoveFunc);
}

void PlayerMoveController::MoveEars() {
    m_HasEars = true;
    AudioManager::CameraModuleMode = false;
    AudioManager::SetAudioListenerPos(GetTransform().Position());
}

// Returns true when there is nothing else to do in this frame.
bool PlayerMoveController::FollowTarget(NavMeshAgent& agent) {
    const Vector3 target = PetTarget->Position();
    if (IsJoyStickMode) {
        const Vector3 way = target - m_PlayerDoll->GetTransform().Position();
        // When close enough, OnFrame goes on to its own check for arrival, which ends the
        // animation.
        if (!(way.Length() > agent.StoppingDistance()))
            return false;
        agent.ResetPath();
        SetTargetDirection(way.Normalized() * m_Speed * StepSeconds());
        KeepWalkAni();
        return true;
    }
    if (agent.SetDestination(target))
        return false;
    // The agent can't take the target as its destination, so the character is put down on the
    // ground near it, agent and doll alike.
    if (const std::optional<Vector3> ground = NavMesh::Sample(target, GroundWithin)) {
        agent.Warp(*ground);
        m_PlayerDoll->GetTransform().SetPosition(*ground);
    }
    return false;
}

// Returns whether the joystick steers the player in this frame.
bool PlayerMoveController::UpdateJoyStick() {
    const Vector3 input(Input::Axis("Horizontal"), 0, Input::Axis("Vertical"));
    const bool isOnWay = IsCanJoyStickUntilAutoGoto && m_Way != Way::None;
    if (input.SquaredLength() <= DeadZone || IsJoyStickStop || isOnWay) {
        // Only the first frame after a push stops the walk. Returning false lets OnFrame go on to
        // Arrive, which calls StopMoveFunc.
        if (std::exchange(m_IsJoyStickMoving, false))
            StopMove();
        return false;
    }
    m_MoveTargetObj = nullptr;
    MoveEars();
    // Only at the start of a push: drops an automatic walk without calling StopMoveFunc for it,
    // and announces the joystick once.
    if (!std::exchange(m_IsJoyStickMoving, true)) {
        m_Way = Way::None;
        if (NavMeshAgent* const agent = Agent())
            agent->ResetPath();
        Util::CallMethod("EventManager", "OnGlobalEvent", "OnJoystickModeBegin");
    }
    // The input isn't normalized, so half a push walks at half speed.
    const Vector3 step = input * m_Speed * StepSeconds(), place = GetTransform().Position();
    SetTargetDirection(step);
    // Compares the way really made with the step: of 0.063 units, less than 0.0126 counts as
    // blocked. While the game is paused both are 0, which doesn't count, and the animation goes
    // on.
    if (Distance(GetTransform().Position(), place) < LeastWay * step.Length())
        RestWalkAni();
    else
        KeepWalkAni();
    return true;
}

const Class<PlayerMoveController> PlayerMoveController::s_Class("PlayerMoveController", [](Builder<PlayerMoveController>& c) {
    c.Base<Behaviour>();
    c.Function("StopWalkAni", &PlayerMoveController::StopWalkAni);
});
