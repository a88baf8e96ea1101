#include "client/battle/DragHandCard.h"

#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasGroup.h"

#include <cmath>
#include <utility>

// --- One drag ---

void DragHandCard::OnBeginDrag(PointerEvent& event) {
    event.IsEligibleForClick = false;  // else a drag that ends on the card would also be a click
    if (!IsFirst(event)) {
        // Else the second finger would drag the card once the first one has lifted. It may scroll the list instead.
        const ScrollRect* const view = hasScroll ? GetParentScrollView() : nullptr;
        event.DraggedObject = view ? &view->GetSceneObject() : nullptr;
        return;
    }
    m_Finger = event.PointerId;
    dragStartPos = event.Position - event.Delta;  // the finger's place before this frame: a slow phone may get a whole drag in one frame
    HandToScrollView(&ScrollRect::OnBeginDrag, event);
}

void DragHandCard::OnDrag(PointerEvent& event) {
    if (!IsFirst(event))
        return;
    isDragStarted = isDragStarted || CanStartDrag(event);
    if (!isDragStarted)
        return HandToScrollView(&ScrollRect::OnDrag, event);
    if (!m_DraggingIcon)
        CreateDragIcon(event);
    MoveIconToPointer(event);
    OnDragStay(DragParam, DropParam);
}

void DragHandCard::OnEndDrag(PointerEvent& event) {
    if (!IsFirst(event))
        return;
    m_Finger.reset();
    dragStartPos = {};
    if (std::exchange(isDragStarted, false)) {
        Attempt([this] { DragEndFun(DragParam, DropParam); });
        RemoveIcon();
    } else {
        HandToScrollView(&ScrollRect::OnEndDrag, event);
    }
    hasScroll = hasScroll || isSelf;
}

// A disabled component gets no OnEndDrag, so this ends the drag.
void DragHandCard::OnDisabled() {
    m_Finger.reset();
    if (!std::exchange(isDragStarted, false))
        return;
    if (!isSelf)
        return RemoveIcon();
    m_DraggingIcon = nullptr;
    if (auto* const group = GetSceneObject().GetComponent<CanvasGroup>())
        group->SetBlocksRaycasts(true);  // so that the card can be dragged again from where it lies
}

bool DragHandCard::IsFirst(const PointerEvent& event) const { return m_Finger.value_or(event.PointerId) == event.PointerId; }

void DragHandCard::SetParent(Transform* parent) { iconParent = parent; }
bool DragHandCard::IsDraggedBy(const PointerEvent& event) const { return m_DraggingIcon && IsFirst(event); }

bool DragHandCard::CanStartDrag(const PointerEvent& event) const {
    if (isDragX && isDragY)
        return true;
    const float x = std::abs(event.Position.x - dragStartPos.x), y = std::abs(event.Position.y - dragStartPos.y);
    const float along = isDragX ? x : isDragY ? y : 0;
    const float across = isDragX ? y : isDragY ? x : 0;
    return across < maxConstraintOffset && along >= minDragOffset;
}

// --- What goes with the finger ---

void DragHandCard::CreateDragIcon(const PointerEvent& event) {
    SceneObject& card = GetSceneObject();
    Transform* const parent = iconParent.Get();
    if (!isSelf)
        m_DraggingIcon = SceneObject::Copy(&card, parent ? parent : &GetTransform());
    else if (m_DraggingIcon = &card; parent)
        GetTransform().SetParent(parent, false);
    m_DraggingIcon->SetAsLastSibling();
    m_DraggingIcon->GetOrAddComponent<CanvasGroup>()->SetBlocksRaycasts(false);  // else the card would hide what it is dragged onto
    MoveIconToPointer(event);
    hasScroll = hasScroll && !isSelf;
    DragBeginFun(DragParam, DropParam, m_DraggingIcon.Get());
}

void DragHandCard::MoveIconToPointer(const PointerEvent& event) {
    auto* const icon = m_DraggingIcon ? RectTransform::Of(&m_DraggingIcon->GetTransform()) : nullptr;
    if (!icon)
        return;
    constexpr Vector2 Middle{0.5f, 0.5f};
    icon->SetAnchors(Middle, Middle);
    icon->SetPivot(Middle);
    if (const auto point = icon->ScreenToWorldPoint(event.Position, event.PressCamera.Get()))
        icon->SetPosition(*point);
}

void DragHandCard::RemoveIcon() { Destroy(std::exchange(m_DraggingIcon, nullptr).Get()); }

// --- The list around it ---

void DragHandCard::HandToScrollView(void (ScrollRect::*step)(PointerEvent&), PointerEvent& event) {
    if (ScrollRect* const view = hasScroll ? GetParentScrollView() : nullptr)
        (view->*step)(event);
}

ScrollRect* DragHandCard::GetParentScrollView() {
    if (parentScrollView)
        return parentScrollView.Get();
    const SceneObject* above = &GetSceneObject();
    for (int level = 0; level < 3 && above; ++level)
        above = above->Parent();
    parentScrollView = above ? above->GetComponent<ScrollRect>() : nullptr;
    return parentScrollView.Get();
}

const Class<DragHandCard> DragHandCard::s_Class("DragHandCard", [](Builder<DragHandCard>& c) {
    c.Base<Behaviour>();
    c.Field("m_DraggingIcon", &DragHandCard::m_DraggingIcon);
    c.Field("hasScroll", &DragHandCard::hasScroll);
    c.Field("isDragX", &DragHandCard::isDragX);  // a drag to the left or right takes the card out of its list
    c.Field("isDragY", &DragHandCard::isDragY);  // a drag up or down takes the card out of its list
    c.Field("minDragOffset", &DragHandCard::minDragOffset);
    c.Field("maxConstraintOffset", &DragHandCard::maxConstraintOffset);
    c.Field("isSelf", &DragHandCard::isSelf);
    c.Field("timeDelay", &DragHandCard::timeDelay);
    c.Field("DragParam", &DragHandCard::DragParam);
    c.Field("DropParam", &DragHandCard::DropParam);
    c.Variable("DragBeginFun", &DragHandCard::DragBeginFun);
    c.Variable("DragEndFun", &DragHandCard::DragEndFun);
    c.Variable("OnDragStay", &DragHandCard::OnDragStay);
    c.Function("SetParent", &DragHandCard::SetParent);
    c.Function("OnEnable", &DragHandCard::OnEnabled);
    c.Function("OnBeginDrag", &DragHandCard::OnBeginDrag);
    c.Function("OnDrag", &DragHandCard::OnDrag);
    c.Function("OnEndDrag", &DragHandCard::OnEndDrag);
    c.Function("OnPointerDown", &DragHandCard::OnPointerDown);
    c.Function("OnPointerUp", &DragHandCard::OnPointerUp);
});
