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

// Makes a character walk. Belongs on the object with its NavMeshAgent; the doll is on the same object or below it. The player's own one
// also follows the joystick, places the audio listener and reports the areas that he enters.
class PlayerMoveController final : public Behaviour, public TriggerEnterHandler, public TriggerStayHandler, public TriggerExitHandler {
public:
    int PlayerID = 0;      // for its maker
    bool CanClick = true;  // likewise

    // --- Who it is ---

    // Finds the doll and the agent. Runs by itself in the first frame, and once only.
    void Init();
    DollControl* PlayerDoll();  // none before there is one, and after a release
    // Marks the player's own character and gives it a trigger collider, which areas notice. The collider stays when isOwn is false later.
    void SetIsOwePlayer(bool isOwn);
    void SetIsOwePet(bool isPet) { m_IsOwnPet = isPet; }
    void UpdateCapsuleCollider();  // the body gets the size of the model's box

    // --- Where it goes ---

    // Called with its place and its target object, when it sets out and when it has arrived. The player's own also arrives if it is
    // told to go where it stands.
    using MoveFunc = Callback<void(PlayerMoveController*, Vector3, SceneObject*)>;
    MoveFunc StartMoveFunc, StopMoveFunc;

    // Returns whether it sets out; with snapToNavMesh, to the nearest ground within 10 units. If it is there already, returns false and
    // sets `arrived`: within its stopping distance plus half a unit, heights ignored.
    bool GotoTarget(const Vector3& target, bool snapToNavMesh, bool* arrived = nullptr);
    bool GotoTargetObj(SceneObject& target, bool snapToNavMesh, bool* arrived = nullptr);
    void SetTagetObj(SceneObject* target);
    SceneObject* MoveTargetObj() const;
    void StopMove();  // ends its walk: it arrives where it is now
    void StopWalk();  // likewise, for the player's own
    float remainingDistance();

    Ref<Transform> PetTarget;  // whom it follows, as a pet does

    // --- How it goes ---

    void SetPlayerSpeed(float speed, float acceleration);
    // Only while its agent is switched on, else the old one stays. With 0 it never arrives.
    void SetStopDistance(float distance);
    // How much time a step by joystick covers: that of the frame, or always the same.
    void SetPlayerMoveInfo(bool useDeltaTime, float fixedStepSeconds = s_FixedStepSeconds);
    void SetTargetDirection(const Vector3& step);  // one step, and looks there
    void StopWalkAni();  // ends the walk animation and the sound of the steps
    bool IsWalkingAniPlay() const { return m_IsWalkingAni; }

    // --- The joystick: the axes "Horizontal" and "Vertical", along the world's x and z ---

    bool IsJoyStickMode = false;  // the player's own follows it; a pet walks straight behind him
    bool IsJoyStickStop = false;  // the joystick is ignored for now
    bool IsCanJoyStickUntilAutoGoto = true;  // the joystick is ignored during an automatic walk

    // --- What it meets: only the player's own ---

    Callback<void(Collider*)> EnterAreaFunc, ExitAreaFunc;
    // In an area below an object "EventRootNode": whether he is in front of it. At first, and whenever that changes.
    Callback<void(Collider*, bool)> StayAreaFunc;
    float ForwardHalfAngle = 60;  // what counts as in front, to either side
    Ref<PlayerMoveController> PetMoveCtrl;  // the player's pet, which is no area

    // --- What is seen of it ---

    // Its name and what it says, over its head; without attachHead, the name is over its origin. Both are hidden when they are farther
    // from the camera than viewLength or leave the picture: see BubbleInfo. While one is there, a further call only changes its text.
    void SetPlayerName(const std::string& name, bool attachHead, float viewLength, float viewBound);
    BubbleInfo* BubblePlayerName() const;
    // For so many seconds. Without any, it stays as long as what was said before.
    void SetPlayerHeadWord(const std::string& word, float showSeconds, bool faceCamera, bool lowered, float viewLength, float viewBound);
    BubbleInfo* BubbleHeadWord() const;
    // Shows or hides the character, its name and what it says, also those that are added later.
    void SetShowState(bool show);
    bool IsShown() const { return m_IsShown; }

    // Forgets its doll, which the doll's owner releases, and cancels its timers. With `delayed`, its name and words go a second later.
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
    // All that can make a standing character walk. While this stays the same, its frames are skipped.
    struct Rest {
        Vector3 Place;
        std::optional<Vector3> Target;
        int Ground;
        bool operator==(const Rest&) const = default;
    };

    NavMeshAgent* Agent() const;  // none while it is switched off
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
    std::optional<Rest> m_Rest;  // while he stands
    bool m_IsJoyStickMoving = false;
    bool m_HasEars = false;
    float m_Speed = 3.5f, m_Acceleration = 8, m_StopDistance = 3;
    bool m_UseDeltaTime = false;
    float m_FixedStepTime = s_FixedStepSeconds;

    bool m_IsWalkingAni = false;
    // The sound of the player's steps.
    std::string m_WalkTimelineName = "SSS_BHeroAudio_Move";
    std::optional<int> m_WalkTimelineUse;  // ResourceManager::Generation when its use was counted; none: not in use
    int m_WalkTimelineRequest = 0;
    bool m_WalkTimelineLoaded = false, m_WalkTimelineWanted = false;
    Ref<VantorCmtTimeLineCtrl> m_WalkTimeline;
    int m_WalkTimelineTurn = 0;  // the timeline is pooled: its Turn while it plays for this character

    bool m_FrontReported = false, m_BackReported = false;

    Ref<BubbleInfo> m_NameBubble, m_HeadWordBubble;
    TimerMgr::Handle m_HeadWordTimer;
    bool m_IsShown = true;
};
