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

// Makes a character of a scene walk, on the object that has its doll, or has it below, and its agent. The player's own one also
// follows the joystick, hears for him and knows the areas that he enters.
class PlayerMoveController final : public Behaviour, public TriggerEnterHandler, public TriggerStayHandler, public TriggerExitHandler {
public:
    int PlayerID = 0;      // for its maker
    bool CanClick = true;  // likewise

    // --- Who it is ---

    // Finds the doll and the agent. Runs by itself in the first frame, and once only.
    void Init();
    DollControl* PlayerDoll();  // none before there is one, and after a release
    // The player's own. It gets a body, which areas notice; that stays.
    void SetIsOwePlayer(bool isOwn);
    void SetIsOwePet(bool isPet) { m_IsOwnPet = isPet; }
    void UpdateCapsuleCollider();  // the body gets the size of the model's box

    // --- Where it goes ---

    // Called with its place and its target object, when it sets out and when it has arrived. The player's own also arrives where it is.
    using MoveFunc = Callback<void(PlayerMoveController*, Vector3, SceneObject*)>;
    MoveFunc StartMoveFunc, StopMoveFunc;

    // Whether it sets out, to the nearest ground within 10 if wanted. Not when it is there already, by its stopping distance and half a
    // step as seen from above: then it has arrived.
    bool GotoTarget(const Vector3& target, bool snapToNavMesh, bool* arrived = nullptr);
    bool GotoTargetObj(SceneObject& target, bool snapToNavMesh, bool* arrived = nullptr);
    void SetTagetObj(SceneObject* target);
    SceneObject* MoveTargetObj() const;
    void StopMove();  // it has arrived here
    void StopWalk();  // likewise, for the player's own
    float remainingDistance();

    Ref<Transform> PetTarget;  // whom it follows, as a pet does

    // --- How it goes ---

    void SetPlayerSpeed(float speed, float acceleration);
    // Only while its agent is switched on, else the old one stays. With 0 it never arrives.
    void SetStopDistance(float distance);
    // How long a step lasts that follows no way: a frame, or always the same.
    void SetPlayerMoveInfo(bool useDeltaTime, float fixedStepSeconds = s_FixedStepSeconds);
    void SetTargetDirection(const Vector3& step);  // one step, and looks there
    void StopWalkAni();  // it looks as if it stood, and isn't heard
    bool IsWalkingAniPlay() const { return m_IsWalkingAni; }

    // --- The joystick: the axes "Horizontal" and "Vertical", along the world's x and z ---

    bool IsJoyStickMode = false;  // the player's own follows it; a pet walks straight behind him
    bool IsJoyStickStop = false;  // not now
    bool IsCanJoyStickUntilAutoGoto = true;  // not on a way

    // --- What it meets: only the player's own ---

    Callback<void(Collider*)> EnterAreaFunc, ExitAreaFunc;
    // In an area below an object "EventRootNode": whether he is in front of it. At first, and whenever that changes.
    Callback<void(Collider*, bool)> StayAreaFunc;
    float ForwardHalfAngle = 60;  // what counts as in front, to either side
    Ref<PlayerMoveController> PetMoveCtrl;  // the player's pet, which is no area

    // --- What is seen of it ---

    // Its name and what it says. The heights are above the place over its head, at which a name needn't be. Both are hidden from a
    // camera that is farther than the length, or doesn't see so much to either side of them. All but the text counts for new ones only.
    void SetPlayerName(const std::string& name, bool attachHead, float viewLength, float viewBound);
    BubbleInfo* BubblePlayerName() const;
    // For so many seconds. Without any, it stays as long as what was said before.
    void SetPlayerHeadWord(const std::string& word, float showSeconds, bool faceCamera, bool lowered, float viewLength, float viewBound);
    BubbleInfo* BubbleHeadWord() const;
    // With all that, also when it comes later.
    void SetShowState(bool show);
    bool IsShown() const { return m_IsShown; }

    // Forgets its doll, whose owner releases that, and all that was to come. What it says goes a second later if delayed.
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

    // Set out by itself: told to, and said so.
    enum class Way { None, Given, Begun };
    // What can make somebody walk who stands: where he is, whom he follows, and the ground.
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
    std::optional<int> m_WalkTimelineUse;  // counted since that generation of resources
    int m_WalkTimelineRequest = 0;
    bool m_WalkTimelineLoaded = false, m_WalkTimelineWanted = false;
    Ref<VantorCmtTimeLineCtrl> m_WalkTimeline;
    int m_WalkTimelineTurn = 0;  // in which it is his

    bool m_FrontReported = false, m_BackReported = false;

    Ref<BubbleInfo> m_NameBubble, m_HeadWordBubble;
    TimerMgr::Handle m_HeadWordTimer;
    bool m_IsShown = true;
};
