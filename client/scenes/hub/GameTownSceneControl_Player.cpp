// The player, and where the player goes.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/actors/EffectSpawner.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolCtrl.h"
#include "client/camera/paths/HeadLookCamera.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/log/Log.h"
#include "engine/navigation/NavMeshAgent.h"

#include <optional>
#include <utility>

// --- Creating the player ---

void GameTownSceneControl::CreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName,
                                           const Vector3& position, bool isRecreate, bool needShadow, int headOffset) {
    // Must run before m_iOwnUserID changes, because RemoveOnePlayer compares with the former id to
    // decide whether the arrow on the ground goes too. In a re-creation the pet stays.
    RemoveOnePlayer(userId, !isRecreate);
    m_bOwnPlayerNeedShadow = needShadow;
    m_iOwnUserID = userId;
    DollControl& doll = AddCharacter(LoadModelType::OwnPlayer, userId, modelName, scalePercent, "OwnPlayer", m_OwnHeroRoot.Get(), position);
    doll.HPOffsetY = headOffset;
    doll.SetBornPos(position, 180);
    PlayerMoveController& own = AddMoveCtrl(doll, userId);
    m_OwnMoveCtrl = &own;
    own.SetIsOwePlayer(true);
    own.SetPlayerMoveInfo(MoveIsUseTimeDelta, MoveDisPerFrame);
    // The timer of the former doll would otherwise go on beside the new one, and the destination
    // would be checked twice as often.
    m_TimerManager.Clear(m_SyncPosTimer);
    m_SyncPosTimer = SetCDTimeCallback(m_fSyncPosTime, {this, &GameTownSceneControl::SyncOwnPlayerDestination});

    m_HeadLookCamera = GetSceneObject().GetComponent<HeadLookCamera>();
    // Without the camera the player has a doll and m_OwnMoveCtrl but no entry in m_PlayerDict, so
    // OwnPlayerGoto returns false.
    if (!m_HeadLookCamera)
        return Log::Error("!!!Can't find HeadLookCamera!!!");
    m_Areas.clear();  // OnTriggerEnter will report the areas in which the player stands
    OnAreasLost();
    FollowOwnPlayer();
    ShowName(own, nickName);
    own.SetStopDistance(OffsetOfDesAndMaster);
    own.StartMoveFunc = {this, &GameTownSceneControl::OnOwnPlayerStartMove};
    own.StopMoveFunc = {this, &GameTownSceneControl::OnOwnPlayerStopMove};
    own.EnterAreaFunc = {this, [this](Collider* area) { OnOwnPlayerArea(*area, true); }};
    own.ExitAreaFunc = {this, [this](Collider* area) { OnOwnPlayerArea(*area, false); }};
    // From here on the methods that search by user id, such as OnePlayerGoto and
    // SetOnePlayerHeadWord, find the own player.
    m_PlayerDict.insert_or_assign(userId, &own);
    own.IsCanJoyStickUntilAutoGoto = IsCanJoyStickUntilAutoGoto;
    // A new player starts without joystick mode. ReCreateOwnPlayer puts the former mode back
    // afterwards.
    own.IsJoyStickMode = false;
    if (!isRecreate)
        PlaySceneObjSounds();
}

void GameTownSceneControl::ReCreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName,
                                             bool hide, bool needShadow, int headOffset) {
    // Replaces the doll while the player carries on as before. Whatever must survive is read from
    // the old controller first, because CreateOwnPlayer removes it, and is handed to the new one
    // afterwards.
    const auto [isThere, position] = GetOwnPlayerPos();
    if (!isThere)
        return;
    // The controller is used without a null check, which relies on GetOwnPlayerPos having found
    // the player.
    const bool isSteered = m_OwnMoveCtrl->IsJoyStickMode, isHeldBack = m_OwnMoveCtrl->IsJoyStickStop;
    const auto* const agent = m_OwnMoveCtrl->GetSceneObject().GetComponent<NavMeshAgent>();
    // The destination counts only while the agent has a path. For a player who stands still the
    // goal stays empty, and the new doll isn't sent anywhere.
    const std::optional<Vector3> goal = agent && agent->HasPath() ? std::optional(agent->Destination()) : std::nullopt;
    const Ref<SceneObject> target = m_OwnMoveCtrl->MoveTargetObj();
    // With the member empty, the removal inside CreateOwnPlayer finds no arrow to delete. It is
    // put back once the new doll stands.
    const Ref<PoolCtrl> arrow = std::exchange(m_GroundEffect, nullptr);
    CreateOwnPlayer(modelName, scalePercent, userId, nickName, position, true, needShadow, headOffset);
    // The pet was kept but still refers to the transform of the removed doll, so it is tied to the
    // new one.
    SetPetFollowOwner(userId);
    SetOwnPlayerShowState(!hide);
    SetCanUseJoyStick(isSteered);
    // The meaning is inverted twice: a stored IsJoyStickStop of true becomes canRun false, which
    // sets IsJoyStickStop to true again.
    SetOwnPlayerCanRunState(!isHeldBack);
    m_GroundEffect = arrow;
    if (!goal)
        return;
    SetOwnPlayerTargetObj(target.Get());
    OwnPlayerGoto(*goal);  // else a player who is just leaving home would stop in the door
}

void GameTownSceneControl::SetOwnPlayerShowState(bool show) {
    if (m_OwnMoveCtrl)
        m_OwnMoveCtrl->SetShowState(show);
}

void GameTownSceneControl::SetOwnPlayerWalkAniSpeed(float speed) {
    DollControl* const doll = OwnPlayerDC();
    // Needs both the animation control and the actor. The speed goes straight to the present actor
    // and isn't remembered here.
    if (VantorActorCtrl* const actor = doll && doll->AniCtrl() ? doll->ActorCtrl() : nullptr)
        actor->SetAnimSpeed(AnimType::WALK, speed);
}

// --- The player's objects ---

DollControl* GameTownSceneControl::OwnPlayerDC() const { return m_OwnMoveCtrl ? m_OwnMoveCtrl->PlayerDoll() : nullptr; }

// Returns the model inside the doll, while OwnPlayerObj returns the object that carries the move
// controller. This one can be null although the player exists.
SceneObject* GameTownSceneControl::GetOwnPlayerObj() const {
    const DollControl* const doll = OwnPlayerDC();
    return doll ? doll->ModelObj() : nullptr;
}

SceneObject* GameTownSceneControl::OwnPlayerObj() const { return m_OwnMoveCtrl ? &m_OwnMoveCtrl->GetSceneObject() : nullptr; }

void GameTownSceneControl::SetOwnHeadWord(const std::string& word, float showSeconds, bool faceCamera) {
    SetOnePlayerHeadWord(m_iOwnUserID, word, showSeconds, faceCamera);
}

// --- Where the player goes ---

bool GameTownSceneControl::OwnPlayerGoto(const Vector3& position) { return OnePlayerGoto(m_iOwnUserID, position); }

bool GameTownSceneControl::OwnPlayerGotoObj(SceneObject& target) {
    PlayerMoveController* const own = Find(m_PlayerDict, m_iOwnUserID);
    return own && own->GotoTargetObj(target, true);
}

void GameTownSceneControl::SetOwnPlayerTargetObj(SceneObject* target) {
    if (m_OwnMoveCtrl)
        m_OwnMoveCtrl->SetTagetObj(target);
}

void GameTownSceneControl::StopOwnPlayerWalk() {
    if (!m_OwnMoveCtrl)
        return;
    // The target is cleared before the walk ends, so that a stop reported from StopWalk carries no
    // target and OnOwnPlayerStopMove doesn't take it for an arrival.
    m_OwnMoveCtrl->SetTagetObj(nullptr);
    m_OwnMoveCtrl->StopWalk();
    DeleteGroundEffect();
}

void GameTownSceneControl::SetOwnPlayerCanRunState(bool canRun) {
    // Stored as its opposite: canRun false sets IsJoyStickStop.
    if (m_OwnMoveCtrl)
        m_OwnMoveCtrl->IsJoyStickStop = !canRun;
}

void GameTownSceneControl::SetCanUseJoyStick(bool can) {
    if (m_OwnMoveCtrl)
        m_OwnMoveCtrl->IsJoyStickMode = can;
}

void GameTownSceneControl::CreateGroundEffect(const Vector3& position) {
    // There is one arrow at most, so the former one is released before the new one takes its place
    // in m_GroundEffect.
    DeleteGroundEffect();
    m_GroundEffect = EffectSpawner::PlayEffectOnPosition("Ui_Arrow_02", position.x, position.y, position.z, 0);
}

void GameTownSceneControl::DeleteGroundEffect() {
    // The member is emptied first, so a second call finds nothing and the effect isn't released
    // twice.
    const Ref<PoolCtrl> effect = std::exchange(m_GroundEffect, nullptr);
    if (effect && effect->IsInitialized())  // its pool may have taken the effect back already
        effect->Release();
}

// Called by the timer from CreateOwnPlayer. It reports where the player is heading, not where the
// player stands, and only when that has changed: a destination of (10, 0, 5) is sent once, and
// then nothing until a new one differs by at least 0.00001.
void GameTownSceneControl::SyncOwnPlayerDestination() {
    const DollControl* const doll = OwnPlayerDC();
    const NavMeshAgent* const agent = doll ? doll->NavAgent() : nullptr;
    if (!agent || Distance(agent->Destination(), m_LastSyncPos) < 1e-5f)
        return;
    m_LastSyncPos = agent->Destination();
    SyncOwnPlayerPos(m_LastSyncPos);
}

void GameTownSceneControl::SyncOwnPlayerPos(const Vector3& position) { m_SyncPosLuaFunc(m_LuaSelf, position); }

void GameTownSceneControl::OnOwnPlayerStartMove(PlayerMoveController*, Vector3, SceneObject*) {
    // While the player leaves or enters home, or a camera animation plays, the camera belongs to
    // that sequence and must not be pulled back to the player.
    if (!m_bLeavingHome && !m_bGoingHome && !m_bCameraAniPlaying)
        FollowOwnPlayer();
}

void GameTownSceneControl::OnOwnPlayerStopMove(PlayerMoveController*, Vector3, SceneObject* target) {
    DeleteGroundEffect();
    // The arrow is gone by now in any case. A stop during those sequences, or one without a
    // target, isn't reported as an arrival.
    if (m_bLeavingHome || m_bGoingHome || m_bCameraAniPlaying || !target)
        return;
    const auto* const view = target->GetComponent<HeadLookCameraConfigObj>();
    // The camera turns only to a place whose flag is set, but the scripts hear of the arrival
    // either way.
    if (view && view->m_IsSetConfigToTarget)
        SetCameraTarget(target->GetTransform(), view->m_Config);
    m_ArriveObjLuaFunc(m_LuaSelf, target);
}
