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
    None = 0,       // a place whose HeadLookCameraConfigObj has the type None or Player, or an NPC that got a collider from scripts
    Walk = 1,       // the ground, and everything that is none of the others
    PointFunc = 2,  // a place whose HeadLookCameraConfigObj has the type Point, also that of an NPC
    AreaFunc = 3,
    OwnPlayer = 4,
    OwnPet = 5,
    OtherPlayer = 6,
    OtherPet = 7,
};

// The town: the player and other players with their pets, and people who live there. Scripts say who is there and where everybody
// goes. This component is on the same object as the town's HeadLookCamera. The places are objects with the names of SceneObjEnum:
//
//     Object "Town" {
//         HeadLookCamera, HeadLookCameraConfigObj,
//         GameTownSceneControl {m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Others", m_SceneObjsRoot = "Places"},
//     },
//     Object "Own", Object "Others",
//     Object "Places" {Object "PF_root" {Object "PF_Arena"}, Object "Npc_root" {Object "Npc_1"}},
//
// What can be tapped has a collider, and no tag such as "Block_01". A place, also that of somebody who lives there, needs a
// HeadLookCameraConfigObj of the type Point on the same object. Without any HeadLookCameraConfigObj, scripts are told that the
// ground was tapped.
//
// Players and pets are known by the user's number. For somebody who isn't there, calls do nothing, and functions that
// return a position return false and zeros.
class GameTownSceneControl final : public TappedScene {
public:
    GameTownSceneControl() : TappedScene(true) {}

    static GameTownSceneControl* GetInst() { return s_Inst.Get(); }  // the town that was shown last; may be nothing

    // Removes all characters, and leaves the camera, the audio listener and the shadows to the next scene. Afterwards,
    // new characters may be created.
    void Release();
    void LoadSceneNode() {}  // does nothing: the town finds its places by itself when it is shown

    // --- Who is seen ---

    // Hides all characters and their names while a screen covers the town, or shows them again. Models that load
    // meanwhile are hidden, too, except the player's. Characters that were hidden one by one stay hidden. With
    // keepSceneParts, the objects of m_CabHideSceneRoot stay as they are. canClick sets CanClick.
    void SetCanHideObjShowState(bool show, bool keepSceneParts, bool canClick);
    void SetAllDollShowState(bool show) { ShowDolls(show, true); }  // also shows characters that were hidden one by one
    // Gives the player and their pet shadows, if they were created with needShadow. Call whenever the model of one of
    // them has been loaded, but not while it is hidden.
    void ResetModelShadowCaster();
    void AddHologramMaterial(const SceneObject* obj);
    void RemoveHologramMaterial(const SceneObject* obj);  // removes the material once: call it for each AddHologramMaterial

    // --- The player ---

    // Creates the player, in place of one who has this number already. With isRecreate, the pet of the former one
    // stays. headOffset lifts the player's name, in hundredths of a unit at a scale of 100 percent. The new player
    // ignores the joystick until SetCanUseJoyStick(true), and has no shadow until ResetModelShadowCaster.
    void CreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, const Vector3& position,
                         bool isRecreate, bool needShadow, int headOffset);
    // Creates the player anew at the present place, for instance with another model. The present walk goes on.
    void ReCreateOwnPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, bool hide,
                           bool needShadow, int headOffset);
    // Sends the player to the ground nearest to the position. Returns whether a walk begins: not when the player is there already.
    bool OwnPlayerGoto(const Vector3& position);
    // Sends the player to the object. On arrival, the camera turns to the object if that has a HeadLookCameraConfigObj,
    // and the function arrive of SetClickObjCallbackLuaFunc is called. Returns whether a walk begins. A player who is
    // there already arrives at once.
    bool OwnPlayerGotoObj(SceneObject& target);
    // Sets which object counts as reached at the end of the player's present walk and of later ones, but not where these lead. On
    // arrival, the same happens as with OwnPlayerGotoObj. With nothing, no object counts as reached.
    void SetOwnPlayerTargetObj(SceneObject* target);
    void StopOwnPlayerWalk();  // ends the player's walk, and forgets its target
    std::pair<bool, Vector3> GetOwnPlayerPos() const { return GetOnePlayerPos(m_iOwnUserID); }
    SceneObject* GetOwnPlayerObj() const;  // the player's model; nothing until it has loaded
    SceneObject* OwnPlayerObj() const;  // the object that moves the player's model
    DollControl* OwnPlayerDC() const;
    // Shows words over the player's head for so many seconds.
    void SetOwnHeadWord(const std::string& word, float showSeconds, bool faceCamera);
    void SetOwnPlayerCanRunState(bool canRun);  // false: the player ignores the joystick, whatever SetCanUseJoyStick says
    void SetCanUseJoyStick(bool can);           // whether the joystick moves the player: a new player ignores it at first
    // Sets CanClick. With false, the town ignores taps and drags; the joystick still works.
    void SetOwnPlayerCanClick(bool can) { CanClick = can; }
    void SyncOwnPlayerPos(const Vector3& position);  // calls the function syncPos of SetClickObjCallbackLuaFunc
    // Shows the effect "Ui_Arrow_02", an arrow, at this position, until the player arrives or something is tapped. The
    // effect has to be loaded already.
    void CreateGroundEffect(const Vector3& position);
    void DeleteGroundEffect();  // removes the arrow of CreateGroundEffect

    // --- Other players ---

    // Adds another player, in place of one who has this number already. With isRecreate, the former one's pet stays; with
    // wanders, the new one walks about from place to place.
    void CreateOtherPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName, const Vector3& position,
                           bool isRecreate, bool wanders, int headOffset);
    // Sends the user's character to the ground nearest to the position. Returns whether a walk begins.
    bool OnePlayerGoto(int userId, const Vector3& position);
    void RemoveOnePlayer(int userId, bool removePet);
    void RemoveAllPlayer();  // also the player's own character, and all pets
    std::pair<bool, Vector3> GetOnePlayerPos(int userId) const;
    // Shows words over the user's head for so many seconds.
    void SetOnePlayerHeadWord(int userId, const std::string& word, float showSeconds, bool faceCamera);
    void ModifyPlayerNickName(int userId, const std::string& nickName);

    // --- Pets ---

    // Puts a pet behind or beside this position, as if its owner stood there, and lets it follow the owner. Create the owner first.
    // The player's own pet only follows once the player has come out of their home, or after EnterTownWithNoAni, ReCreatePet or
    // ReCreateOwnPlayer.
    void CreatePet(const std::string& modelName, int scalePercent, int userId, const Vector3& position, bool needShadow);
    // Creates this user's pet anew, near where the player's own pet is now. Does nothing when the player has no pet.
    void ReCreatePet(const std::string& modelName, int scalePercent, int userId, bool needShadow);
    void RemoveOnePet(int userId);
    std::pair<bool, Vector3> GetPetPos(int userId) const;
    std::pair<bool, Vector3> GetOwnPetPos() const { return GetPetPos(m_iOwnUserID); }
    SceneObject* GetPetObj(int userId) const;  // the object that moves the pet's model

    // Looks for a random point on the ground near the centre. Returns whether there is one, and the point, or else the centre.
    static std::pair<bool, Vector3> RandomPoint(const Vector3& centre, float radius);
    // Returns a place for a pet, behind or beside an owner who stands at the centre and looks in the direction `forward`.
    Vector3 RandomPetPoint(const Vector3& centre, const Vector3& forward) const;

    // --- Places ---

    std::pair<bool, SceneObject*> GetSceneObj(SceneObjEnum place) const;  // returns whether the town has this place, and its object
    std::pair<bool, Vector3> GetSceneObjPos(SceneObjEnum place) const;    // returns whether the town has this place, and where it is
    // Returns whether the place has a BubbleInfo, and that.
    std::pair<bool, BubbleInfo*> GetSceneBubbleInfo(SceneObjEnum place) const;
    // Returns whether a place has this name, and which.
    std::pair<bool, SceneObjEnum> ChangeGameObjectNameToSceneObjEnum(const std::string& name) const;
    // Sets whether the camera turns to this place when the player arrives at it.
    void SetSceneObjHeadLookCameraTarget(SceneObjEnum place, bool isTarget);

    // Activates the object "Town_Door/Door_Obstacle" below Other_Door, which blocks the way into the player's home, or
    // makes it inactive.
    void SetHomeDoorObstacleState(bool isClosed);

    // --- The way between the town and the player's home ---

    // The camera flies over the town while the player is hidden. Then the player comes out of their home, as with
    // EnterTownWithLeaveHomeAni. Does nothing if the town has no such flight.
    void EnterTownWithFirstEnterTownAni(const Callback<void()>& onLanded);
    // The player comes out of their home, from the place Other_Born0 to PF_Born, while the camera flies. Calls back at the end of the
    // flight, but not if the town has no such flight, or if another function lets the player enter the town or go home before that.
    void EnterTownWithLeaveHomeAni(const Callback<void()>& onLanded);
    void TryPlayLeaveHome();  // like EnterTownWithLeaveHomeAni, but keeps the callback that was set last
    void EnterTownWithNoAni();  // moves the camera to the player at once; if the player is just leaving home, skips the rest of that
    // The player walks into their home, from the place PF_Born to Other_Born0. Call SetHomeDoorObstacleState(false) first, or the
    // door stops them. After the delay, the player is hidden, and the callback is called. Taps are ignored until the player comes out
    // again or SetOwnPlayerCanClick allows them. Call CreateOwnPlayer before the player walks again: else their walks never end.
    void TryPlayGoHome(float delaySeconds, const Callback<void()>& onHome);

    // --- People who live there ---

    // Creates somebody on the object "Npc_root/Npc_1" for the npcId 1, and so on. The object also sets the rotation
    // and scale: scalePercent has no effect.
    void CreateNPC(const std::string& modelName, int scalePercent, int npcId, const std::string& nickName, int headOffset);
    void RemoveOneNpc(int npcId);
    void RemoveAllNpc();
    void LetNPCPlayAni(int npcId, AnimType kind);  // plays the clip once; SPE_IDLE is repeated
    // Shows words over the head of somebody whom CreateNPC has made, for so many seconds.
    void SetOneNPCHeadWord(int npcId, const std::string& word, float showSeconds, bool faceCamera);
    void SetNpcShowState(int npcId, bool show);  // with the name and the words over the head

    // --- The camera ---

    void CameraAniState(bool isAniPlaying);  // true leaves the camera to an animation, false takes it back
    void ResetCameraTarget();  // turns the camera back to the player, with the view of the area where the player stands
    float GetHeadLookCameraYawAngle() const;  // the m_YawAngle of the camera's present view
    Vector3 WorldToScreenPoint(const Vector3& position) const;  // x and y in pixels; z: how far in front of the camera
    void ChangeCameraDistanceByOffset(float offset);  // how far a finger has moved, in pixels; above 0 zooms out

    // --- Fingers ---

    // How many pixels a finger may move before its touch is a drag and no tap. Scripts should set it, since fingers tremble by more
    // than the default of 1. The other number is how far a finger has to move before it moves the camera. It is 0.5 again whenever
    // the town is shown anew.
    void SetPanCheckMoveValue(float pixels, float minDistanceCm);

    // --- What scripts are told ---

    // Sets functions. All of them get the table first, and then: click gets kind, point, object and number, for each object under a
    // tap, the nearest first. clickEnd gets nothing else, after the last click. arrive gets the object at which the player has
    // arrived. syncPos gets the position to which the player is going. delayClick gets kind, object and number of a tapped object,
    // after the m_ActionTimeDelay of its HeadLookCameraConfigObj. The kind is a SceneClickObjTypeEnum. The number is that of the user
    // or of the SceneObjEnum; -1 for other places, -2 for the player, -3 for the ground.
    void SetClickObjCallbackLuaFunc(ScriptTable self, ScriptFunction click, ScriptFunction clickEnd, ScriptFunction arrive,
                                    ScriptFunction syncPos, ScriptFunction delayClick);
    using LoadModelOkFunc = Callback<void(int, LoadModelType)>;  // gets the user's number, or the NPC's
    void SetLoadModelOkFunc(const LoadModelOkFunc& onLoaded) { m_LoadModelOkFunc = onLoaded; }

    // In units a second. A change only counts for characters that are created later.
    float PlayerMoveSpeed = 8;
    // Whether the joystick moves the player equally fast at every frame rate. If not, each frame counts as MoveDisPerFrame seconds.
    // A change only counts for a player who is created later.
    bool MoveIsUseTimeDelta = true;
    float MoveDisPerFrame = 0.02f;     // as how many seconds a frame counts for the joystick, unless MoveIsUseTimeDelta is set
    float PlayerMoveAcceleration = 8;  // units per second squared
    float PlayerMoveAniSpeed = 1;      // how fast the player's walk clip plays
    // Seconds between checks where the player is going. When that has changed, syncPos of SetClickObjCallbackLuaFunc is called.
    // A new interval only counts for a player who is created later.
    float m_fSyncPosTime = 3;
    // Whether the joystick is ignored during an automatic walk. Only counts for a player who is created later.
    bool IsCanJoyStickUntilAutoGoto = true;
    float CheckCameraCanViewLength = 0;  // as in BubbleInfo, for names and words over heads
    float CheckCameraCanViewBound = 0.1f;  // as in BubbleInfo, for names and words over heads
    float OwnPlayerLeaveHomeDoorOpenTime = 1;  // seconds from the opening of the door until the player comes out
    float OwnPlayerLeaveHomeAniTime = 2.5f;  // seconds from when the player comes out until the joystick works
    Callback<void(std::vector<RayHit>)> ClickObjFunc;  // only kept for scripts
    Callback<void(Vector2)> PanLeftCallback;  // only kept for scripts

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
    float OffsetOfPetAndMaster = 3;  // how near pets come to their owners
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
    std::vector<std::shared_ptr<HeadLookCameraConfig>> m_AreaCameraConfigs;  // the views of m_Areas, the highest level first
    std::vector<Ref<AreaEffectConfigObj>> m_AreaEffects;  // of all areas in which the player has been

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
    bool m_bComingOut = false;  // the player is coming out of their home, from the first flight until the joystick works
    std::vector<TimerMgr::Handle> m_HomeSteps;  // later steps of the way out or home

    std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
};
