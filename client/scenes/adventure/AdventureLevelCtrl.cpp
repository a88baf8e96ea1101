// The player and the pet, and setting up and releasing the level.
#include "client/scenes/adventure/AdventureLevelCtrl.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/camera/SubCamera.h"
#include "client/scenes/ShadowProjector.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Class.h"
#include "engine/physics/Collider.h"

#include <utility>

namespace {

constexpr float BornYaw = 90;  // degrees: the player looks to the right, where the level goes on

// A missing root becomes a null transform here, so the callers can pass it on without a check of
// their own.
Transform* PlaceOf(const Ref<SceneObject>& root) { return root ? &root->GetTransform() : nullptr; }

// The percentage is converted to float before the division: 150 gives 1.5 on each axis, where
// whole numbers would give 1.
Vector3 Scale(int percent) { return Vector3::One * (static_cast<float>(percent) / 100); }

}  // namespace

DollControl* AdventureLevelCtrl::DollOf(PlayerMoveController* who) { return who ? who->PlayerDoll() : nullptr; }

// Null at any step, be it the mover, its doll or the doll's actor, gives null, so callers need
// only one check at the end.
VantorActorCtrl* AdventureLevelCtrl::ActorOf(PlayerMoveController* who) {
    DollControl* const doll = DollOf(who);
    return doll ? doll->ActorCtrl() : nullptr;
}

// Gives the doll a new mover, so nothing that was set on a former one carries over. The caller has
// to set speeds, distances and links again afterwards. The doll's rotation must be final before
// this call, because it is handed on to the model here.
PlayerMoveController& AdventureLevelCtrl::MoveAnew(DollControl& doll) {
    doll.SetRot(doll.GetTransform().LocalEulerAngles());  // turns the doll's model, too, which may be drawn in this frame
    // The former mover goes at once, before the new one is added, so that the object doesn't have
    // two of them.
    if (auto* const former = doll.GetSceneObject().GetComponent<PlayerMoveController>())
        DestroyNow(former);
    auto* const mover = doll.GetSceneObject().AddComponent<PlayerMoveController>();
    mover->Init();
    return *mover;
}

// --- The player ---

void AdventureLevelCtrl::CreateOwnPlayer(const std::string& modelName, int scalePercent, int playerId, const std::string&,
                                         const Vector3& position, float, bool, bool needShadow) {
    // The load callback needs only the doll that it is given and fields of this level, not the
    // mover that is made below. It therefore doesn't matter whether the model arrives before or
    // after the rest of this function has run.
    DollControl& doll = *AddDoll(modelName, scalePercent, "OwnPlayer", PlaceOf(PlayerRoot), DollTypeEnum::Player, true, false, false,
                                 position, WhenOwnLoaded(&AdventureLevelCtrl::PlayerModelObj, needShadow));
    PlayerMoveObj = &doll.GetSceneObject();
    doll.GetTransform().SetLocalScale(Scale(scalePercent));
    // Has to come before MoveAnew, which takes the angles from the doll's transform.
    doll.SetBornPos(position, BornYaw);
    PlayerMoveController& own = MoveAnew(doll);
    // The other functions for the player find it through this reference. ResetAll sets it to null
    // again.
    m_OwnPlayerMoveCtrl = &own;
    own.PlayerID = playerId;
    own.SetIsOwePlayer(true);
    own.SetPlayerSpeed(PlayerMoveSpeed, PlayerMoveAcceleration);
    own.SetPlayerMoveInfo(MoveIsUseTimeDelta, MoveDisPerFrame);
    own.SetStopDistance(OffsetOfDesAndMaster);
    // These three read the level's function when something happens in an area, not now, so the
    // functions may be set or replaced after the player was created. They get the object that the
    // collider is on, not the collider itself.
    own.EnterAreaFunc = {this, [this](Collider* area) { m_EventRangeEnterFunc(&area->GetSceneObject()); }};
    own.ExitAreaFunc = {this, [this](Collider* area) { m_EventRangeExitFunc(&area->GetSceneObject()); }};
    own.StayAreaFunc = {this, [this](Collider* area, bool isInFront) { m_EventRangeStayFunc(&area->GetSceneObject(), isInFront); }};
    own.IsCanJoyStickUntilAutoGoto = IsCanJoyStickUntilAutoGoto;
    own.IsJoyStickMode = true;
    own.ForwardHalfAngle = NpcForwardHalfAngle;
    // Links a pet that is there already. Without one this is null, and CreatePet sets the link
    // later.
    own.PetMoveCtrl = m_OwnPetMoveCtrl;
}

// Returns what to do when the model of the player or the pet has loaded. Only the player's walk clip gets the speed PlayerMoveAniSpeed.
DollControl::LoadOkAction AdventureLevelCtrl::WhenOwnLoaded(Ref<SceneObject> AdventureLevelCtrl::* model, bool needShadow) {
    // `model` is a pointer to a member: it says which field receives the model, and comparing it
    // tells the player from the pet. One callback can so serve both.
    return {this, [this, model, needShadow](DollControl* doll) {
                // A doll without a model leaves the field as it was, and nothing casts a shadow.
                if (!doll->ModelObj())
                    return;
                this->*model = doll->ModelObj();
                if (model == &AdventureLevelCtrl::PlayerModelObj && doll->AniCtrl())
                    Ref(doll->ActorCtrl())->SetAnimSpeed(AnimType::WALK, PlayerMoveAniSpeed);
                // The first true hides the model's flat shadow, which would otherwise be seen
                // along with the projected one. The second looks for the projector of the scene
                // that is shown now, as the one used last may belong to a scene that was left.
                if (needShadow)
                    ShadowProjector::AddShadowCasterList(doll->ModelObj(), true, true);
            }};
}

void AdventureLevelCtrl::SetOwePlayerStopDistance(float distance) {
    const DollControl* const doll = DollOf(m_OwnPlayerMoveCtrl.Get());
    // Without an enabled agent the new distance is dropped, and the field keeps its old value. A
    // missing player ends here, too, since DollOf then returns null.
    if (!doll || !doll->NavAgent() || !doll->NavAgent()->IsEnabled())
        return;
    // Kept in the field as well, so that CreateOwnPlayer gives the same distance to a player that
    // is created later.
    OffsetOfDesAndMaster = distance;
    m_OwnPlayerMoveCtrl->SetStopDistance(distance);
}

// Plays NONE in both cases, when running is forbidden and when it is allowed again. It only sets a
// flag on the mover and doesn't call StopMove.
void AdventureLevelCtrl::SetOwnPlayerCanRunState(bool canRun) {
    if (!m_OwnPlayerMoveCtrl)
        return;
    m_OwnPlayerMoveCtrl->IsJoyStickStop = !canRun;
    if (VantorActorCtrl* const actor = GetOwnActorCtrl())
        actor->PlayAnim(AnimType::NONE);
}

// Needs a player. CreateOwnPlayer turns this mode on, so a choice made here has to be repeated
// when the player is created anew.
void AdventureLevelCtrl::SetCanUseJoyStick(bool can) { m_OwnPlayerMoveCtrl->IsJoyStickMode = can; }

void AdventureLevelCtrl::LetOwnPlayerAutoGoTo(const Vector3& target, const StopFunc& onStop) {
    if (!m_OwnPlayerMoveCtrl)
        return;
    // Set before the walk begins, so that it is in place even if the walk ends at once. It
    // replaces the function of an earlier walk, also when it is empty.
    m_OwnPlayerMoveCtrl->StopMoveFunc = onStop;
    m_OwnPlayerMoveCtrl->GotoTarget(target, false);
}

void AdventureLevelCtrl::StopOwnPlayerAutoGoTo() {
    if (m_OwnPlayerMoveCtrl)
        m_OwnPlayerMoveCtrl->StopMove();
}

// Without an actor the request is lost: it isn't kept for a model that loads later.
void AdventureLevelCtrl::OwnPlayerPlayAnim(AnimType kind, float fadeSeconds) {
    if (VantorActorCtrl* const actor = GetOwnActorCtrl())
        actor->PlayAnim(kind, fadeSeconds);
}

// `player` and `pet` choose who is affected, and `show` says how: false, false, true hides only
// the pet.
void AdventureLevelCtrl::SetOwnPlayerShowState(bool show, bool player, bool pet) {
    if (player && m_OwnPlayerMoveCtrl)
        m_OwnPlayerMoveCtrl->SetShowState(show);
    if (!pet || !m_OwnPetMoveCtrl)
        return;
    // A hidden pet has no target, and gets the player as its target again when it is shown.
    // Showing the pet therefore needs a player, even if `player` is false.
    m_OwnPetMoveCtrl->PetTarget = show ? &m_OwnPlayerMoveCtrl->GetTransform() : nullptr;
    m_OwnPetMoveCtrl->SetShowState(show);
}

void AdventureLevelCtrl::SetOwnPlayerCustomPosRot(const Vector3& position, const Quaternion& rotation, bool stopAgent) {
    if (DollControl* const doll = DollOf(m_OwnPlayerMoveCtrl.Get()))
        doll->SetPosRot(position, rotation, stopAgent);
}

// --- The pet ---

void AdventureLevelCtrl::CreatePet(const std::string& modelName, int scalePercent, int petId, const Vector3& ownerPosition,
                                   bool needShadow) {
    // The player has to be created first: the pet takes its direction from the player and follows
    // the player's transform.
    const Vector3 forward = m_OwnPlayerMoveCtrl->GetTransform().Forward();
    const Vector3 place = FindPetBornPos(ownerPosition, forward);
    if (m_OwnPetMoveCtrl)
        m_OwnPetMoveCtrl->Release(false);  // a former pet with another number stays in the level, but no longer follows the player
    DollControl& doll = *AddDoll(modelName, scalePercent, "Pet_" + ToText(petId), PlaceOf(PlayerRoot), DollTypeEnum::Pet, true, false,
                                 false, place, WhenOwnLoaded(&AdventureLevelCtrl::PlayerPetModelObj, needShadow));
    PlayerPetMoveObj = &doll.GetSceneObject();
    doll.SetBornPos(place, BornYaw);
    // Replaces the direction from SetBornPos, so that the pet looks where the player looks. This
    // has to come before MoveAnew, which turns the model like the transform.
    doll.GetTransform().SetForward(forward);
    doll.GetTransform().SetLocalScale(Scale(scalePercent));
    PlayerMoveController& pet = MoveAnew(doll);
    m_OwnPetMoveCtrl = &pet;
    pet.SetPlayerSpeed(PetMoveSpeed, PlayerMoveAcceleration);
    pet.SetStopDistance(OffsetOfPetAndMaster);
    pet.SetPlayerMoveInfo(PetMoveIsUseTimeDelta, PetMoveDisPerFrame);
    pet.IsJoyStickMode = IsPetUseJoystickMode;
    pet.SetIsOwePet(true);
    pet.PetTarget = &m_OwnPlayerMoveCtrl->GetTransform();
    // The link goes both ways: the pet has the player's transform, and the player has the pet's
    // mover.
    m_OwnPlayerMoveCtrl->PetMoveCtrl = &pet;
}

// Returns a place beside the owner and a little behind, on the ground if there is any.
Vector3 AdventureLevelCtrl::FindPetBornPos(const Vector3& owner, const Vector3& forward) const {
    // Draws a new random place at each call, always OffsetOfPetAndMaster away from the owner. For
    // an offset of 2 and a side of 70 degrees, the place is about 1.88 beside the owner and 0.68
    // behind; at 90 degrees it is exactly beside.
    const auto somewhere = [&] {
        const int side = Random::Integer(1, 10) < 6 ? Random::Integer(-90, -70) : Random::Integer(70, 90);
        return owner - Quaternion::Euler(0, static_cast<float>(side), 0) * forward.Normalized() * OffsetOfPetAndMaster;
    };
    // Gets the function instead of one point, so that it can draw another place when one has no
    // ground.
    const auto ground = FindGround(somewhere);
    // Without ground this draws once more, so the place is a new one and its height is the
    // owner's.
    return ground ? *ground : somewhere();
}

// Looked up at each call, so the caller gets the actor that the doll has now. Null without a
// player, a doll or an actor.
VantorActorCtrl* AdventureLevelCtrl::GetOwnActorCtrl() const { return ActorOf(m_OwnPlayerMoveCtrl.Get()); }
VantorActorCtrl* AdventureLevelCtrl::GetOwnPetActorCtrl() const { return ActorOf(m_OwnPetMoveCtrl.Get()); }

// --- Its life ---

void AdventureLevelCtrl::InitLevel() {
    InitLevelCamera();
    InitSwitchScreenCameras();
}

void AdventureLevelCtrl::DelayCallLuaFunction(float delaySeconds, const Callback<void()>& callback) {
    // The time is counted in OnFrame, so it only goes on while this component gets frames.
    // ResetAll clears waits that haven't ended.
    if (callback)
        m_TimerMgr.Wait(delaySeconds, callback);
}

void AdventureLevelCtrl::OnFrame() {
    m_TimerMgr.OnUpdate(Clock::DeltaTime());
    // Actors that are back in the pool leave the list in each frame. If one stayed and was then
    // used elsewhere, ResetAll would take it away from its new user.
    std::erase_if(m_Falling, [](const Ref<VantorActorCtrl>& who) { return !who || who->IsInPool(); });
    TappedScene::OnFrame();
}

// Empties the level, both for scripts and when the component is disabled. A second call finds the
// lists and references empty.
void AdventureLevelCtrl::ResetAll() {
    // Has to come before the dolls are released: the projector gives models their layer and flat
    // shadow back only while they are still in the casters' layer.
    if (!m_DollDict.empty())
        ShadowProjector::RemoveAllShadowCasterList();  // when the level is empty, the casters may be those of the next scene
    // Each reference is cleared before its mover is released, so whatever runs during Release
    // finds no player or pet here any more.
    for (Ref<PlayerMoveController>* const who : {&m_OwnPlayerMoveCtrl, &m_OwnPetMoveCtrl})
        if (const auto released = std::exchange(*who, nullptr))
            released->Release(false);
    // The loop runs over the old content, moved out of the field, so changes to the field during
    // Release can't disturb it.
    for (const auto& [node, who] : std::exchange(m_NodeMoveCtrlDic, {}))
        if (who)
            who->Release(false);
    // Comes after the movers, since those of the player and the pet are components on the dolls'
    // objects.
    ReleaseAllDolls();
    // Checks for the pool again, as an actor may have gone back since the last frame.
    for (const Ref<VantorActorCtrl>& who : std::exchange(m_Falling, {}))
        if (who && !who->IsInPool())
            who->Release();
    // Scripts can call ResetAll while frames go on, and a wait that is left would then call its
    // function on an emptied level.
    m_TimerMgr.Clear();
    // Calls the base class directly. The level's own OnDisabled calls ResetAll, so calling that
    // one would never end.
    TappedScene::OnDisabled();
}

void AdventureLevelCtrl::OnDisabled() {
    // Also runs the base class's OnDisabled, which therefore isn't called here again.
    ResetAll();
    if (m_SubCamera)
        m_SubCamera->ShowSubCamera(false);  // else the main camera, which may be the next scene's, too, would draw no characters
}

// The strings are the registered names and don't depend on the C++ names. A member may be renamed
// freely, but a changed string breaks whatever uses the old one.
const Class<AdventureLevelCtrl> AdventureLevelCtrl::s_Class("AdventureLevelCtrl", [](Builder<AdventureLevelCtrl>& c) {
    using Level = AdventureLevelCtrl;
    c.Base<TappedScene>();
    c.LateOrder(-150);  // after the scripts, before the game manager gives the camera its place
    c.Field("PlayerRoot", &Level::PlayerRoot);
    c.Field("EventRoot", &Level::EventRoot);
    c.Field("SceneObj", &Level::SceneObj);
    c.Variable("PlayerMoveObj", &Level::PlayerMoveObj);
    c.Variable("PlayerPetMoveObj", &Level::PlayerPetMoveObj);
    // Filled by the load callback, unlike PlayerMoveObj, which CreateOwnPlayer sets itself. The
    // doll's object can so be there before its model is.
    c.Variable("PlayerModelObj", &Level::PlayerModelObj);
    c.Variable("PlayerPetModelObj", &Level::PlayerPetModelObj);
    c.Field("PlayerMoveSpeed", &Level::PlayerMoveSpeed);
    c.Field("PlayerMoveAcceleration", &Level::PlayerMoveAcceleration);
    // Read in the load callback, when the model is there, and not by CreateOwnPlayer itself.
    c.Field("PlayerMoveAniSpeed", &Level::PlayerMoveAniSpeed);
    c.Field("MoveIsUseTimeDelta", &Level::MoveIsUseTimeDelta);
    c.Field("MoveDisPerFrame", &Level::MoveDisPerFrame);
    // SetOwePlayerStopDistance overwrites this value, too.
    c.Field("OffsetOfDesAndMaster", &Level::OffsetOfDesAndMaster);
    c.Field("IsCanJoyStickUntilAutoGoto", &Level::IsCanJoyStickUntilAutoGoto);
    c.Field("NpcForwardHalfAngle", &Level::NpcForwardHalfAngle);
    c.Field("PetMoveSpeed", &Level::PetMoveSpeed);
    c.Field("PetMoveIsUseTimeDelta", &Level::PetMoveIsUseTimeDelta);
    c.Field("PetMoveDisPerFrame", &Level::PetMoveDisPerFrame);
    // Used twice for a pet: as the distance from the player at which it appears, and as the
    // distance at which it stops.
    c.Field("OffsetOfPetAndMaster", &Level::OffsetOfPetAndMaster);
    c.Field("IsPetUseJoystickMode", &Level::IsPetUseJoystickMode);
    c.Field("NodeMoveSpeed", &Level::NodeMoveSpeed);
    c.Field("NodeMoveAcceleration", &Level::NodeMoveAcceleration);
    c.Field("m_CameraPosOffset", &Level::m_CameraPosOffset);
    c.Field("m_CameraRot", &Level::m_CameraRot);
    c.Field("m_CameraOriginPos", &Level::m_CameraOriginPos);
    c.Field("m_CameraAndPlayerOffset", &Level::m_CameraAndPlayerOffset);
    c.Variable("m_MainCameraOrginPos", &Level::m_MainCameraOrginPos);
    c.Variable("CanClick", &Level::CanClick);  // false: the scene ignores taps and drags; the joystick still works
    c.Variable("PanLeftCallback", &Level::PanLeftCallback);

    c.Function("InitLevel", &Level::InitLevel);
    c.Function("ResetAll", &Level::ResetAll);
    c.Function("DelayCallLuaFunction", &Level::DelayCallLuaFunction);

    c.Function("CreateOwnPlayer", &Level::CreateOwnPlayer);
    c.Function("CreatePet", &Level::CreatePet);
    c.Function("SetOwePlayerStopDistance", &Level::SetOwePlayerStopDistance);
    c.Function("SetOwnPlayerCanRunState", &Level::SetOwnPlayerCanRunState);
    c.Function("SetCanUseJoyStick", &Level::SetCanUseJoyStick);
    c.Function("LetOwnPlayerAutoGoTo", &Level::LetOwnPlayerAutoGoTo);
    c.Function("StopOwnPlayerAutoGoTo", &Level::StopOwnPlayerAutoGoTo);
    c.Function("OwnPlayerPlayAnim", &Level::OwnPlayerPlayAnim);
    c.Function("SetOwnPlayerShowState", &Level::SetOwnPlayerShowState);
    c.Function("SetOwnPlayerCustomPosRot", &Level::SetOwnPlayerCustomPosRot);
    c.Function("GetOwnActorCtrl", &Level::GetOwnActorCtrl);
    c.Function("GetOwnPetActorCtrl", &Level::GetOwnPetActorCtrl);

    c.Function("LoadNode", &Level::LoadNode);
    c.Function("NodeChangeModel", &Level::NodeChangeModel);
    c.Function("RemoveNode", &Level::RemoveNode);
    c.Function("NodeDie", &Level::NodeDie);
    c.Function("SetNodeShowState", &Level::SetNodeShowState);
    c.Function("SetAllNodeObjShowState", &Level::SetAllNodeObjShowState);
    c.Function("SetNodeModelCustomPosRot", &Level::SetNodeModelCustomPosRot);
    c.Function("GetNodeObj", &Level::GetNodeObj);
    c.Function("GetNodeModelObj", &Level::GetNodeModelObj);
    c.Function("GetNodeActorCtrl", &Level::GetNodeActorCtrl);
    c.Function("LetNodeStopMove", &Level::LetNodeStopMove);
    c.Function("LetNodeCanMove", &Level::LetNodeCanMove);
    c.Function("LetNodeStartMonsterEvent", &Level::LetNodeStartMonsterEvent);
    c.Function("CallNodeStartMonsterEvent", &Level::CallNodeStartMonsterEvent);
    c.Function("NodeMonsterMoveToPlayer", &Level::NodeMonsterMoveToPlayer);
    c.Function("LetNpcRandomWalk", &Level::LetNpcRandomWalk);
    c.Function("RandomPoint", &Level::RandomPoint);
    c.Function("LetNpcFaceToPlayer", &Level::LetNpcFaceToPlayer);
    c.Function("LetPlayerFaceToNpc", &Level::LetPlayerFaceToNpc);
    c.Function("SetEventRangeFunc", &Level::SetEventRangeFunc);

    c.Function("SetUseSubCamera", &Level::SetUseSubCamera);
    c.Function("AddCameraLayerNames", &Level::AddCameraLayerNames);
    c.Function("ResetCameraPos", &Level::ResetCameraPos);
    c.Function("SetUpdateCameraPosState", &Level::SetUpdateCameraPosState);
    c.Function("SetCameraPosLimit", &Level::SetCameraPosLimit);
    c.Function("SetCameraPosLeftLimit", &Level::SetCameraPosLeftLimit);
    c.Function("SetCameraPosRightLimit", &Level::SetCameraPosRightLimit);
    c.Function("SetCameraPosLeftLimitObj", &Level::SetCameraPosLeftLimitObj);
    c.Function("SetCameraPosRightLimitObj", &Level::SetCameraPosRightLimitObj);
    c.Function("ResetLastOkCameraPos", &Level::ResetLastOkCameraPos);
    c.Function("GetSubCamera", &Level::GetSubCamera);
    c.Function("GetUICamera", &Level::GetUICamera);

    c.Function("SetTapCallbackFunc", &Level::SetTapCallbackFunc);
    // Sets a function that is called repeatedly while a finger drags, with the place where the drag began, in pixels.
    c.Function("SetPanLeftCallbackFunc", &Level::SetPanLeftCallbackFunc);
    c.Function("SetPanCheckMoveValue", &Level::SetPanCheckMoveValue);
    c.Function("AddExcludeOnKelmModuleList", &Level::AddExcludeOnVGUIModuleList);  // the same as AddExcludeOnVGUIModuleList

    c.Function("DoSwitchScreen", &Level::DoSwitchScreen);
    c.Function("SetSwitchScreenParam", &Level::SetSwitchScreenParam);
    c.Function("SetSwitchScreenBlackBGShow", &Level::SetSwitchScreenBlackBGShow);
    c.Function("SetSwitchScreenPrefabName", &Level::SetSwitchScreenPrefabName);
    c.Function("ReleaseSwitchScreen", &Level::ReleaseSwitchScreen);
});
