// The door between the town and the player's home, and the camera's flights when the player comes out.
//
// The door's animator has the states "Default" and "DoorOpen", and the bool parameters "DoorOpen" and "DoorClose". The
// camera's animator plays a flight while its bool parameter "IsPlay" is true. The flight over the town ends with the
// state "Camera_02", and the flight while the player comes out ends with "Camera_03".
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/audio/AudioManager.h"
#include "client/camera/paths/HeadLookCamera.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/model/Animator.h"
#include "engine/navigation/NavMeshAgent.h"

#include <utility>

namespace {

constexpr int DoorSound = 235;
constexpr float PetWaits = 1;  // seconds from when the player has left home until the pet follows

}  // namespace

// --- One way at a time ---

void GameTownSceneControl::AddHomeStep(float delaySeconds, const Callback<void()>& step) {
    m_HomeSteps.push_back(m_TimerManager.Wait(delaySeconds, step));
}

// Cancels the way out or home that is under way. If another one began beside it, both would move the player and the door.
void GameTownSceneControl::StopHomeAnis() {
    for (const TimerMgr::Handle& step : std::exchange(m_HomeSteps, {}))
        m_TimerManager.Clear(step);
    if (m_bCameraAniWatch || m_bCameraAniPlaying)
        StopCameraMoveAni();
    m_bCameraAniWatch = m_bComingOut = m_bLeavingHome = m_bGoingHome = false;
}

// Brings the door back to how it was, for a player who leaves the town while coming out or going home.
void GameTownSceneControl::EndHomeAnis() {
    StopHomeAnis();
    CloseHomeDoor();
    SetHomeDoorObstacleState(true);
    m_EnterTownCallback = {};
}

// --- The door ---

void GameTownSceneControl::OpenHomeDoor() {
    if (!m_HomeDoorAnimator || m_HomeDoorAnimator->GetBool("DoorOpen") || !m_HomeDoorAnimator->CurrentState().IsName("Default"))
        return;
    m_HomeDoorAnimator->SetBool("DoorClose", false);
    m_HomeDoorAnimator->SetBool("DoorOpen", true);
    AudioManager::PlayEffect(DoorSound);
}

void GameTownSceneControl::CloseHomeDoor() {
    if (!m_HomeDoorAnimator)
        return;
    m_HomeDoorAnimator->SetBool("DoorOpen", false);  // or it would open again
    if (m_HomeDoorAnimator->GetBool("DoorClose") || !m_HomeDoorAnimator->CurrentState().IsName("DoorOpen"))
        return;
    m_HomeDoorAnimator->SetBool("DoorClose", true);
    AudioManager::PlayEffect(DoorSound);
}

void GameTownSceneControl::UpdateHomeDoor() {
    const DollControl* const own = OwnPlayerDC();
    NavMeshAgent* const agent = own ? own->NavAgent() : nullptr;
    if (m_bLeavingHome && agent && agent->IsOnNavMesh() && agent->RemainingDistance() <= agent->StoppingDistance()) {
        m_bLeavingHome = false;
        AddHomeStep(PetWaits, {this, [this] { SetPetFollowOwner(m_iOwnUserID); }});
    }
    if (!m_HomeDoorAnimator)
        return;
    const AnimatorStateInfo door = m_HomeDoorAnimator->CurrentState();
    if (door.IsName("DoorOpen") && door.NormalizedTime >= 1)
        m_HomeDoorAnimator->SetBool("DoorOpen", false);
    else if (door.IsName("Default"))
        m_HomeDoorAnimator->SetBool("DoorClose", false);
}

// --- The flights ---

bool GameTownSceneControl::FindHeadLookCamera() {
    if (!m_HeadLookCamera)
        m_HeadLookCamera = GetSceneObject().GetComponent<HeadLookCamera>();
    return m_HeadLookCamera.Get();
}

// Does nothing without a flight: the camera would wait for its end for ever.
void GameTownSceneControl::PlayCameraMoveAni(AnimatorController* flight) {
    if (!m_CameraMoveAnimator || !flight)
        return;
    CameraAniState(true);
    m_CameraMoveAnimator->SetEnabled(true);
    m_CameraMoveAnimator->SetController(flight);
    m_CameraMoveAnimator->SetBool("IsPlay", true);
    m_bCameraAniWatch = true;
}

void GameTownSceneControl::StopCameraMoveAni() {
    m_bCameraAniPlaying = false;
    CameraAniState(false);
    if (m_CameraMoveAnimator)
        m_CameraMoveAnimator->SetBool("IsPlay", false);
}

void GameTownSceneControl::UpdateCameraMoveAni() {
    if (!m_CameraMoveAnimator || !m_bCameraAniWatch)
        return;
    const AnimatorStateInfo flight = m_CameraMoveAnimator->CurrentState();
    const bool isOverTown = flight.IsName("Camera_02");
    if (!isOverTown && !flight.IsName("Camera_03"))
        return;
    m_bCameraAniWatch = false;
    m_bCameraAniPlaying = true;
    AddHomeStep(
        flight.Length, {this, isOverTown ? &GameTownSceneControl::TryPlayLeaveHome : &GameTownSceneControl::OnEnterTownAniFinished});
}

void GameTownSceneControl::OnEnterTownAniFinished() {
    StopCameraMoveAni();
    std::exchange(m_EnterTownCallback, {})();
}

// --- Out of the home ---

void GameTownSceneControl::EnterTownWithFirstEnterTownAni(const Callback<void()>& onLanded) {
    m_EnterTownCallback = onLanded;
    if (!FindHeadLookCamera() || !m_FirstFlight)
        return;
    StopHomeAnis();
    m_bComingOut = true;
    PlayCameraMoveAni(m_FirstFlight.Get());
    SetOwnPlayerShowState(false);
    CanClick = false;
}

void GameTownSceneControl::EnterTownWithLeaveHomeAni(const Callback<void()>& onLanded) {
    m_EnterTownCallback = onLanded;
    FindHeadLookCamera();
    TryPlayLeaveHome();
}

void GameTownSceneControl::TryPlayLeaveHome() {
    StopHomeAnis();
    m_bComingOut = true;
    CanClick = false;
    OpenHomeDoor();
    SetCanUseJoyStick(false);
    SetHomeDoorObstacleState(false);
    PlayCameraMoveAni(m_RuntimeAnimatorController.Get());
    AddHomeStep(OwnPlayerLeaveHomeDoorOpenTime, {this, &GameTownSceneControl::OnLeaveHomeDoorOpened});
}

void GameTownSceneControl::OnLeaveHomeDoorOpened() {
    if (m_OwnMoveCtrl) {
        SetOwnPlayerShowState(true);
        PlaceOwnPlayerAndGoto(SceneObjEnum::Other_Born0, 180, SceneObjEnum::PF_Born);
        FollowOwnPlayer();  // the camera may have looked at something before
        m_bLeavingHome = true;
    }
    CanClick = true;
    AddHomeStep(OwnPlayerLeaveHomeAniTime, {this, &GameTownSceneControl::OnLeaveHomeFinished});
}

void GameTownSceneControl::OnLeaveHomeFinished() {
    m_bComingOut = false;
    if (m_CameraMoveAnimator)
        m_CameraMoveAnimator->SetEnabled(false);
    SetCanUseJoyStick(true);
    SetHomeDoorObstacleState(true);
}

void GameTownSceneControl::EnterTownWithNoAni() {
    const bool isSkipped = m_bComingOut;
    StopHomeAnis();
    m_EnterTownCallback = {};
    if (isSkipped) {
        SetOwnPlayerShowState(true);
        // Puts the player in front of their home, unless they are out already or scripts have put them somewhere else.
        const Vector3 inside = GetSceneObjPos(SceneObjEnum::Other_Born0).second, outside = GetSceneObjPos(SceneObjEnum::PF_Born).second;
        if (Distance(GetOwnPlayerPos().second, inside) < Distance(outside, inside))
            PlaceOwnPlayerAndGoto(SceneObjEnum::PF_Born, 180, SceneObjEnum::PF_Born);
        SetHomeDoorObstacleState(true);
    }
    SetPetFollowOwner(m_iOwnUserID);
    if (FindHeadLookCamera()) {
        FollowOwnPlayer();
        m_HeadLookCamera->ChangeCameraImmediately = true;
        m_HeadLookCamera->CameraAniState(true, false);
        m_HeadLookCamera->CameraAniState(false, true);
    }
    CanClick = true;
    if (m_CameraMoveAnimator)
        m_CameraMoveAnimator->SetController(m_RuntimeAnimatorController.Get());
    OpenHomeDoor();
}

// --- Home ---

void GameTownSceneControl::TryPlayGoHome(float delaySeconds, const Callback<void()>& onHome) {
    StopHomeAnis();
    m_EnterTownCallback = {};
    CanClick = false;
    if (m_OwnMoveCtrl) {
        SetOwnPlayerShowState(true);
        PlaceOwnPlayerAndGoto(SceneObjEnum::PF_Born, 0, SceneObjEnum::Other_Born0);
        m_bGoingHome = true;
    }
    OpenHomeDoor();
    AddHomeStep(delaySeconds, {this, [this, onHome] {
                                   CloseHomeDoor();
                                   SetOwnPlayerShowState(false);
                                   m_bGoingHome = false;
                                   onHome();
                               }});
    if (m_OwnMoveCtrl)
        m_OwnMoveCtrl->SetStopDistance(0);  // so that the player walks all the way into the home
    SendPetToScenePoint(m_iOwnUserID, SceneObjEnum::Other_BornPet);
}

void GameTownSceneControl::PlaceOwnPlayerAndGoto(SceneObjEnum from, float yaw, SceneObjEnum to) {
    const auto [hasStart, start] = GetSceneObjPos(from);
    const auto [hasEnd, end] = GetSceneObjPos(to);
    DollControl* const own = OwnPlayerDC();
    if (!own || !hasStart || !hasEnd)
        return;
    auto [found, place] = RandomPoint(start, 0.5f);
    if (!found)
        place = RandomPoint(start, 5).second;
    own->SetBornPos(place, yaw);
    SetOwnPlayerTargetObj(nullptr);  // else the former target would count as reached here
    OwnPlayerGoto(end);
}

void GameTownSceneControl::SendPetToScenePoint(int userId, SceneObjEnum place) {
    SetPetFollowOwner(userId, false);
    PlayerMoveController* const pet = Find(m_PetDict, userId);
    const DollControl* const doll = pet ? pet->PlayerDoll() : nullptr;
    const auto [isThere, position] = GetSceneObjPos(place);
    if (doll && doll->NavAgent() && isThere)
        doll->NavAgent()->SetDestination(position);
}
