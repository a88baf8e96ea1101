/*
 * Helps scripts to point a player to something: it searches for an object, lays a hole in a mask
 * over a target, keeps an arrow beside it, and reports clicks. SetTarget places m_transProxy over
 * the target, and the mask takes its hole from there. The arrow is placed by the same proxy, so
 * the proxy has to be refreshed first. While following, OnFrame updates positions, and a repeated
 * call updates sizes, too. Results reach scripts through FindAction, EventAction and
 * AnyClickAction.
 */
#include "client/story/TutorialHelper.h"

#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/elements/HollowOutMask.h"
#include "client/ui/panels/EventForward.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"

namespace {

constexpr float PollSeconds = 0.025f;  // between two searches; each one takes this much off the timeout, even if the frame is longer

}  // namespace

// --- What it looks for ---

void TutorialHelper::FindGameObject(const std::string& path, float waitTime, float timeout, bool ignoreActive) {
    m_findPath = path;
    if (FindAction && !path.empty())
        StartRoutine(FindTargetRoutine(waitTime, timeout, ignoreActive));
}

Routine TutorialHelper::FindTargetRoutine(float waitTime, float timeout, bool ignoreActive) {
    co_await NextFrame();
    // With a timeout of 0 or less, the search goes on until the object is there.
    const bool hasTimeout = timeout > 0;
    Ref<SceneObject> found;
    while (true) {
        // Loading time before the object is found isn't taken off the timeout. A timeout of 1
        // second thus allows about 40 searches, however long the scene takes to load.
        while (!found && SceneSchedulerNative::IsInLoading())
            co_await Seconds(PollSeconds);
        if (!found)
            found = SceneObject::Find(m_findPath, true);
        if (found && (ignoreActive || found->IsActiveInHierarchy()))
            break;
        co_await Seconds(PollSeconds);
        timeout -= PollSeconds;
        if (hasTimeout && timeout <= 0) {
            // The call without an object tells the script that the time is up.
            if (FindAction)
                FindAction();
            co_return;
        }
    }
    while (SceneSchedulerNative::IsInLoading())
        co_await Seconds(PollSeconds);
    if (waitTime > 0)
        co_await Seconds(waitTime);
    if (FindAction)
        FindAction(found.Get());
}

// --- Where the hole is ---

void TutorialHelper::SetTarget(RectTransform* target, bool isHollowEvent) {
    if (!target)
        return;
    if (!m_transProxy)
        throw MissingReference("A TutorialHelper without m_transProxy has no place for the hole.");
    m_target = target;
    // Under the same root, the target's bounds can be converted directly. Otherwise the hole goes
    // where the main camera shows the target on the screen.
    m_sameRoot = target->Root() == GetTransform().Root();
    RefreshTarget(false);
    m_hollowMask->IsHollowEvent = isHollowEvent;
    // A second target must not add a second repeated call. ReleaseFollow doesn't cancel the call,
    // but clears m_target, and RefreshTarget then does nothing.
    CancelCalls("RefreshTarget");
    CallRepeatedly("RefreshTarget", 1, 1, [this] { RefreshTarget(false); });
}

void TutorialHelper::RefreshTarget(bool positionOnly) {
    if (!m_target)
        return;
    if (m_sameRoot)
        FitToLocalTarget(positionOnly);
    else
        FitToProjectedTarget(positionOnly);
}

static void SetSize(RectTransform& rect, const Vector3& size) {
    rect.SetSize(RectAxis::Horizontal, size.x);
    rect.SetSize(RectAxis::Vertical, size.y);
}

void TutorialHelper::FitToLocalTarget(bool positionOnly) {
    // The bounds are in the coordinates of this object, so the covers have to be its direct
    // children to land on the target.
    const Bounds bounds = RectTransform::BoundsIn(GetTransform(), *m_target);
    for (RectTransform* const cover : {m_transProxy.Get(), m_transBlock.Get()}) {
        if (!cover)
            continue;
        cover->SetLocalPosition(bounds.Center);
        if (!positionOnly)
            SetSize(*cover, bounds.Size());
    }
    if (!positionOnly)
        m_hollowMask->SetTarget(m_transProxy.Get());
}

void TutorialHelper::FitToProjectedTarget(bool positionOnly) {
    const Camera* const eye = Camera::Main();
    const auto* const screen = RectTransform::Of(&GetTransform());
    if (!eye || !screen || !m_transProxy)
        return;
    const Bounds bounds = RectTransform::BoundsIn(*m_target, *m_target);
    const auto toLocal = [&](const Vector3& corner) {
        const Vector3 point = eye->WorldToScreenPoint(m_target->TransformPoint(corner));
        return screen->ScreenToLocalPoint({point.x, point.y}, Ref(UIManager::GetInst())->UICamera()).value_or(Vector2());
    };
    // Corners at (300, 200) and (100, 120) give the centre (200, 160) and the size (200, 80). The
    // differences are made positive below, because a turned target can swap the corners.
    const Vector2 a = toLocal(bounds.Max()), b = toLocal(bounds.Min());
    m_transProxy->SetLocalPosition({(a.x + b.x) / 2, (a.y + b.y) / 2, 0});
    if (positionOnly)
        return;
    SetSize(*m_transProxy, {std::abs(a.x - b.x), std::abs(a.y - b.y), 0});
    m_hollowMask->SetTarget(m_transProxy.Get());
}

// --- Where the arrow stands ---

void TutorialHelper::ArrowFollow(ElementSide side) {
    if (!m_transProxy)
        return ReleaseFollow();
    m_following = true;
    m_arrowSide = side;
    if (m_arrowParent)
        m_arrowParent->SetLocalPosition(GetArrowPosition(side));
}

void TutorialHelper::ReleaseFollow() {
    if (m_arrowParent)
        m_arrowParent->SetLocalPosition({});
    m_target = nullptr;
    m_following = false;
}

// A comparison counts as 0 or 1, so x and y become -1, 0 or 1. With the hole at (200, 160), a size
// of (200, 80) and an offset of (10, 10), LeftTop gives -1 and 1, and the arrow stands at (200 -
// 110, 160 + 50) = (90, 210).
Vector3 TutorialHelper::GetArrowPosition(ElementSide side) const {
    using enum ElementSide;
    const auto isOneOf = [side](auto... sides) { return ((side == sides) || ...); };
    const int x = isOneOf(RightTop, Right, RightBottom) - isOneOf(LeftTop, Left, LeftBottom);
    const int y = isOneOf(LeftTop, Top, RightTop) - isOneOf(LeftBottom, Bottom, RightBottom);
    const Vector3 place = m_transProxy->LocalPosition();
    const Vector2 away = m_transProxy->Size() / 2 + m_arrowOffset;
    return {place.x + static_cast<float>(x) * away.x, place.y + static_cast<float>(y) * away.y, 0};
}

// --- Clicks ---

void TutorialHelper::ForwardEvent(SceneObject* target) {
    if (!target)
        return;
    m_forward->Target = target;
    m_forward->SuccessAction = {this, &TutorialHelper::OnForwardSuccess};
}

void TutorialHelper::OnForwardSuccess() {
    // Cleared before EventAction, which may call ForwardEvent again: the new SuccessAction would
    // be lost otherwise. Each ForwardEvent reports one success at most.
    m_forward->SuccessAction = {};
    if (EventAction)
        EventAction();
}

void TutorialHelper::OnFrame() {
    if (m_following && m_target) {
        RefreshTarget(true);
        ArrowFollow(m_arrowSide);
    }
    if (!AnyClickAction)
        return;
    // A click counts when it is released, and only if its press was seen while AnyClickAction was
    // set. So the release of an earlier press isn't reported.
    if (!m_clickPressed)
        m_clickPressed = Input::WasPressed();
    else if (Input::WasReleased()) {
        m_clickPressed = false;
        AnyClickAction();
    }
}

// --- Help for scripts ---

void TutorialHelper::CoypBatch(const std::optional<std::vector<std::string>>& names, Transform* parent) const {
    if (!names)
        return;
    for (const std::string& name : *names) {
        const SceneObject* const original = SceneObject::Find(name, true);
        if (!original)
            continue;
        const Transform& from = original->GetTransform();
        Transform& copy = SceneObject::Copy(original)->GetTransform();
        // The parent comes first, because it affects the place and rotation of the copy. These are
        // then set as the original has them in the world, while the scale is only the local one.
        copy.SetParent(parent);
        copy.SetPosition(from.Position());
        copy.SetLocalScale(from.LocalScale());
        copy.SetRotation(from.Rotation());
    }
}

void TutorialHelper::Wait(float seconds, const ScriptFunction& fun) { StartRoutine(WaitRoutine(seconds, fun)); }

// `fun` is taken by value: the routine goes on after Wait has returned, when a reference to the
// caller's function might be dead.
Routine TutorialHelper::WaitRoutine(float seconds, ScriptFunction fun) {
    co_await Seconds(seconds);
    if (fun)
        fun();
}

static const Class<ElementSide> s_Side("ElementSide");

const Class<TutorialHelper> TutorialHelper::s_Class("TutorialHelper", [](Builder<TutorialHelper>& c) {
    c.Base<Behaviour>();
    c.Function("FindGameObject", &TutorialHelper::FindGameObject, Defaults(false));
    c.Function("SetTarget", &TutorialHelper::SetTarget);
    c.Function("ArrowFollow", &TutorialHelper::ArrowFollow);
    c.Function("ReleaseFollow", &TutorialHelper::ReleaseFollow);
    c.Function("ForwardEvent", &TutorialHelper::ForwardEvent);
    c.Function("CoypBatch", &TutorialHelper::CoypBatch);
    c.Function("Wait", &TutorialHelper::Wait);
    c.Variable("FindAction", &TutorialHelper::FindAction);
    c.Variable("AnyClickAction", &TutorialHelper::AnyClickAction);
    c.Variable("EventAction", &TutorialHelper::EventAction);
    // SetTarget needs m_transProxy and m_hollowMask, and ForwardEvent needs m_forward.
    // m_transBlock and m_arrowParent may be left empty.
    c.Saved("m_transProxy", &TutorialHelper::m_transProxy);
    c.Saved("m_transBlock", &TutorialHelper::m_transBlock);
    c.Saved("m_hollowMask", &TutorialHelper::m_hollowMask);
    c.Saved("m_forward", &TutorialHelper::m_forward);
    c.Saved("m_arrowParent", &TutorialHelper::m_arrowParent);
    c.Saved("m_arrowOffset", &TutorialHelper::m_arrowOffset);
});
