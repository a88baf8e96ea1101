// Who is in the town and who is seen.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/actors/BubbleInfo.h"
#include "client/audio/AudioManager.h"
#include "client/looks/GameTownShaderControl.h"
#include "client/scenes/ShadowProjector.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/object/Class.h"

// --- Coming and going ---

PlayerMoveController* GameTownSceneControl::Find(const Walkers& among, int id) {
    const auto found = among.find(id);
    return found == among.end() ? nullptr : found->second.Get();
}

std::pair<bool, Vector3> GameTownSceneControl::PlaceOf(const PlayerMoveController* who) {
    return who ? std::pair(true, who->GetTransform().Position()) : std::pair(false, Vector3());
}

DollControl& GameTownSceneControl::AddCharacter(LoadModelType type, int id, const std::string& modelName, int scalePercent,
                                                const std::string& name, Transform* parent, const Vector3& position) {
    constexpr DollTypeEnum Types[] = {
        DollTypeEnum::None, DollTypeEnum::Player, DollTypeEnum::OtherPlayer, DollTypeEnum::Pet, DollTypeEnum::Npc};
    const bool walks = type != LoadModelType::Npc, canBeTapped = type == LoadModelType::OtherPlayer;
    return *AddDoll(modelName, scalePercent, name, parent, Types[static_cast<int>(type)], walks, false, canBeTapped, position,
                    {this, [this, id, type](DollControl* doll) { OnModelLoaded(doll, id, type); }});
}

PlayerMoveController& GameTownSceneControl::AddMoveCtrl(DollControl& doll, int id) const {
    auto* const who = doll.GetSceneObject().GetOrAddComponent<PlayerMoveController>();
    who->Init();
    who->PlayerID = id;
    who->SetPlayerSpeed(PlayerMoveSpeed, PlayerMoveAcceleration);
    return *who;
}

void GameTownSceneControl::ShowName(PlayerMoveController& who, const std::string& nickName) const {
    who.SetPlayerName(nickName, true, CheckCameraCanViewLength, CheckCameraCanViewBound);
}

void GameTownSceneControl::RemoveFrom(Walkers& list, int id, bool delayed) {
    const auto entry = list.extract(id);
    if (entry && entry.mapped())
        RemovePlayer(*entry.mapped(), delayed);
}

// Empties the list first: scripts that are called meanwhile may add others.
void GameTownSceneControl::RemoveAllFrom(Walkers& list) {
    for (const auto& [id, who] : std::exchange(list, {}))
        if (who)
            RemovePlayer(*who, false);
}

// Ignores dolls that were removed while their models loaded.
void GameTownSceneControl::OnModelLoaded(DollControl* doll, int id, LoadModelType type) {
    const auto registered = m_DollDict.find(doll->Name());
    if (registered == m_DollDict.end() || registered->second != doll)
        return;
    if (type == LoadModelType::OwnPlayer)
        SetOwnPlayerWalkAniSpeed(PlayerMoveAniSpeed);
    else if (!m_bCanHideObjShow)
        doll->SetModelActive(false);
    m_LoadModelOkFunc(id, type);
}

void GameTownSceneControl::Release() {
    EndHomeAnis();
    ShadowProjector::RemoveAllShadowCasterList();
    SetOwnPlayerShowState(true);
    RemoveAllPlayer();
    DeleteGroundEffect();
    AudioManager::SetAudioListenerPos({});
    AudioManager::CameraModuleMode = true;
    StopSceneObjSounds();
    RemoveAllNpc();
    m_Areas.clear();
    m_AreaCameraConfigs.clear();
    StopAreaEffects();
    StopCameraMoveAni();
    SetCanHideObjShowState(true, false, true);  // as if no screen covered the town any more
    ReleaseAll();
}

void GameTownSceneControl::OnFrame() {
    SceneDollBase::OnFrame();
    LeaveClosedAreas();
    UpdateCameraMoveAni();
    UpdateHomeDoor();
    if (m_PanRecognizer)
        KeepPanOffJoystick();
}

// After a Release, the camera and the audio listener belong to the next scene, so Release must not run a second time.
void GameTownSceneControl::OnDestroyed() {
    if (!m_PlayerDict.empty() || !m_NpcDict.empty())
        Release();
    DeleteGroundEffect();
    TappedScene::OnDestroyed();
}

// --- Who is seen ---

void GameTownSceneControl::SetCanHideObjShowState(bool show, bool keepSceneParts, bool canClick) {
    m_bCanHideObjShow = show;
    if (!keepSceneParts)
        for (const Ref<SceneObject>& part : m_CabHideSceneRoot)
            if (part)
                part->SetActive(show);
    CanClick = canClick;
    BubbleInfo::SetUICanvas3DObjShow(show);
    ShowDolls(show, false);
}

void GameTownSceneControl::ShowDolls(bool show, bool alsoHiddenOnes) {
    for (const Walkers* const list : {&m_PlayerDict, &m_PetDict, &m_NpcDict})
        for (const auto& [id, who] : Walkers(*list))  // a copy: scripts that are called meanwhile may remove characters
            if (DollControl* const doll = who ? who->PlayerDoll() : nullptr)
                doll->SetModelActive(show && (alsoHiddenOnes || who->IsShown()));
}

void GameTownSceneControl::ResetModelShadowCaster() {
    ShadowProjector::RemoveAllShadowCasterList();
    const auto cast = [](PlayerMoveController* who) {
        const DollControl* const doll = who ? who->PlayerDoll() : nullptr;
        if (doll && doll->ModelObj())
            ShadowProjector::AddShadowCasterList(doll->ModelObj(), true, true);
    };
    if (m_bOwnPlayerNeedShadow)
        cast(m_OwnMoveCtrl.Get());
    if (m_bOwnPetNeedShadow)
        cast(Find(m_PetDict, m_iOwnUserID));
}

void GameTownSceneControl::AddHologramMaterial(const SceneObject* obj) { GameTownShaderControl::AddToBody(obj, hologramMat.Get()); }

void GameTownSceneControl::RemoveHologramMaterial(const SceneObject* obj) { GameTownShaderControl::RemoveFromBody(obj, "S_GT_Town_01"); }

// --- What scripts are told ---

void GameTownSceneControl::SetClickObjCallbackLuaFunc(ScriptTable self, ScriptFunction click, ScriptFunction clickEnd,
                                                      ScriptFunction arrive, ScriptFunction syncPos, ScriptFunction delayClick) {
    m_LuaSelf = std::move(self);
    m_ClickObjLuaFunc = std::move(click);
    m_ClickEndLuaFunc = std::move(clickEnd);
    m_ArriveObjLuaFunc = std::move(arrive);
    m_SyncPosLuaFunc = std::move(syncPos);
    m_DelayClickLuaFunc = std::move(delayClick);
}

static const Class<LoadModelType> s_LoadModelType("LoadModelType");

const Class<GameTownSceneControl> GameTownSceneControl::s_Class("GameTownSceneControl", [](Builder<GameTownSceneControl>& c) {
    using Town = GameTownSceneControl;
    c.Base<TappedScene>();
    c.Saved("m_OwnHeroRoot", &Town::m_OwnHeroRoot);      // the parent of the player and their pet
    c.Saved("m_OtherHeroRoot", &Town::m_OtherHeroRoot);  // the parent of other players and their pets
    c.Saved("m_SceneObjsRoot", &Town::m_SceneObjsRoot);  // contains the places, in groups: see SceneObjEnum
    c.Saved("OffsetOfDesAndMaster", &Town::OffsetOfDesAndMaster);
    c.Saved("OffsetOfPetAndMaster", &Town::OffsetOfPetAndMaster);
    // Opens and closes the door of the player's home. Needs the states "Default" and "DoorOpen", and the bool
    // parameters "DoorOpen" and "DoorClose".
    c.Saved("m_HomeDoorAnimator", &Town::m_HomeDoorAnimator);
    // Moves the main camera during its flights. Its controller has the flight over the town, which has to begin when
    // the bool parameter "IsPlay" becomes true, and to end with the state "Camera_02".
    c.Saved("m_CameraMoveAnimator", &Town::m_CameraMoveAnimator);
    // The camera's flight while the player leaves home. Has to begin when the bool parameter "IsPlay" becomes true,
    // and to end with the state "Camera_03".
    c.Saved("m_RuntimeAnimatorController", &Town::m_RuntimeAnimatorController);
    c.Saved("m_CabHideSceneRoot", &Town::m_CabHideSceneRoot);  // objects that SetCanHideObjShowState hides and shows, too
    c.Saved("hologramMat", &Town::hologramMat);                // for AddHologramMaterial; has to be named S_GT_Town_01
    c.Field("PlayerMoveSpeed", &Town::PlayerMoveSpeed);
    c.Field("MoveIsUseTimeDelta", &Town::MoveIsUseTimeDelta);
    c.Field("MoveDisPerFrame", &Town::MoveDisPerFrame);
    c.Field("PlayerMoveAcceleration", &Town::PlayerMoveAcceleration);
    c.Field("PlayerMoveAniSpeed", &Town::PlayerMoveAniSpeed);
    c.Field("m_fSyncPosTime", &Town::m_fSyncPosTime);
    c.Field("IsCanJoyStickUntilAutoGoto", &Town::IsCanJoyStickUntilAutoGoto);
    c.Field("CheckCameraCanViewLength", &Town::CheckCameraCanViewLength);
    c.Field("CheckCameraCanViewBound", &Town::CheckCameraCanViewBound);
    c.Field("OwnPlayerLeaveHomeDoorOpenTime", &Town::OwnPlayerLeaveHomeDoorOpenTime);
    c.Field("OwnPlayerLeaveHomeAniTime", &Town::OwnPlayerLeaveHomeAniTime);
    c.Variable("ClickObjFunc", &Town::ClickObjFunc);
    c.Variable("PanLeftCallback", &Town::PanLeftCallback);
    c.Variable("CanClick", &Town::CanClick);  // false: the scene ignores taps and drags; the joystick still works

    c.Function("GetInst", &Town::GetInst);
    c.Function("LoadSceneNode", &Town::LoadSceneNode);
    c.Function("Release", &Town::Release);
    c.Function("SetCanHideObjShowState", &Town::SetCanHideObjShowState);
    c.Function("SetAllDollShowState", &Town::SetAllDollShowState);
    c.Function("ResetModelShadowCaster", &Town::ResetModelShadowCaster);
    c.Function("AddHologramMaterial", &Town::AddHologramMaterial);
    c.Function("RemoveHologramMaterial", &Town::RemoveHologramMaterial);

    c.Function("CreateOwnPlayer", &Town::CreateOwnPlayer);
    c.Function("ReCreateOwnPlayer", &Town::ReCreateOwnPlayer);
    c.Function("OwnPlayerGoto", &Town::OwnPlayerGoto);
    c.Function("OwnPlayerGotoObj", &Town::OwnPlayerGotoObj);
    c.Function("SetOwnPlayerTargetObj", &Town::SetOwnPlayerTargetObj);
    c.Function("StopOwnPlayerWalk", &Town::StopOwnPlayerWalk);
    c.Function("SyncOwnPlayerPos", &Town::SyncOwnPlayerPos);
    c.Function("GetOwnPlayerPos", &Town::GetOwnPlayerPos);
    c.Function("GetOwnPlayerObj", &Town::GetOwnPlayerObj);
    c.Property("OwnPlayerObj", &Town::OwnPlayerObj);  // the object that moves the player's model
    c.Property("OwnPetObj", &Town::OwnPlayerObj);  // the same as OwnPlayerObj, and not the pet: for that, use GetPetObj
    c.Function("SetOwnHeadWord", &Town::SetOwnHeadWord);
    c.Function("SetOwnPlayerCanRunState", &Town::SetOwnPlayerCanRunState);
    c.Function("SetCanUseJoyStick", &Town::SetCanUseJoyStick);
    c.Function("SetOwnPlayerCanClick", &Town::SetOwnPlayerCanClick);
    c.Function("CreateGroundEffect", &Town::CreateGroundEffect);
    c.Function("DeleteGroundEffect", &Town::DeleteGroundEffect);

    c.Function("CreateOtherPlayer", &Town::CreateOtherPlayer);
    c.Function("OnePlayerGoto", &Town::OnePlayerGoto);
    c.Function("RemoveOnePlayer", &Town::RemoveOnePlayer);
    c.Function("RemoveAllPlayer", &Town::RemoveAllPlayer);
    c.Function("GetOnePlayerPos", &Town::GetOnePlayerPos);
    c.Function("SetOnePlayerHeadWord", &Town::SetOnePlayerHeadWord);
    c.Function("ModifyPlayerNickName", &Town::ModifyPlayerNickName);

    c.Function("CreatePet", &Town::CreatePet);
    c.Function("ReCreatePet", &Town::ReCreatePet);
    c.Function("RemoveOnePet", &Town::RemoveOnePet);
    c.Function("GetPetPos", &Town::GetPetPos);
    c.Function("GetOwnPetPos", &Town::GetOwnPetPos);
    c.Function("GetPetObj", &Town::GetPetObj);
    c.Function("RandomPoint", &Town::RandomPoint, Defaults(s_fRandomPointRadius));

    c.Function("GetSceneObj", &Town::GetSceneObj);
    c.Function("GetSceneObjPos", &Town::GetSceneObjPos);
    c.Function("GetSceneBubbleInfo", &Town::GetSceneBubbleInfo);
    c.Function("ChangeGameObjectNameToSceneObjEnum", &Town::ChangeGameObjectNameToSceneObjEnum);
    c.Function("SetSceneObjHeadLookCameraTarget", &Town::SetSceneObjHeadLookCameraTarget);
    c.Function("SetHomeDoorObstacleState", &Town::SetHomeDoorObstacleState);

    c.Function("EnterTownWithFirstEnterTownAni", &Town::EnterTownWithFirstEnterTownAni);
    c.Function("EnterTownWithLeaveHomeAni", &Town::EnterTownWithLeaveHomeAni);
    c.Function("TryPlayLeaveHome", &Town::TryPlayLeaveHome);
    c.Function("EnterTownWithNoAni", &Town::EnterTownWithNoAni);
    c.Function("TryPlayGoHome", &Town::TryPlayGoHome);

    c.Function("CreateNPC", &Town::CreateNPC);
    c.Function("RemoveOneNpc", &Town::RemoveOneNpc);
    c.Function("RemoveAllNpc", &Town::RemoveAllNpc);
    c.Function("LetNPCPlayAni", &Town::LetNPCPlayAni);
    c.Function("SetOneNPCHeadWord", &Town::SetOneNPCHeadWord);
    c.Function("SetNpcShowState", &Town::SetNpcShowState);

    c.Function("CameraAniState", &Town::CameraAniState);
    c.Function("ResetCameraTarget", &Town::ResetCameraTarget);
    c.Function("GetHeadLookCameraYawAngle", &Town::GetHeadLookCameraYawAngle);
    c.Function("WorldToScreenPoint", &Town::WorldToScreenPoint);

    // Sets a function that is called repeatedly while a finger drags, with the place where the drag began, in pixels.
    c.Function("SetPanLeftCallbackFunc", &Town::SetPanLeftCallbackFunc);
    c.Function("SetPanCheckMoveValue", &Town::SetPanCheckMoveValue);
    // Sets the lower left area of the screen in which taps go through the screens of AddExcludeOnVGUIModuleList, as parts of
    // width and height.
    c.Function("SetJoyStickUIPenetrateArea", &Town::SetJoyStickUIPenetrateArea);

    c.Function("SetClickObjCallbackLuaFunc", &Town::SetClickObjCallbackLuaFunc);
    c.Function("SetLoadModelOkFunc", &Town::SetLoadModelOkFunc);
});
