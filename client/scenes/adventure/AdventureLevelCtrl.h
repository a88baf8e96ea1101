#pragma once

#include "client/anim/TimerMgr.h"
#include "client/scenes/hub/TappedScene.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class CameraModule;
class SubCamera;
class VantorActorCtrl;
enum class AnimType : int;

// A level of an adventure: the player with his pet, and event nodes, which are monsters and people whom he may meet. Scripts say who
// is there and what happens; this places them, tells of who comes near whom, and leads the camera, which looks from the side.
//
//     Object "Level" {AdventureLevelCtrl {PlayerRoot = "Own", EventRoot = "Nodes"}},
//     Object "Own", Object "Nodes",
//
// Nodes have numbers that scripts choose. Calls for somebody who isn't there do nothing. When the level is hidden, it releases everybody.
class AdventureLevelCtrl final : public TappedScene {
public:
    AdventureLevelCtrl() : TappedScene(true) {}

    // Call at each arrival: sets up the camera, and the cameras whose picture DoSwitchScreen shows.
    void InitLevel();
    // Removes everybody and all delayed calls. Touches are ignored until the level is shown again.
    void ResetAll();
    // Only while the level is shown.
    void DelayCallLuaFunction(float delaySeconds, const Callback<void()>& callback);

    // --- The player and his pet. Those who are there already keep their model and come to the new place. ---

    // The parameters without a name are ignored: only other scenes need them.
    void CreateOwnPlayer(const std::string& modelName, int scalePercent, int playerId, const std::string&, const Vector3& position, float,
                         bool, bool needShadow);
    void CreatePet(const std::string& modelName, int scalePercent, int petId, const Vector3& ownerPosition, bool needShadow);
    void SetOwePlayerStopDistance(float distance);  // OffsetOfDesAndMaster, at once
    void SetOwnPlayerCanRunState(bool canRun);  // by joystick
    void SetCanUseJoyStick(bool can);
    // The callback is also called at the end of all later walks.
    using StopFunc = Callback<void(PlayerMoveController*, Vector3, SceneObject*)>;
    void LetOwnPlayerAutoGoTo(const Vector3& target, const StopFunc& onStop);
    void StopOwnPlayerAutoGoTo();
    void OwnPlayerPlayAnim(AnimType kind, float fadeSeconds);
    void SetOwnPlayerShowState(bool show, bool player, bool pet);  // a hidden pet stays behind
    // With stopAgent, his NavMeshAgent is disabled, so that he stays wherever he is put.
    void SetOwnPlayerCustomPosRot(const Vector3& position, const Quaternion& rotation, bool stopAgent);
    VantorActorCtrl* GetOwnActorCtrl() const;
    VantorActorCtrl* GetOwnPetActorCtrl() const;

    // --- Nodes ---

    // In place of the one with this number. The callback gets the number, the model and what moves it.
    using NodeLoadedFunc = Callback<void(int, SceneObject*, SceneObject*)>;
    void LoadNode(const std::string& modelName, int scalePercent, const Transform& anchor, int node, bool, bool canWalk,
                  const NodeLoadedFunc& onLoaded);
    void NodeChangeModel(const std::string& modelName, int scalePercent, int node, const NodeLoadedFunc& onLoaded);
    void RemoveNode(int node);
    void NodeDie(int node, bool dropBox, const Callback<void(int)>& onDead);
    void SetNodeShowState(int node, bool show);
    void SetAllNodeObjShowState(bool show, int exceptNode);
    void SetNodeModelCustomPosRot(int node, const Vector3& position, const Quaternion& rotation, bool stopAgent);
    SceneObject* GetNodeObj(int node) const;
    SceneObject* GetNodeModelObj(int node) const;
    VantorActorCtrl* GetNodeActorCtrl(int node) const;

    void LetNodeStopMove(int node);           // nothing happens any more when the node arrives somewhere
    void LetNodeCanMove(int node);            // the node looks about when it arrives: the default
    void LetNodeStartMonsterEvent(int node);  // the node has met the player when it arrives: see CallNodeStartMonsterEvent
    // As if the player had come near: scripts are told of the first collider of its model.
    void CallNodeStartMonsterEvent(int node) const;
    // Sends the node to where the player is now. Returns whether it sets out, and whether it is there already.
    bool NodeMonsterMoveToPlayer(int node, bool& arrived);
    // Sends the node to a random point that is within the range of the centre and more than 2 units away from the node. The global
    // event 'AdventureNpcRandomWalkTargetPos' tells scripts where.
    void LetNpcRandomWalk(int node, const Vector3& centre, float range);
    // Ground within half the range; else false and the centre.
    bool RandomPoint(const Vector3& centre, float range, Vector3& point) const;
    void LetNpcFaceToPlayer(int node) const;
    void LetPlayerFaceToNpc(int node) const;

    // The functions onEnter and onExit get the object of every collider that the player comes near or leaves, also the ground. onStay
    // gets those right below an "EventRootNode", and whether the player is in front of them.
    void SetEventRangeFunc(const Callback<void(SceneObject*)>& onEnter, const Callback<void(SceneObject*)>& onExit,
                           const Callback<void(SceneObject*, bool)>& onStay);

    // --- The camera ---

    // Characters are drawn by a camera of their own, or by the main one.
    void SetUseSubCamera(bool use);
    // Call before SetUseSubCamera and InitLevel: a layer for the camera of the characters, in place of its usual ones, or else for the
    // main camera in addition to its own.
    void AddCameraLayerNames(const std::string& layer);
    // Sees the player there as m_CameraPosOffset and m_CameraRot say, and from now on wherever he goes.
    void ResetCameraPos(const Vector3& playerPosition);
    void SetUpdateCameraPosState(bool follows) { m_IsUpdateCameraPos = follows; }
    // The camera goes no further to the left when this object comes into view. It shouldn't be in view where the player arrives.
    void SetCameraPosLeftLimitObj(SceneObject* limit) { m_CameraPosLeftLimitObj = limit; }
    void SetCameraPosRightLimitObj(SceneObject* limit) { m_CameraPosRightLimitObj = limit; }  // likewise
    void ResetLastOkCameraPos();  // forgets where a limit holds the camera: for a player who is put elsewhere
    void SetCameraPosLimit(const Vector3&, const Vector3&) {}  // scripts call it; only objects hold the camera
    void SetCameraPosLeftLimit(const Vector3&) {}              // likewise
    void SetCameraPosRightLimit(const Vector3&) {}             // likewise
    Camera* GetSubCamera() const;  // the camera that draws the characters
    Camera* GetUICamera() const;

    // --- Fingers ---

    // Each object under a tap, the nearest first.
    void SetTapCallbackFunc(const Callback<void(SceneObject*)>& callback) { m_TapCallbackFunc = callback; }
    // How many pixels a finger may move before its touch is a drag and no tap. Scripts should set it, since fingers tremble by more
    // than the default of 1. The other number is for the town.
    void SetPanCheckMoveValue(float pixels, float) { m_fPanCheckMoveValue = pixels; }

    // --- A change of the screen: see UI_SwitchScreen_Update ---

    // A transition: the template "Cut_Screen" shows the present picture and plays its clip in front of what comes next, with "Door_201"
    // beside it. Throws while these templates still load, as just after InitLevel. The delays are before and after the clip.
    void DoSwitchScreen(float startDelay, float endDelay, bool closeBlackBG, const Callback<void()>& onDone);
    void SetSwitchScreenParam(int depthBits, int height);  // of the picture, in pixels
    void SetSwitchScreenBlackBGShow(bool show);
    void SetSwitchScreenPrefabName(const std::string& effect, const std::string& door);  // of other templates, before InitLevel
    void ReleaseSwitchScreen();  // for who leaves the level

    // --- Who is there. Settings count for those who come later. ---

    Ref<SceneObject> PlayerRoot;  // below which the player and his pet stand
    Ref<SceneObject> EventRoot;  // below which the nodes stand
    Ref<SceneObject> SceneObj;  // for scripts

    Ref<SceneObject> PlayerMoveObj;  // what moves the player
    Ref<SceneObject> PlayerModelObj;  // once it has come
    float PlayerMoveSpeed = 8;  // units a second
    float PlayerMoveAcceleration = 1000;  // of the pet, too
    float PlayerMoveAniSpeed = 1;  // of the player's own clip
    bool MoveIsUseTimeDelta = false;  // a step by joystick lasts as long as a frame, or always MoveDisPerFrame seconds
    float MoveDisPerFrame = 0.02f;
    float OffsetOfDesAndMaster = 1;  // how near he comes to where he goes
    bool IsCanJoyStickUntilAutoGoto = true;  // the joystick is ignored during an automatic walk
    float NpcForwardHalfAngle = 60;  // what counts as in front of an area, to either side

    Ref<SceneObject> PlayerPetMoveObj;  // what moves the pet
    Ref<SceneObject> PlayerPetModelObj;  // once it has come
    float PetMoveSpeed = 8.5f;  // units a second
    bool PetMoveIsUseTimeDelta = false;  // as MoveIsUseTimeDelta, for a pet that walks straight behind him
    float PetMoveDisPerFrame = 0.02f;
    bool IsPetUseJoystickMode = false;  // it walks straight behind him
    float OffsetOfPetAndMaster = 3;  // how near it comes to him

    float NodeMoveSpeed = 8;  // units a second
    float NodeMoveAcceleration = 1000;

    Vector3 m_CameraPosOffset{-2, -5.1f, 17.88f};  // from the camera to the player
    Vector3 m_CameraRot{10, 0, 0};  // degrees
    Vector3 m_CameraOriginPos;  // where ResetCameraPos has put the camera, which keeps this z
    Vector3 m_CameraAndPlayerOffset{3.2f, -3, 9.5f};  // from the camera to the player, set by ResetCameraPos
    Vector3 m_MainCameraOrginPos;  // where the main camera was when characters got their own
    Callback<void(Vector2)> PanLeftCallback;  // only kept for scripts

    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override;

private:
    static const Class<AdventureLevelCtrl> s_Class;

    static DollControl* DollOf(PlayerMoveController* who);
    static VantorActorCtrl* ActorOf(PlayerMoveController* who);
    static void Face(const DollControl* who, const DollControl* whom);

    // Gives the doll a new PlayerMoveController. Its former one may have been released, and then never looks for a doll again.
    static PlayerMoveController& MoveAnew(DollControl& doll);
    DollControl::LoadOkAction WhenOwnLoaded(Ref<SceneObject> AdventureLevelCtrl::* model, bool needShadow);
    Vector3 FindPetBornPos(const Vector3& owner, const Vector3& forward) const;

    PlayerMoveController* Find(int node) const;
    DollControl::LoadOkAction WhenLoaded(int node, const NodeLoadedFunc& onLoaded);
    void OnNodeStopMove(int node) const;

    void InitLevelCamera();
    void InitSwitchScreenCameras();
    bool IsSubCameraUsed() const { return m_UseSubCamera && m_SubCamera; }
    void SetLevelCameraPos(const Vector3& position);
    void SetLevelCameraRot(const Vector3& degrees);
    Vector3 GetLevelCameraPos() const;
    Vector3 LimitCameraPos(const Vector3& wanted);

    void OnTapped(const std::vector<RayHit>& hits) override;

    TimerMgr m_TimerMgr;
    Ref<PlayerMoveController> m_OwnPlayerMoveCtrl, m_OwnPetMoveCtrl;
    std::map<int, Ref<PlayerMoveController>> m_NodeMoveCtrlDic;
    std::vector<Ref<VantorActorCtrl>> m_Falling;  // dead, and still to be seen
    Callback<void(SceneObject*)> m_EventRangeEnterFunc, m_EventRangeExitFunc;
    Callback<void(SceneObject*, bool)> m_EventRangeStayFunc;

    bool m_UseSubCamera = false;
    Ref<SubCamera> m_SubCamera;
    std::shared_ptr<CameraModule> m_CameraModule;
    std::vector<std::string> m_CameraLayerNames;
    bool m_HasSubCameraLayers = false;  // m_SubCamera was made with m_CameraLayerNames; else it keeps its own layers
    bool m_IsUpdateCameraPos = true;
    Ref<SceneObject> m_CameraPosLeftLimitObj, m_CameraPosRightLimitObj;
    Vector3 m_LastOkCameraPosLeft, m_LastOkCameraPosRight;  // where a limit holds the camera; zero: none does

    Callback<void(SceneObject*)> m_TapCallbackFunc;
};
