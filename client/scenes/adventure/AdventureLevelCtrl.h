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

// A level of an adventure: the player with a pet, and event nodes, which are monsters and people whom the player may meet.
// Scripts say who is there and what happens. This class places the characters, tells scripts what the player comes
// near, and moves the camera, which looks from the side.
//
//     Object "Level" {AdventureLevelCtrl {PlayerRoot = "Own", EventRoot = "Nodes"}},
//     Object "Own", Object "Nodes",
//
// Nodes have numbers that scripts choose. Calls for a node that isn't there do nothing. Create the player first: some
// calls throw without one. Changed settings of walks, such as PlayerMoveSpeed, only count for characters that are
// created later. When the level is hidden, it releases all characters.
class AdventureLevelCtrl final : public TappedScene {
public:
    AdventureLevelCtrl() : TappedScene(true) {}

    // Call at each arrival: sets up the camera, and the cameras whose picture DoSwitchScreen shows.
    void InitLevel();
    // Removes all characters and cancels the calls of DelayCallLuaFunction. Touches are ignored until the level is
    // hidden and shown again.
    void ResetAll();
    // Calls back once, after so much game time. When the level is hidden before that, the call is cancelled.
    void DelayCallLuaFunction(float delaySeconds, const Callback<void()>& callback);

    // --- The player and the pet ---

    // Places the player. A player who is there already keeps the model and comes to the new place. The parameters without
    // a name are ignored.
    void CreateOwnPlayer(const std::string& modelName, int scalePercent, int playerId, const std::string&, const Vector3& position, float,
                         bool, bool needShadow);
    // Places a pet beside the player. When a pet with this number is there already, it keeps its model and comes to the
    // new place. A pet with another number stays in the level, but no longer follows the player.
    void CreatePet(const std::string& modelName, int scalePercent, int petId, const Vector3& ownerPosition, bool needShadow);
    // Sets OffsetOfDesAndMaster, also for the player who is there now. Does nothing without a player whose NavMeshAgent is enabled.
    void SetOwePlayerStopDistance(float distance);
    // With false, the player ignores the joystick, whatever SetCanUseJoyStick says. Each call also ends the player's animation.
    void SetOwnPlayerCanRunState(bool canRun);
    void SetCanUseJoyStick(bool can);  // whether the joystick moves the player
    using StopFunc = Callback<void(PlayerMoveController*, Vector3, SceneObject*)>;
    // Sends the player to the target. The callback gets the player's PlayerMoveController and position, on arrival or when
    // StopOwnPlayerAutoGoTo has ended the walk. It is also called at the end of each later walk, until another call of
    // this function replaces it.
    void LetOwnPlayerAutoGoTo(const Vector3& target, const StopFunc& onStop);
    void StopOwnPlayerAutoGoTo();  // ends the player's walk to a target
    void OwnPlayerPlayAnim(AnimType kind, float fadeSeconds);
    // Shows or hides the player, the pet or both. A hidden pet doesn't follow the player.
    void SetOwnPlayerShowState(bool show, bool player, bool pet);
    // Puts the player somewhere else. With stopAgent, the player's NavMeshAgent is disabled: they stay wherever they are put, but
    // can't walk until a call without stopAgent.
    void SetOwnPlayerCustomPosRot(const Vector3& position, const Quaternion& rotation, bool stopAgent);
    VantorActorCtrl* GetOwnActorCtrl() const;
    VantorActorCtrl* GetOwnPetActorCtrl() const;

    // --- Nodes ---

    using NodeLoadedFunc = Callback<void(int, SceneObject*, SceneObject*)>;
    // Adds a node where the anchor is, in place of a node that has this number already. The callback gets the number, the model, which
    // is nothing if it can't be loaded, and the object that moves the model. If no pack has a model of this name, the callback isn't
    // called. The parameter without a name is ignored.
    void LoadNode(const std::string& modelName, int scalePercent, const Transform& anchor, int node, bool, bool canWalk,
                  const NodeLoadedFunc& onLoaded);
    void NodeChangeModel(const std::string& modelName, int scalePercent, int node, const NodeLoadedFunc& onLoaded);
    void RemoveNode(int node);
    // Plays the node's death and removes it. The function is called at once, with the node's number.
    void NodeDie(int node, bool dropBox, const Callback<void(int)>& onDead);
    void SetNodeShowState(int node, bool show);
    void SetAllNodeObjShowState(bool show, int exceptNode);
    // Puts the node's model somewhere else; does nothing before it has loaded.
    void SetNodeModelCustomPosRot(int node, const Vector3& position, const Quaternion& rotation, bool stopAgent);
    SceneObject* GetNodeObj(int node) const;       // the object that moves the node's model
    SceneObject* GetNodeModelObj(int node) const;  // the node's model, once it has loaded
    VantorActorCtrl* GetNodeActorCtrl(int node) const;

    void LetNodeStopMove(int node);           // doesn't end the node's walk; from now on, it stands idle when it has arrived
    void LetNodeCanMove(int node);            // from now on, the node sometimes plays IDLE2 when it has arrived somewhere: the default
    void LetNodeStartMonsterEvent(int node);  // from now on, CallNodeStartMonsterEvent is called when the node arrives somewhere
    // Calls the function onEnter of SetEventRangeFunc with the object of the first collider in the node's model, as if
    // the player had come near.
    void CallNodeStartMonsterEvent(int node) const;
    // Sends the node to where the player is now. Returns whether it sets out, and whether it is there already.
    bool NodeMonsterMoveToPlayer(int node, bool& arrived);
    // Sends the node to a random point that is within the range of the centre and more than 2 units away from the node. Calls the
    // scripts' EventManager.OnGlobalEvent('AdventureNpcRandomWalkTargetPos', node, point). Does nothing if no such point is found.
    void LetNpcRandomWalk(int node, const Vector3& centre, float range);
    // Looks for a random point of the ground, at most half the range plus 1 unit away from the centre. Returns whether a
    // point was found, and the point, or else the centre.
    bool RandomPoint(const Vector3& centre, float range, Vector3& point) const;
    void LetNpcFaceToPlayer(int node) const;
    void LetPlayerFaceToNpc(int node) const;

    // The functions onEnter and onExit get the object of every collider that the player comes near or leaves, also the ground. onStay
    // gets those right below an "EventRootNode", and whether the player is in front of them: as soon as the player comes near, and
    // whenever that changes.
    void SetEventRangeFunc(const Callback<void(SceneObject*)>& onEnter, const Callback<void(SceneObject*)>& onExit,
                           const Callback<void(SceneObject*, bool)>& onStay);

    // --- The camera ---

    // With true, characters get a camera of their own. With false, the main camera draws them, unless they already have their own.
    void SetUseSubCamera(bool use);
    // Adds a layer. If characters have a camera of their own, it draws the layers that were added here, in place of its
    // usual ones. Else the main camera draws them, too. Call before SetUseSubCamera and InitLevel.
    void AddCameraLayerNames(const std::string& layer);
    // Places the camera as m_CameraPosOffset and m_CameraRot say for a player at this position. From then on, it moves
    // along with the player to the sides, up and down.
    void ResetCameraPos(const Vector3& playerPosition);
    void SetUpdateCameraPosState(bool follows) { m_IsUpdateCameraPos = follows; }  // whether the camera follows the player
    // The camera goes no further to the left when this object comes into view. Where the player arrives, the object
    // shouldn't be in view: else the camera stands still at first, and jumps when the player has gone far enough.
    void SetCameraPosLeftLimitObj(SceneObject* limit) { m_CameraPosLeftLimitObj = limit; }
    // The camera goes no further to the right when this object comes into view. See SetCameraPosLeftLimitObj.
    void SetCameraPosRightLimitObj(SceneObject* limit) { m_CameraPosRightLimitObj = limit; }
    void ResetLastOkCameraPos();  // forgets where a limit has stopped the camera: call this after moving the player to another place
    void SetCameraPosLimit(const Vector3&, const Vector3&) {}  // does nothing: only objects limit the camera
    void SetCameraPosLeftLimit(const Vector3&) {}              // does nothing: use SetCameraPosLeftLimitObj
    void SetCameraPosRightLimit(const Vector3&) {}             // does nothing: use SetCameraPosRightLimitObj
    Camera* GetSubCamera() const;  // the camera that draws the characters
    Camera* GetUICamera() const;

    // --- Fingers ---

    // Sets a function that is called for each object with a collider under a tap, the nearest first.
    void SetTapCallbackFunc(const Callback<void(SceneObject*)>& callback) { m_TapCallbackFunc = callback; }
    // How many pixels a finger may move before its touch is a drag and no tap. Scripts should set it, since fingers
    // tremble by more than the default of 1. The other number is ignored.
    void SetPanCheckMoveValue(float pixels, float) { m_fPanCheckMoveValue = pixels; }

    // --- A change of the screen: see UI_SwitchScreen_Update ---

    // A transition: the template "Cut_Screen" shows the present picture and plays its clip in front of what comes next,
    // with "Door_201" beside it. Throws while "Cut_Screen" isn't loaded: just after InitLevel, and after
    // ReleaseSwitchScreen. The delays are seconds before and after the clip. closeBlackBG has no effect.
    void DoSwitchScreen(float startDelay, float endDelay, bool closeBlackBG, const Callback<void()>& onDone);
    void SetSwitchScreenParam(int depthBits, int height);  // the height of the picture, in pixels; depthBits has no effect
    void SetSwitchScreenBlackBGShow(bool show);            // has no effect
    // Names other templates for "Cut_Screen" and "Door_201". Call before InitLevel, which loads them.
    void SetSwitchScreenPrefabName(const std::string& effect, const std::string& door);
    void ReleaseSwitchScreen();  // ends a transition without calling back, and releases its templates: for leaving the level

    // --- The characters. Settings of walks only count for characters that are created later. ---

    Ref<SceneObject> PlayerRoot;  // the parent of the player and the pet
    Ref<SceneObject> EventRoot;  // the parent of the nodes
    Ref<SceneObject> SceneObj;  // only kept for scripts

    Ref<SceneObject> PlayerMoveObj;  // the object that moves the player's model
    Ref<SceneObject> PlayerModelObj;  // the player's model, once it has loaded
    float PlayerMoveSpeed = 8;  // units a second
    float PlayerMoveAcceleration = 1000;  // also the pet's, in units per second squared
    float PlayerMoveAniSpeed = 1;  // how fast the player's walk clip plays
    // Whether the joystick moves the player equally fast at every frame rate. If not, each frame counts as MoveDisPerFrame seconds.
    bool MoveIsUseTimeDelta = false;
    float MoveDisPerFrame = 0.02f;  // as how many seconds a frame counts for the joystick, unless MoveIsUseTimeDelta is set
    float OffsetOfDesAndMaster = 1;  // how far from the destination the player stops
    bool IsCanJoyStickUntilAutoGoto = true;  // whether the joystick is ignored during an automatic walk
    float NpcForwardHalfAngle = 60;  // how far to either side of an area's forward axis the player counts as in front of it, in degrees

    Ref<SceneObject> PlayerPetMoveObj;  // the object that moves the pet's model
    Ref<SceneObject> PlayerPetModelObj;  // the pet's model, once it has loaded
    float PetMoveSpeed = 8.5f;  // units a second
    bool PetMoveIsUseTimeDelta = false;  // as MoveIsUseTimeDelta, for a pet with IsPetUseJoystickMode
    float PetMoveDisPerFrame = 0.02f;  // as MoveDisPerFrame, for a pet with IsPetUseJoystickMode
    bool IsPetUseJoystickMode = false;  // whether the pet walks straight towards the player, and not along a path around obstacles
    float OffsetOfPetAndMaster = 3;  // how far from the player the pet stops

    float NodeMoveSpeed = 8;            // units a second
    float NodeMoveAcceleration = 1000;  // units per second squared

    Vector3 m_CameraPosOffset{-2, -5.1f, 17.88f};  // from the camera to the player; counts from the next ResetCameraPos on
    Vector3 m_CameraRot{10, 0, 0};  // the camera's rotation in degrees; counts from the next ResetCameraPos on
    Vector3 m_CameraOriginPos;  // where ResetCameraPos has put the camera, which keeps this z
    Vector3 m_CameraAndPlayerOffset{3.2f, -3, 9.5f};  // from the camera to the player, set by ResetCameraPos
    Vector3 m_MainCameraOrginPos;  // where the main camera was when characters got a camera of their own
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
    std::vector<Ref<VantorActorCtrl>> m_Falling;  // dead nodes that can still be seen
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
