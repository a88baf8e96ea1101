#include "client/ui/carousels/UIRingWrapContent.h"

#include "client/ui/lists/ItemCount.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/log/FirstError.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

// --- Items ---

void UIRingWrapContent::InitItem(int count) {
    m_ItemCount = ItemCount(count);
    ReCreateAll();
}

void UIRingWrapContent::ReCreateAll() {
    m_CurrentAngle = m_TargetAngle = 0;
    RebuildBounds();
    ClearItems();
    m_Items.resize(static_cast<std::size_t>(m_ItemCount));
    RefreshVisible(0);
}

void UIRingWrapContent::AddItem() {
    m_Items.emplace_back();
    ++m_ItemCount;
    RebuildBounds();
    RefreshVisible(GetFirstIndex());
}

void UIRingWrapContent::DelItem(int index) {
    if (index < 0 || index >= m_ItemCount)
        return;
    RemoveItem(index);
    --m_ItemCount;
    RebuildBounds();
    RefreshVisible(0);
}

void UIRingWrapContent::RemoveItem(int index) {
    if (index < 0 || index >= static_cast<int>(m_Items.size()))
        return;
    m_Turn.Begin();
    ItemData removed = std::exchange(m_Items[static_cast<std::size_t>(index)], {});
    m_Items.erase(m_Items.begin() + index);
    m_ShownBegin -= index < m_ShownBegin;
    m_ShownEnd -= index < m_ShownEnd;
    for (int i = std::max(index, m_ShownBegin); i < m_ShownEnd; ++i)
        m_Items[static_cast<std::size_t>(i)].DirtyFlag = true;  // its index has changed
    removed.ReleaseItem();
}

void UIRingWrapContent::ClearItems() {
    m_Turn.Begin();
    m_ShownBegin = m_ShownEnd = 0;
    for (ItemData& item : std::exchange(m_Items, {}))
        item.ReleaseItem();
}

void UIRingWrapContent::ItemData::ReleaseItem() { Destroy(std::exchange(ItemObj, nullptr).Get()); }

void UIRingWrapContent::UpdateItemData(int number, const ScriptFunction& fill) const {
    if (number < 1 || number > static_cast<int>(m_Items.size()))
        return;
    const int index = number - 1;
    const Ref<SceneObject> object = m_Items[static_cast<std::size_t>(index)].ItemObj;
    if (!object)
        return;
    (fill ? fill : onInitializeItemLua)(onInitializeItemLuaSelf, object, index);
}

void UIRingWrapContent::OnDestroyed() { ClearItems(); }

// --- What is in view ---

// Shows the items from `first` on that have room in the view, and the one before them.
void UIRingWrapContent::RefreshVisible(int first) {
    if (m_ItemCount < 1)
        return;
    if (!m_ItemPrefab)
        ThrowMissingReference();
    const auto isOver = m_Turn.Begin();
    const int count = std::min(m_ItemCount, static_cast<int>(m_Items.size()));
    const auto boundary = [count](std::int64_t index) { return static_cast<int>(std::clamp<std::int64_t>(index, 0, count)); };
    const int begin = boundary(std::int64_t{first} - 1);
    const int end = m_ViewItemNum < 1 ? begin : std::max(begin, boundary(std::int64_t{first} + m_ViewItemNum));
    for (int i = m_ShownBegin; i < m_ShownEnd; ++i)
        if (i < begin || i >= end)
            m_Items[static_cast<std::size_t>(i)].ReleaseItem();
    m_ShownBegin = begin;
    m_ShownEnd = end;
    FirstError error;
    for (int i = begin; i < end && !isOver(); ++i)
        error.Hold([&] { ShowItem(i); });
    error.LetOut();
}

void UIRingWrapContent::ShowItem(int index) {
    const auto isOver = m_Turn.Join();
    const bool isNew = !m_Items[static_cast<std::size_t>(index)].ItemObj;
    if (isNew) {
        SceneObject* const made = SceneObject::Copy(&*m_ItemPrefab, &*m_Content);
        if (isOver())
            return Destroy(made);
        made->SetName(m_ItemPrefab->Name() + ToText(index));
        m_Items[static_cast<std::size_t>(index)] = {made};
    }
    const Ref<SceneObject> object = m_Items[static_cast<std::size_t>(index)].ItemObj;
    object->SetActive(true);
    if (isOver() || !object)
        return;
    Transform& place = object->GetTransform();
    if (isNew)
        place.SetLocalScale({1, 1, 1});
    place.SetLocalPosition(GetItemPosition(index));
    place.SetRotation(Quaternion::Identity);
    // If a script fails to fill a new item, the next call tries once more.
    bool& isDirty = m_Items[static_cast<std::size_t>(index)].DirtyFlag;
    if (!isDirty)
        return;
    isDirty = isNew;
    Fill(index);
    if (!isOver())
        m_Items[static_cast<std::size_t>(index)].DirtyFlag = false;
}

void UIRingWrapContent::Fill(int index) const {
    const Ref<SceneObject> object = m_Items[static_cast<std::size_t>(index)].ItemObj;
    onInitializeItem(object.Get(), index);
    onInitializeItemLua(onInitializeItemLuaSelf, object, index);
}

// At the end of the ring an angle that is a hair too small would leave out the last item.
int UIRingWrapContent::GetFirstIndex() const {
    constexpr float Hair = 0.001f;
    return Step() > 0 ? Math::TruncateToInt(std::abs(m_CurrentAngle) / Step() + Hair) : 0;
}

Vector3 UIRingWrapContent::GetItemPosition(int index) const {
    const auto number = static_cast<float>(index);
    const float direction = m_Direction == RingRotateDirection::contraclockwise ? -1 : 1;
    const float angle = direction * (number * m_ItemOffsetAngle + number * m_OneItemAngle);
    const float radians = (direction * m_StartOffsetAngle + (angle + m_StartAngle)) * Math::DegreesToRadians;
    return {m_Radius * std::cos(radians), m_Radius * std::sin(radians), 0};
}

// --- Turning ---

// Turns the content first: then RefreshVisible puts its items upright again.
void UIRingWrapContent::UpdateItemPostion() {
    if (m_AppliedAngle == m_CurrentAngle)
        return;
    m_AppliedAngle = m_CurrentAngle;
    m_Content->SetRotation(Quaternion::AngleAxis(m_CurrentAngle, {0, 0, 1}));
    RefreshVisible(GetFirstIndex());
}

void UIRingWrapContent::SetDirtyCaching() {
    RebuildBounds();
    UpdateItemPostion();
}

float UIRingWrapContent::SpanOf(int items) const {
    return m_OneItemAngle * static_cast<float>(items) + m_ItemOffsetAngle * static_cast<float>(items - 1);
}

void UIRingWrapContent::RebuildBounds() {
    if (m_ViewItemNum < 1)
        return;
    m_ViewBounds = AngleBounds(m_StartAngle, m_StartAngle + SpanOf(m_ViewItemNum));
    m_ContentBounds = AngleBounds(m_StartAngle, m_StartAngle + SpanOf(m_ItemCount));
}

void UIRingWrapContent::ApplyLimits() {
    constexpr float Same = 0.01f;
    if (!m_ContentBounds)
        return;
    if (std::abs(m_ContentBounds->min() - m_CurrentAngle - m_StartAngle) > Same)
        m_ContentBounds->SetMin(m_StartAngle + m_CurrentAngle);
    if (m_LayoutMode != RingLayoutMode::Normal || m_Finger || m_Direction != RingRotateDirection::clockwise)
        return;
    const float end = m_ViewBounds->max() - m_EndOffsetAngle;
    const float atStart = m_ViewBounds->min() - m_StartAngle, atEnd = end - m_ContentBounds->size() - m_StartAngle;
    // Items that don't fill the view always go back to the start. Otherwise, the target only changes if it is beyond an end: the ring
    // may be on its way back already.
    if (atStart < atEnd)
        m_TargetAngle = atStart;
    else if (m_ContentBounds->min() > m_ViewBounds->min())
        m_TargetAngle = std::min(m_TargetAngle, atStart);
    else if (m_ContentBounds->max() < end)
        m_TargetAngle = std::max(m_TargetAngle, atEnd);
}

void UIRingWrapContent::OnLateFrame() {
    constexpr float Arrived = 0.1f;
    if (!m_Content)
        return;
    ApplyLimits();
    // No SmoothDampAngle, which would take the shorter way round: the items in view depend on the whole angle.
    if (std::abs(m_AngularVelocity) > Arrived || std::abs(m_TargetAngle - m_CurrentAngle) > Arrived)
        m_CurrentAngle = Math::SmoothDamp(m_CurrentAngle, m_TargetAngle, m_AngularVelocity, m_Elasticity, Clock::UnscaledDeltaTime());
    else
        m_CurrentAngle = m_TargetAngle;
    UpdateItemPostion();
}

// --- Fingers ---

const RectTransform& UIRingWrapContent::GetViewRect() {
    if (!m_ViewRect)
        m_ViewRect = m_Viewport ? m_Viewport.Get() : &RectTransform::OfOrMake(GetSceneObject());
    return *m_ViewRect;
}

// No value at the pivot itself, where a finger has no direction.
std::optional<Vector2> UIRingWrapContent::PlaceOf(const PointerEvent& event, Vector2 onScreen) {
    const auto point = GetViewRect().ScreenToLocalPoint(onScreen, event.PressCamera.Get());
    return point && point->Length() > 0 ? point : std::nullopt;
}

void UIRingWrapContent::OnBeginDrag(PointerEvent& event) {
    if (event.Button != PointerButton::Left || !m_Content)
        return;
    // On a slow phone much of a swipe lies in its first frame.
    constexpr float LongFrame = 0.1f;
    Follow(event, Clock::UnscaledDeltaTime() < LongFrame ? event.Position : event.Position - event.Delta);
}

void UIRingWrapContent::Follow(const PointerEvent& event, Vector2 onScreen) {
    m_Finger = event.PointerId;
    m_DragStartPoint = PlaceOf(event, onScreen);
    m_DragStartAngle = m_CurrentAngle;
}

void UIRingWrapContent::OnDrag(PointerEvent& event) {
    constexpr Vector2 Up{0, 1};
    if (event.Button != PointerButton::Left || !m_Content)
        return;
    // The finger that turned the ring has lifted, or the ring was hidden meanwhile: this one takes over.
    if (!m_Finger)
        Follow(event, event.Position - event.Delta);
    const auto point = m_Finger == event.PointerId ? PlaceOf(event, event.Position) : std::nullopt;
    if (!point)
        return;
    if (!m_DragStartPoint)
        m_DragStartPoint = point;
    const float angle = Angle(*point, Up);
    m_TargetAngle = m_DragStartAngle + angle - Angle(*m_DragStartPoint, Up);
    m_AngularVelocity = Angle(*point - event.Delta, Up) - angle;
    UpdateItemPostion();
}

void UIRingWrapContent::OnEndDrag(PointerEvent& event) {
    if (m_Finger == event.PointerId)
        m_Finger.reset();
}

// Ends a drag that is under way: a disabled component isn't told when the finger lifts.
void UIRingWrapContent::OnDisabled() { m_Finger.reset(); }

const Class<UIRingWrapContent> UIRingWrapContent::s_Class("UIRingWrapContent", [](Builder<UIRingWrapContent>& c) {
    using Self = UIRingWrapContent;
    c.Base<Behaviour>();
    c.Saved("m_Content", &Self::m_Content);        // without it there is no ring
    c.Saved("m_ItemPrefab", &Self::m_ItemPrefab);  // the template of the items
    // The object about whose pivot fingers turn the ring; by default, this object. Must not be m_Content, which turns itself.
    c.Saved("m_Viewport", &Self::m_Viewport);
    c.Saved("m_Radius", &Self::m_Radius);                      // from the middle of the ring to the items
    c.Saved("m_ItemRadius", &Self::m_ItemRadius);              // changes nothing
    c.Saved("m_StartAngle", &Self::m_StartAngle);              // where item 0 is
    c.Saved("m_StartOffsetAngle", &Self::m_StartOffsetAngle);  // moves all items, and not the limits
    c.Saved("m_EndOffsetAngle", &Self::m_EndOffsetAngle);      // how far before the end the last item stops
    c.Saved("m_OneItemAngle", &Self::m_OneItemAngle);          // the angle that an item takes up
    c.Saved("m_ItemOffsetAngle", &Self::m_ItemOffsetAngle);    // the gap between two items
    c.Saved("m_ViewItemNum", &Self::m_ViewItemNum);            // items that fit in the view
    c.Saved("m_Elasticity", &Self::m_Elasticity);              // about how many seconds the ring trails behind the finger

    // The value of m_Radius. A change is seen when the ring turns next. After a change of angles or of ViewItemNum, call ReCreateAll:
    // until then, the ring keeps its old limits.
    c.Variable("Radius", &Self::m_Radius);
    c.Variable("ItemRadius", &Self::m_ItemRadius);              // changes nothing
    c.Variable("StartAngle", &Self::m_StartAngle);              // the value of m_StartAngle
    c.Variable("StartOffsetAngle", &Self::m_StartOffsetAngle);  // the value of m_StartOffsetAngle
    c.Variable("EndOffsetAngle", &Self::m_EndOffsetAngle);      // the value of m_EndOffsetAngle
    c.Variable("OneItemAngle", &Self::m_OneItemAngle);          // the value of m_OneItemAngle
    c.Variable("ItemOffsetAngle", &Self::m_ItemOffsetAngle);    // the value of m_ItemOffsetAngle
    c.Variable("ViewItemNum", &Self::m_ViewItemNum);            // the value of m_ViewItemNum
    // Gets onInitializeItemLuaSelf, an object to fill, and the item's index.
    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);
    c.Variable("onInitializeItemLuaSelf", &Self::onInitializeItemLuaSelf);  // the first argument of onInitializeItemLua, even if nil

    c.Function("SetDirection", &Self::SetDirection);
    c.Function("SetShowType", &Self::SetShowType);
    c.Function("UpdateItemData", &Self::UpdateItemData, Defaults(nullptr));
    c.Function("InitItem", &Self::InitItem);        // makes a ring of so many items
    c.Function("ReCreateAll", &Self::ReCreateAll);  // makes all items anew, from the start of the ring
    c.Function("AddItem", &Self::AddItem);
    c.Function("DelItem", &Self::DelItem);
    c.Function("ClearItems", &Self::ClearItems);  // removes all items, but keeps their room on the ring; InitItem(0) removes both
    c.Function("RemoveItem", &Self::RemoveItem);
    c.Function("UpdateItemPostion", &Self::UpdateItemPostion);
});

namespace {
const Class<UIRingWrapContent::RingRotateDirection> s_Directions("UIRingWrapContent.RingRotateDirection");
const Class<UIRingWrapContent::RingLayoutMode> s_Modes("UIRingWrapContent.RingLayoutMode");
}  // namespace
