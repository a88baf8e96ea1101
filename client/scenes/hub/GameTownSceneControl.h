#pragma once

#include "client/scenes/hub/SceneObjEnum.h"
#include "client/scenes/hub/TappedScene.h"
#include "engine/draw/Material.h"

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class Animator;
class AreaEffectConfigObj;
class AnimatorController;
class BubbleInfo;
class Collider;
class FGPanRecognizer;
class HeadLookCamera;
class HeadLookCameraConfigObj;
class PlayerMoveController;
class PoolCtrl;
enum class AnimType : int;
struct HeadLookCameraConfig;

// Whose model has just been loaded.
enum class LoadModelType : int { None = 0, OwnPlayer = 1, OtherPlayer = 2, Pet = 3, Npc = 4 };

// What has been tapped.
enum class SceneClickObjTypeEnum : int {
    None = 0,       // somebody who lives there
    Walk = 1,       // the ground, and all that is nothing else
    PointFunc = 2,  // a place with a view of its own
    AreaFunc = 3,
    OwnPlayer = 4,
    OwnPet = 5,
    OtherPlayer = 6,
    OtherPet = 7,
};

// The town: the player and his pet, other players with theirs, and people who live there. Scripts say who is there and where he goes.
// It stands on the object of the town's camera, and its places are objects with the names of SceneObjEnum:
//
//     Object "Town" {
//         HeadLookCamera, HeadLookCameraConfigObj,
//         GameTownSceneControl {m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Others", m_SceneObjsRoot = "Places"},
//     },
//     Object "Own", Object "Others",
//     Object "Places" {Object "PF_root" {Object "PF_Arena"}, Object "Npc_root" {Object "Npc_1"}},
//
// What can be tapped has a collider. A place, also that of somebody who lives there, needs a HeadLookCameraConfigObj of the type Point on
// the same object, or the tap tells of ground.
//
// Players and pets are known by the user's number. For somebody who isn't there, calls do nothing, and positions come as false and zeros.
class GameTownSceneControl final : public TappedScene {
public:
    GameTownSceneControl() : TappedScene(true) {}

    static GameTownSceneControl* GetInst() { return s_Inst.Get(); }  // the one that was shown last; may be none

    // Removes everybody, and leaves the camera, the audio listener and the shadows to the next scene. Then others may be created.
    void Release();
    void LoadSceneNode() {}  // scripts call it; the places are there by themselves

    // --- Who is seen ---

    // Hides all characters and their names while a screen covers the town, or shows them again. Models that load meanwhile are hidden,
    // too, except the player's. Characters that were hidden one by one stay hidden.
    void SetCanHideObjShowState(bool show, bool keepSceneParts, bool canClick);
    void SetAllDollShowState(bool show) { ShowDolls(show, true); }  // everybody
    // Gives the player and his pet shadows, if they were created with needShadow. Call whenever the model of one of them has been loaded.
    void ResetModelShadowCaster();
    void AddHologramMaterial(const SceneObject* obj);
    void RemoveHologramMaterial(const SceneObject* obj);  // once for each time that it was added

    // --- The player ---

    // Removes the player who had this number before; with isRecreate, his pet stays. The head offset lifts the new one's name, in
    // hundredths.
    void CreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, const Vector3& position,
                         bool isRecreate, bool needShadow, int headOffset);
    void ReCreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, bool hide,
                           bool needShadow, int headOffset);  // where he is, and he goes on with what he does
    // Whether he sets out. Arriving at an object turns the camera to it, if it has a view, and tells the scripts.
    bool OwnPlayerGoto(const Vector3& position);
    bool OwnPlayerGotoObj(SceneObject& target);
    void SetOwnPlayerTargetObj(SceneObject* target);
    void StopOwnPlayerWalk();
    std::pair<bool, Vector3> GetOwnPlayerPos() const { return GetOnePlayerPos(m_iOwnUserID); }
    SceneObject* GetOwnPlayerObj() const;  // his model
    SceneObject* OwnPlayerObj() const;  // what moves it
    DollControl* OwnPlayerDC() const;
    void SetOwnHeadWord(const std::string& word, float showSeconds, bool faceCamera);
    void SetOwnPlayerCanRunState(bool canRun);  // by joystick
    void SetCanUseJoyStick(bool can);
    void SetOwnPlayerCanClick(bool can) { CanClick = can; }
    void SyncOwnPlayerPos(const Vector3& position);  // tells the scripts
    void CreateGroundEffect(const Vector3& position);  // an arrow where he is going
    void DeleteGroundEffect();

    // --- Other players ---

    void CreateOtherPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, const Vector3& position,
                           bool isRecreate, bool wanders, int headOffset);
    bool OnePlayerGoto(int userId, const Vector3& position);
    void RemoveOnePlayer(int userId, bool removePet);
    void RemoveAllPlayer();  // the player, too, and all pets
    std::pair<bool, Vector3> GetOnePlayerPos(int userId) const;
    void SetOnePlayerHeadWord(int userId, const std::string& word, float showSeconds, bool faceCamera);
    void ModifyPlayerNickName(int userId, const std::string& nickName);

    // --- Pets ---

    // Puts a pet behind its owner, whom it follows. The player's own pet only follows him once he has come out of his home, or after
    // EnterTownWithNoAni, ReCreatePet or ReCreateOwnPlayer.
    void CreatePet(const std::string& modelName, int scalePercent, int userId, const Vector3& position, bool needShadow);
    void ReCreatePet(const std::string& modelName, int scalePercent, int userId, bool needShadow);  // near the player's own one
    void RemoveOnePet(int userId);
    std::pair<bool, Vector3> GetPetPos(int userId) const;
    std::pair<bool, Vector3> GetOwnPetPos() const { return GetPetPos(m_iOwnUserID); }
    SceneObject* GetPetObj(int userId) const;

    // Ground near a place, if there is any; else false and the place itself.
    static std::pair<bool, Vector3> RandomPoint(const Vector3& centre, float radius);
    // Behind somebody who looks in that direction, as far away as pets keep.
    Vector3 RandomPetPoint(const Vector3& centre, const Vector3& forward) const;

    // --- Places ---

    std::pair<bool, SceneObject*> GetSceneObj(SceneObjEnum place) const;
    std::pair<bool, Vector3> GetSceneObjPos(SceneObjEnum place) const;
    std::pair<bool, BubbleInfo*> GetSceneBubbleInfo(SceneObjEnum place) const;
    std::pair<bool, SceneObjEnum> ChangeGameObjectNameToSceneObjEnum(const std::string& name) const;
    void SetSceneObjHeadLookCameraTarget(SceneObjEnum place, bool isTarget);  // whether arriving there turns the camera to it

    // Whether "Town_Door/Door_Obstacle" below Other_Door stands in the way home.
    void SetHomeDoorObstacleState(bool isClosed);

    // --- The way between the town and the player's home ---

    // He comes out of the door while the camera flies. The first time, it flies over the town before that, and he isn't seen. The
    // callback comes when it has landed, unless he comes out once more or goes home before that.
    void EnterTownWithFirstEnterTownAni(const Callback<void()>& onLanded);
    void EnterTownWithLeaveHomeAni(const Callback<void()>& onLanded);
    void TryPlayLeaveHome();
    void EnterTownWithNoAni();  // moves the camera to the player at once; if he is just coming out of his home, skips the rest of that
    // He goes in, and is hidden after the delay. Taps stay off, and he never arrives anywhere until the next CreateOwnPlayer.
    void TryPlayGoHome(float delaySeconds, const Callback<void()>& onHome);

    // --- People who live there ---

    // On "Npc_root/Npc_1" and so on, turned and as large as that is.
    void CreateNPC(const std::string& modelName, int scalePercent, int npcId, const std::string& nickName, int headOffset);
    void RemoveOneNpc(int npcId);
    void RemoveAllNpc();
    void LetNPCPlayAni(int npcId, AnimType kind);  // plays the clip once; SPE_IDLE is repeated
    void SetOneNPCHeadWord(int npcId, const std::string& word, float showSeconds, bool faceCamera);
    void SetNpcShowState(int npcId, bool show);  // with his name and what he says

    // --- The camera ---

    void CameraAniState(bool isAniPlaying);  // true leaves the camera to an animation; once false has taken it back, it follows the player
    void ResetCameraTarget();  // back to the player, with the view of the area where he stands
    float GetHeadLookCameraYawAngle() const;
    Vector3 WorldToScreenPoint(const Vector3& position) const;  // z: how far before the camera
    void ChangeCameraDistanceByOffset(float offset);  // as fingers move, in pixels

    // --- Fingers ---

    // How many pixels a finger may move before its touch is a drag and no tap. Scripts should set it, since fingers tremble by more
    // than the default of 1. The other number is how far a finger has to move before it moves the camera.
    void SetPanCheckMoveValue(float pixels, float minDistanceCm);

    // --- What scripts are told. All get the table first. ---

    // What each function gets after the table. click: each object under a tap, the nearest first, as kind, point, object and number.
    // clickEnd: nothing, after the last one. arrive: the object at which the player has arrived. syncPos: where he is going.
    // delayClick: a tapped object that answers later, as kind, object and number. The number is the user's or the SceneObjEnum's; -1
    // for other places, -2 for the player, -3 for the ground.
    void SetClickObjCallbackLuaFunc(ScriptTable self, ScriptFunction click, ScriptFunction clickEnd, ScriptFunction arrive,
                                    ScriptFunction syncPos, ScriptFunction delayClick);
    using LoadModelOkFunc = Callback<void(int, LoadModelType)>;  // gets the user's number, or the NPC's
    void SetLoadModelOkFunc(const LoadModelOkFunc& onLoaded) { m_LoadModelOkFunc = onLoaded; }

    // Units a second. Speeds, and how far names are seen, count for those who come later.
    float PlayerMoveSpeed = 8;
    bool MoveIsUseTimeDelta = true;  // a step by joystick lasts as long as a frame, or always MoveDisPerFrame seconds
    float MoveDisPerFrame = 0.02f;
    float PlayerMoveAcceleration = 8;
    float PlayerMoveAniSpeed = 1;  // of the player's own clip
    float m_fSyncPosTime = 3;  // seconds between looks at where the player is going
    bool IsCanJoyStickUntilAutoGoto = true;  // the joystick is ignored during an automatic walk
    float CheckCameraCanViewLength = 0;  // as in BubbleInfo
    float CheckCameraCanViewBound = 0.1f;
    float OwnPlayerLeaveHomeDoorOpenTime = 1;  // seconds from the opening of the door until he comes out
    float OwnPlayerLeaveHomeAniTime = 2.5f;  // and from then until he can be steered
    Callback<void(std::vector<RayHit>)> ClickObjFunc;  // only kept for scripts
    Callback<void(Vector2)> PanLeftCallback;  // likewise

    void OnCreated() override { s_Inst = this; }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<GameTownSceneControl> s_Class;
    static constexpr float s_fRandomPointRadius = 3;

    using Walkers = std::map<int, Ref<PlayerMoveController>>;

    static PlayerMoveController* Find(const Walkers& among, int id);
    static std::pair<bool, Vector3> PlaceOf(const PlayerMoveController* who);
    DollControl& AddCharacter(LoadModelType type, int id, const std::string& modelName, int scalePercent, const std::string& name,
                              Transform* parent, const Vector3& position);
    PlayerMoveController& AddMoveCtrl(DollControl& doll, int id) const;
    void ShowName(PlayerMoveController& who, const std::string& nickName) const;
    void OnModelLoaded(DollControl* doll, int id, LoadModelType type);
    void RemoveFrom(Walkers& list, int id, bool delayed);
    void RemoveAllFrom(Walkers& list);

    void SetOwnPlayerShowState(bool show);
    void SetOwnPlayerWalkAniSpeed(float speed);
    void SyncOwnPlayerDestination();
    void OnOwnPlayerStartMove(PlayerMoveController*, Vector3, SceneObject*);
    void OnOwnPlayerStopMove(PlayerMoveController*, Vector3, SceneObject* target);

    void WanderOtherPlayer(PlayerMoveController& who);
    void SetPetFollowOwner(int userId, bool follows = true);

    void CollectSceneObjs();
    Transform* PlaceAt(SceneObjEnum place) const;
    void PlaySceneObjSounds();
    void StopSceneObjSounds();

    void OpenHomeDoor();
    void CloseHomeDoor();
    void UpdateHomeDoor();
    bool FindHeadLookCamera();
    void PlayCameraMoveAni(AnimatorController* flight);
    void StopCameraMoveAni();
    void UpdateCameraMoveAni();
    void OnEnterTownAniFinished();
    void OnLeaveHomeDoorOpened();
    void OnLeaveHomeFinished();
    void PlaceOwnPlayerAndGoto(SceneObjEnum from, float yaw, SceneObjEnum to);
    void SendPetToScenePoint(int userId, SceneObjEnum place);
    void AddHomeStep(float delaySeconds, const Callback<void()>& step);
    void StopHomeAnis();
    void EndHomeAnis();

    void SetCameraTarget(Transform& target, std::shared_ptr<HeadLookCameraConfig> config);
    void FollowOwnPlayer();
    void OnOwnPlayerArea(Collider& area, bool isInside);
    void TakeAreaViews();
    void LeaveClosedAreas();
    void OnAreasLost();
    void SetAreaEffects(AreaEffectConfigObj& effects, bool isInside);
    void StopAreaEffects();

    void OnTapped(const std::vector<RayHit>& hits) override;
    std::pair<SceneClickObjTypeEnum, int> KindAndId(const SceneObject& target) const;
    void OnPan(FGPanRecognizer* pan);
    void KeepPanOffJoystick() const;
    void ShowDolls(bool show, bool alsoHiddenOnes);

    static inline Ref<GameTownSceneControl> s_Inst;

    Ref<Transform> m_OwnHeroRoot, m_OtherHeroRoot, m_SceneObjsRoot;
    std::map<SceneObjEnum, Ref<Transform>> m_SceneObjDict;
    Walkers m_PlayerDict, m_PetDict, m_NpcDict;
    Ref<HeadLookCamera> m_HeadLookCamera;
    int m_iOwnUserID = 0;
    Ref<PlayerMoveController> m_OwnMoveCtrl;
    float OffsetOfDesAndMaster = 1;  // how near players come to where they are going
    float OffsetOfPetAndMaster = 3;  // and a pet to its owner
    std::vector<Ref<SceneObject>> m_CabHideSceneRoot;
    std::vector<Ref<HeadLookCameraConfigObj>> m_SoundConfigObjs;
    Vector3 m_LastSyncPos;
    TimerMgr::Handle m_SyncPosTimer;
    std::map<int, TimerMgr::Handle> m_WanderTimers, m_NpcAniTimers;
    Use<Material> hologramMat;
    Ref<PoolCtrl> m_GroundEffect;
    bool m_bOwnPlayerNeedShadow = false, m_bOwnPetNeedShadow = false;
    bool m_bCanHideObjShow = true;
    std::vector<Ref<Collider>> m_Areas;  // in which the player stands
    std::vector<std::shared_ptr<HeadLookCameraConfig>> m_AreaCameraConfigs;  // their views, the highest level first
    std::vector<Ref<AreaEffectConfigObj>> m_AreaEffects;  // where he has been

    ScriptTable m_LuaSelf;
    ScriptFunction m_ClickObjLuaFunc, m_ClickEndLuaFunc, m_ArriveObjLuaFunc, m_SyncPosLuaFunc, m_DelayClickLuaFunc;
    LoadModelOkFunc m_LoadModelOkFunc;

    // The home's door, and the flights of the camera.
    Ref<Animator> m_CameraMoveAnimator, m_HomeDoorAnimator;
    Use<AnimatorController> m_FirstFlight, m_RuntimeAnimatorController;
    Ref<SceneObject> m_HomeDoorObstacle;
    bool m_bCameraAniWatch = false, m_bCameraAniPlaying = false;
    Callback<void()> m_EnterTownCallback;
    bool m_bLeavingHome = false, m_bGoingHome = false;
    bool m_bComingOut = false;  // from the first flight until he can be steered
    std::vector<TimerMgr::Handle> m_HomeSteps;  // later steps of the way out or home

    std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
};
