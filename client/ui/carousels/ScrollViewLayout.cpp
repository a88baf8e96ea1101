#include "client/ui/carousels/ScrollViewLayout.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptRoutine.h"

void ScrollViewLayout::OnStarted() {
    currentPosition = lastPosition = Ref(scroll->Content())->Position();
    isDragging = false;
    needsSettle = true;
    scroll->SetNormalizedPosition(RectAxis::Vertical, 1);
}

// --- Resting on the anchor ---

void ScrollViewLayout::OnBeginDrag(PointerEvent&) {
    isDragging = true;
    needsSettle = false;
    startDragFunc();
}

void ScrollViewLayout::OnEndDrag(PointerEvent&) {
    isDragging = false;
    needsSettle = true;
}

// Ends a drag that is under way: a disabled component isn't told when the finger lifts.
void ScrollViewLayout::OnDisabled() {
    needsSettle |= isDragging;
    isDragging = false;
}

void ScrollViewLayout::OnLateFrame() {
    constexpr float FastestSettling = 0.5f;
    if (!CanLerp)
        return;
    currentPosition = Ref(scroll->Content())->Position();
    const bool isWheelTurning = scroll->IsWheelTurning();
    needsSettle |= isWheelTurning && !isDragging;
    if (!isDragging && needsSettle && !scroll->IsDragged()) {  // by another finger
        const NearestChild nearest = FindNearest();
        anchorIndex = nearest.Index;
        if (!isWheelTurning && (currentPosition - lastPosition).Length() < FastestSettling)
            Settle(nearest.Way);
    }
    // The position before Settle: so its step counts as movement of the next frame.
    lastPosition = currentPosition;
}

NearestChild ScrollViewLayout::FindNearest() const {
    return NearestChild::To(anchorObject->GetTransform().Position(), *Ref(scroll->Content()));
}

void ScrollViewLayout::Settle(const Vector3& way) {
    constexpr float SettledSpeed = 0.5f;
    const float seconds = Clock::DeltaTime();
    const Vector3 goal = currentPosition + Scale(way, ContentMotion::AxesOf(lerpType));
    Vector3 velocity;
    const Vector3 next = SmoothDamp(currentPosition, goal, velocity, 2 * seconds, seconds);
    needsSettle = velocity.Length() >= SettledSpeed;
    // The last step goes all the way to the goal: in long frames, players would see what is missing.
    scroll->Content()->SetPosition(needsSettle || seconds == 0 ? next : goal);
    scroll->SetInertia(!needsSettle);
    if (needsSettle)
        return;
    scroll->StopMovement();  // or it'd glide on from there
    refreshFunc();
}

void ScrollViewLayout::LerpToIndex(int index) {
    targetIndex = index;
    RectTransform& content = *Ref(scroll->Content());
    const Transform* const item = content.Child(index);
    if (!item)
        throw RangeError("\"" + content.Name() + "\" has no child " + ToText(index) + ".");
    Vector3 way = anchorObject->GetTransform().Position() - item->Position();
    if (lerpType == LerpType::Horizontal)
        way.y = 0;
    const Vector3 goal = content.Position() + way;
    content.SetPosition({goal.x, goal.y, 0});
}

// --- Items ---

void ScrollViewLayout::Create(const ScriptFunction& fill) {
    SceneObject& item = AddItem(*itemPrefab);
    item.SetAsLastSibling();
    if (!fill)
        ThrowMissingReference();
    fill(&item);
}

void ScrollViewLayout::CreateWithGameobject(const SceneObject& original, const ScriptFunction& fill) {
    SceneObject& item = AddItem(original);
    item.SetAsFirstSibling();
    if (!fill)
        ThrowMissingReference();
    fill(&item);
    StartRoutine(Reposition());
}

SceneObject& ScrollViewLayout::AddItem(const SceneObject& original) const {
    Transform& parent = *LayoutParent;
    SceneObject& item = *SceneObject::Copy(&original, Vector3(), Quaternion::Identity);
    Transform& place = item.GetTransform();
    place.SetParent(&parent);
    place.SetLocalScale({1, 1, 1});
    place.SetLocalPosition({});
    return item;
}

Routine ScrollViewLayout::Reposition() {
    co_await Seconds(0.05f);
    scroll->SetNormalizedPosition(RectAxis::Vertical, 1);
    LerpToIndex(targetIndex);
}

const Class<ScrollViewLayout> ScrollViewLayout::s_Class("ScrollViewLayout", [](Builder<ScrollViewLayout>& c) {
    using Self = ScrollViewLayout;
    c.Base<Behaviour>();
    c.Field("scroll", &Self::scroll);
    c.Field("anchorObject", &Self::anchorObject);  // the place where items come to rest
    c.Field("CanLerp", &Self::CanLerp);            // true: an item comes to rest on the anchor
    c.Field("lerpType", &Self::lerpType);          // the axes along which the list glides to the anchor
    c.Field("itemPrefab", &Self::itemPrefab);  // the template of the items
    c.Field("LayoutParent", &Self::LayoutParent);  // the parent of new items. They only count if it is the scroll view's content
    c.Field("anchorIndex", &Self::anchorIndex);    // index of the item that glides to the anchor, or did last; not set by LerpToIndex
    c.Field("currentSelectIndex", &Self::currentSelectIndex);  // only kept for scripts
    c.Variable("startDragFunc", &Self::startDragFunc);  // called when a drag begins
    c.Variable("onDraggingFunc", &Self::onDraggingFunc);  // for scripts; nobody calls it

    // Sets the function that is called when an item has come to rest at the anchor.
    c.Function("SetRefreshFunc", &Self::SetRefreshFunc);
    c.Function("LerpToIndex", &Self::LerpToIndex);
    c.Function("getClosestIndex", &Self::getClosestIndex);  // the index of the item nearest to the anchor
    c.Function("Create", &Self::Create);                    // adds a copy of itemPrefab as the last item, and passes it to the function
    c.Function("CreateWithGameobject", &Self::CreateWithGameobject);
    c.Function("Reposition", &Self::Reposition);
    c.Function("OnBeginDrag", &Self::OnBeginDrag);
    c.Function("OnDrag", &Self::OnDrag);
    c.Function("OnEndDrag", &Self::OnEndDrag);
});

namespace {
const Class<ScrollViewLayout::LerpType> s_LerpTypes("ScrollViewLayout.LerpType");
}  // namespace
