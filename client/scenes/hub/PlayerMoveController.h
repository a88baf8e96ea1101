#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/physics/TriggerHandlers.h"
#include "engine/script/Callback.h"

#include <memory>
#include <optional>
#include <string>

class BubbleInfo;
class DollControl;
class GameObjectPool;
class NavMeshAgent;
class SceneObject;
class Transform;
class VantorActorCtrl;
class VantorCmtTimeLineCtrl;
template <class T> class Class;

// Makes a character walk. Belongs on the object with its NavMeshAgent; its DollControl is on the same object or below
// it. Scenes such as GameTownSceneControl add all of these to their characters by themselves. For the player's own
// character, it also follows the joystick, places the audio listener and reports the areas that it enters.
class PlayerMoveController final : public Behaviour, public TriggerEnterHandler, public TriggerStayHandler, public TriggerExitHandler {
public:
    int PlayerID = 0;      // set by the scene that creates the character, and not used
    bool CanClick = true;  // not used

    // --- Who it is ---

    // Finds the doll and the agent. Runs by itself in the first frame, and once only.
    void Init();
    DollControl* PlayerDoll();  // the doll that Init has found; null if there was none or it was destroyed, and after Release
    // Marks the player's own character and gives it a trigger collider, by which it notices areas. The collider stays when isOwn is
    // false later.
    void SetIsOwePlayer(bool isOwn);
    void SetIsOwePet(bool isPet) { m_IsOwnPet = isPet; }
    void UpdateCapsuleCollider();  // gives the player's trigger collider the height and centre of the model's box

    // --- Where it goes ---

    // Called when the character sets out and when it has arrived, with its position and its target object. After a walk by joystick,
    // only StopMoveFunc is called. The player's own character also arrives if it is told to go where it already is.
    using MoveFunc = Callback<void(PlayerMoveController*, Vector3, SceneObject*)>;
    MoveFunc StartMoveFunc, StopMoveFunc;

    // Sends the character to the target or, with snapToNavMesh, to the nearest ground within 10 units of it. Returns whether it sets
    // out. If it is there already, returns false and sets `arrived`: within its stopping distance plus half a unit, heights ignored.
    bool GotoTarget(const Vector3& target, bool snapToNavMesh, bool* arrived = nullptr);
    bool GotoTargetObj(SceneObject& target, bool snapToNavMesh, bool* arrived = nullptr);
    void SetTagetObj(SceneObject* target);
    SceneObject* MoveTargetObj() const;
    void StopMove();  // ends the character's walk: it arrives where it is now
    void StopWalk();  // the same, but only for the player's own character
    float remainingDistance();

    Ref<Transform> PetTarget;  // if set, the character follows this, as a pet does

    // --- How it goes ---

    void SetPlayerSpeed(float speed, float acceleration);
    // Does nothing while the NavMeshAgent is disabled. With a distance of 0, a walk never ends by itself.
    void SetStopDistance(float distance);
    // Sets how much time a step by joystick covers: that of the frame, or fixedStepSeconds.
    void SetPlayerMoveInfo(bool useDeltaTime, float fixedStepSeconds = s_FixedStepSeconds);
    void SetTargetDirection(const Vector3& step);  // moves the character by this step, and turns it in that direction
    void StopWalkAni();  // ends the walk animation and the sound of the steps
    bool IsWalkingAniPlay() const { return m_IsWalkingAni; }

    // --- The joystick: the axes "Horizontal" and "Vertical", along the world's x and z ---

    bool IsJoyStickMode = false;  // the player's own character follows the joystick; others walk straight towards PetTarget
    bool IsJoyStickStop = false;  // the joystick is ignored for now
    bool IsCanJoyStickUntilAutoGoto = true;  // whether the joystick is ignored during an automatic walk

    // --- What the player's own character meets ---

    Callback<void(Collider*)> EnterAreaFunc, ExitAreaFunc;
    // Called in an area whose parent is named "EventRootNode", with whether the player is in front of the area: on entering it,
    // and whenever that changes.
    Callback<void(Collider*, bool)> StayAreaFunc;
    float ForwardHalfAngle = 60;  // degrees to either side of an area's forward axis that count as in front of it
    Ref<PlayerMoveController> PetMoveCtrl;  // the player's pet, whose collider isn't reported as an area

    // --- What is seen of it ---

    // Shows the character's name over its head or, without attachHead, over its origin. For viewLength and viewBound, see
    // CheckCameraCanViewLength and CheckCameraCanViewBound of BubbleInfo. While a name is shown, further calls only change its text.
    void SetPlayerName(const std::string& name, bool attachHead, float viewLength, float viewBound);
    BubbleInfo* BubblePlayerName() const;
    // Shows words over the character's head for so many seconds. With 0, they stay until the time of an earlier call is
    // over, or for good. While words are shown, further calls only change their text and time.
    void SetPlayerHeadWord(const std::string& word, float showSeconds, bool faceCamera, bool lowered, float viewLength, float viewBound);
    BubbleInfo* BubbleHeadWord() const;
    // Shows or hides the character, its name and what it says, also those that are added later.
    void SetShowState(bool show);
    bool IsShown() const { return m_IsShown; }

    // Forgets its doll, which the doll's owner releases, and cancels its timers. With `delayed`, its name and words go a second later, or
    // together with its object if that is destroyed before.
    void Release(bool delayed);

    void OnStarted() override { Init(); }
    void OnFrame() override;
    void OnDisabled() override { StopWalkAni(); }
    void OnDestroyed() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    static const Class<PlayerMoveController> s_Class;
    static constexpr float s_FixedStepSeconds = 0.018f;

    // A walk to a target: none, asked for, or begun and reported to StartMoveFunc.
    enum class Way { None, Given, Begun };
    // Where a standing character and its PetTarget are, and the version of the ground. While these stay the same, and the character
    // isn't sent anywhere, its frames are skipped.
    struct Rest {
        Vector3 Place;
        std::optional<Vector3> Target;
        int Ground;
        bool operator==(const Rest&) const = default;
    };

    NavMeshAgent* Agent() const;  // null without a NavMeshAgent, and while it is disabled
    VantorActorCtrl* Actor() const;
    void ApplySettings(NavMeshAgent& agent);
    float StepSeconds() const;
    void LookAlong(const Vector3& direction);
    void Tell(const MoveFunc& who);
    bool UpdateJoyStick();
    bool FollowTarget(NavMeshAgent& agent);
    void Arrive();
    bool IsResting() const;
    Rest FindRest() const;
    void MoveEars();

    void KeepWalkAni();
    void RestWalkAni();
    void StartWalkAni();
    void PlayWalkTimeline();
    void OnWalkTimelineLoaded(std::shared_ptr<GameObjectPool> pool);
    VantorCmtTimeLineCtrl* WalkTimeline() const;
    void ReleaseWalkTimeline();

    bool IsOwnModel(const Collider& collider);

    BubbleInfo* AddBubble(float lift, bool atHead, float viewLength, float viewBound);
    void OnHeadWordTimeout();

    bool m_IsOwnPlayer = false, m_IsOwnPet = false, m_IsInited = false;
    Ref<DollControl> m_PlayerDoll;
    Ref<NavMeshAgent> m_NavAgent;
    TimerMgr m_TimerManager;

    Ref<SceneObject> m_MoveTargetObj;
    Way m_Way = Way::None;
    std::optional<Rest> m_Rest;  // where the character last stood still; never set for the player's own character
    bool m_IsJoyStickMoving = false;
    bool m_HasEars = false;
    float m_Speed = 3.5f, m_Acceleration = 8, m_StopDistance = 3;
    bool m_UseDeltaTime = false;
    float m_FixedStepTime = s_FixedStepSeconds;

    bool m_IsWalkingAni = false;
    // The sound of the player's steps.
    std::string m_WalkTimelineName = "SSS_BHeroAudio_Move";
    std::optional<int> m_WalkTimelineUse;  // ResourceManager::Generation when the timeline was requested, for EndUse; empty: it wasn't
    int m_WalkTimelineRequest = 0;
    bool m_WalkTimelineLoaded = false, m_WalkTimelineWanted = false;
    Ref<VantorCmtTimeLineCtrl> m_WalkTimeline;
    int m_WalkTimelineTurn = 0;  // the timeline is pooled: its Turn while it plays for this character

    bool m_FrontReported = false, m_BackReported = false;

    Ref<BubbleInfo> m_NameBubble, m_HeadWordBubble;
    TimerMgr::Handle m_HeadWordTimer;
    bool m_IsShown = true;
};
