#include "client/ui/lists/UIWarpContent.h"

#include "client/ui/lists/ItemCount.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <utility>

void UIWarpContent::OnCreated() {
    isAwake = true;
    InitPool();
}

void UIWarpContent::Init(int count) {
    initCount = ItemCount(count);
    isInited = true;
    InitPool();
}

void UIWarpContent::InitPool() {
    if (!isAwake || !isInited)
        return;
    if (!scrollRect || !content || !goItemPrefab)
        return Log::Error("异常:请检测<" + Name() + ">对象上UIWarpContent对应ScrollRect、Content、GoItemPrefab 是否存在值...." +
                          ToText(scrollRect) + " _" + ToText(content) + "_" + ToText(goItemPrefab));
    HideAll();
    itemList.assign(static_cast<std::size_t>(initCount), nullptr);
    itemPool.Prepare(*goItemPrefab, 4, content->GetSceneObject());
    UpdateContentSize();
    scrollRect->OnValueChanged = {this, &UIWarpContent::OnScrollValueChanged};
    scrollRect->TellAnew();      // ScrollRect::OnLateFrame then calls OnValueChanged, even if scripts scroll back to the old position
    scrollRect->StopMovement();  // the new items mustn't glide on from a drag of the old ones

    Vector2 position = content->AnchoredPosition();
    if (arrangement != Arrangement::Ignore)
        (arrangement == Arrangement::Vertical ? position.y : position.x) = 0;
    content->SetAnchoredPosition(position);
    setUpdateRectItem(0);
    StandStillIfShort();
}

// Only the first call that finds a GridLayoutGroup decides whether the list scrolls. Later calls of Init don't change that.
void UIWarpContent::StandStillIfShort() {
    if (gridLayout || !content)
        return;
    gridLayout = content->GetSceneObject().GetComponent<GridLayoutGroup>();
    if (!gridLayout)
        return;
    const bool scrolls = FixMaxCount < initCount;
    gridLayout->SetEnabled(!scrolls);
    scrollRect->SetEnabled(scrolls);
    if (auto* const image = GetSceneObject().GetComponent<Image>())
        image->SetRaycastTarget(scrolls);
}

void UIWarpContent::OnDestroyed() {
    onInitializeItem = {};
    for (ScriptFunction* const function : {&onInitializeItemLua, &onBeginDragLua, &onStopLua})
        function->Release();
    ClearItems();
    itemPool.Destroy();
}

// --- Items ---

void UIWarpContent::ClearItems() {
    HideAll();
    itemList.clear();
    itemPool.TakeBack();
}

void UIWarpContent::AddItem(int index) {
    if (index < 0 || index > Count())
        return;
    m_Turn.Begin();  // first, since the rest may throw
    itemList.emplace_back();
    RefreshFrom(index);
}

void UIWarpContent::DelItem(int index) {
    if (index < 0 || index >= Count())
        return;
    m_Turn.Begin();
    itemPool.Hide(itemList.back());
    itemList.pop_back();
    m_ShownEnd = std::min(m_ShownEnd, Count());
    RefreshFrom(index);
}

void UIWarpContent::RefreshFrom(int index) {
    UpdateContentSize();
    for (int i = std::max(index, m_ShownBegin); i < m_ShownEnd; ++i)
        needRefresh |= static_cast<bool>(itemList[static_cast<std::size_t>(i)]);
    setUpdateRectItem(GetFirstLineIndex());
}

void UIWarpContent::UpdateItem(int index) {
    if (index >= 0 && index < Count() && itemList[static_cast<std::size_t>(index)])
        needRefresh = true;
}

// Fills all rows that were in view, although scripts may add and remove some meanwhile.
void UIWarpContent::Refresh() {
    const int end = m_ShownEnd;
    FirstError error;
    for (int i = m_ShownBegin; i < std::min(end, m_ShownEnd); ++i)
        if (const Ref<PoolCtrl> row = itemList[static_cast<std::size_t>(i)])
            error.Hold([&] { Fill(row->GetSceneObject(), i); });
    error.LetOut();
}

void UIWarpContent::Fill(SceneObject& row, int index) const {
    const Ref<SceneObject> object = &row;
    onInitializeItem(object.Get(), index);
    if (onInitializeItemLuaSelf)
        onInitializeItemLua(onInitializeItemLuaSelf, object, index);
    else
        onInitializeItemLua(object, index);
}

// --- What is in view ---

void UIWarpContent::setUpdateRectItem(int line) {
    if (line < 0)
        return;
    curLineIndex = line;
    const auto isOver = m_Turn.Begin();
    const auto boundary = [this](std::int64_t lines) { return static_cast<int>(std::clamp<std::int64_t>(lines * PerLine(), 0, Count())); };
    const int begin = boundary(line), end = std::max(begin, boundary(std::int64_t{line} + viewCount));
    for (int i = m_ShownBegin; i < m_ShownEnd; ++i)
        if (i < begin || i >= end)
            HideItem(i);
    m_ShownBegin = begin;
    m_ShownEnd = end;
    itemPool.TakeBack();  // rows that leave the view serve the items that come into it
    FirstError error;
    for (int i = begin; i < end && !isOver(); ++i)
        ShowItem(i, error);
    error.LetOut();
}

void UIWarpContent::ShowItem(int index, FirstError& error) {
    const auto isOver = m_Turn.Join();
    const auto at = static_cast<std::size_t>(index);
    if (!itemList[at])
        itemPool.Show(itemList[at], m_Turn, error, [&](SceneObject& row) {
            row.SetName(goItemPrefab->Name() + ToText(index));
            if (ChangeItemSize)
                RectTransform::OfOrMake(row).SetSizeDelta({cellWidth, cellHeight});
            Fill(row, index);
        });
    const Ref<PoolCtrl> row = isOver() ? nullptr : itemList[at];
    if (!row)
        return;
    row->GetTransform().SetLocalPosition(getLocalPositionByIndex(index));
    if (!notIndexingAuto)
        row->GetSceneObject().SetSiblingIndex(index);
}

void UIWarpContent::HideAll() {
    m_Turn.Begin();
    for (int i = m_ShownBegin; i < m_ShownEnd; ++i)
        HideItem(i);
    m_ShownBegin = m_ShownEnd = 0;
}

void UIWarpContent::HideItem(int index) {
    Ref<PoolCtrl>& row = itemList[static_cast<std::size_t>(index)];
    if (row && goItemPrefab)
        row->SetName(goItemPrefab->Name());
    itemPool.Hide(row);
}

void UIWarpContent::OnScrollValueChanged(Vector2) {
    if (const int line = GetFirstLineIndex(); line != curLineIndex)
        setUpdateRectItem(line);
}

// --- Places ---

Vector3 UIWarpContent::getLocalPositionByIndex(int index) const {
    const auto line = static_cast<float>(index / PerLine()), column = static_cast<float>(index % PerLine());
    switch (arrangement) {
    case Arrangement::Vertical: return {column * StepX(), -line * StepY(), 0};
    case Arrangement::Horizontal: return {line * StepX(), -column * StepY(), 0};
    case Arrangement::Ignore: break;
    }
    return {};
}

// A vertical list ends with its last line, a horizontal one with the gap behind it.
void UIWarpContent::UpdateContentSize() {
    const auto lines = std::ceil(static_cast<float>(Count()) / static_cast<float>(PerLine()));
    Vector2 size = Ref(content)->SizeDelta();
    if (arrangement == Arrangement::Vertical)
        size.y = cellHeight * lines + cellHeightSpace * (lines - 1);
    else if (arrangement == Arrangement::Horizontal)
        size.x = StepX() * lines;
    content->SetSizeDelta(size);
}

int UIWarpContent::GetFirstLineIndex() const {
    const Vector2 position = content->AnchoredPosition();
    float lines = 0;
    if (arrangement == Arrangement::Vertical)
        lines = position.y / StepY();
    else if (arrangement == Arrangement::Horizontal)
        lines = -position.x / StepX();
    return lines > 0 ? static_cast<int>(std::min(lines, 1e9f)) : 0;
}

// --- Scrolling ---

void UIWarpContent::ResetPos() {
    scrollRect->StopMovement();
    scrollRect->TellAnew();
    const Vector3 position = Ref(content)->LocalPosition();
    content->SetLocalPosition(arrangement == Arrangement::Horizontal ? Vector3{0, position.y, 0} : Vector3{position.x, 0, 0});
    if (Count() != 0)
        setUpdateRectItem(0);
}

bool UIWarpContent::CanAim(int index) {
    if (Count() < index)
        return false;
    if (Count() >= visibleCount)
        return true;
    if (arrangement != Arrangement::Ignore)
        scrollRect->SetNormalizedPosition(arrangement == Arrangement::Vertical ? RectAxis::Vertical : RectAxis::Horizontal, 0);
    return false;
}

void UIWarpContent::AimAtFirstPos(int index) {
    if (CanAim(index))
        ScrollToOffset((static_cast<float>(index) - 1) * (arrangement == Arrangement::Vertical ? StepY() : -StepX()));
}

void UIWarpContent::AimAtEndPos(int index) {
    if (!CanAim(index))
        return;
    const float items = static_cast<float>(index) - static_cast<float>(visibleCount);
    ScrollToOffset(arrangement == Arrangement::Vertical ? offsetForVisible + StepY() * items : -StepX() * items - offsetForVisible);
}

void UIWarpContent::AimAtCenterPos(int index) {
    if (!CanAim(index))
        return;
    const float items = static_cast<float>(index) - std::ceil(static_cast<float>(visibleCount) * 0.5f);
    ScrollToOffset(items * (arrangement == Arrangement::Vertical ? StepY() : -StepX()));
}

void UIWarpContent::AimAtLastPos(int viewSlot, int index, Vector2 extraOffset) {
    if (CanAim(index))
        ScrollToOffset(extraOffset.x + StepX() * (static_cast<float>(viewSlot) - static_cast<float>(index)));
}

// The offset is positive in a vertical list, and negative in a horizontal one.
void UIWarpContent::ScrollToOffset(float offset) {
    const float hidden = static_cast<float>(Count()) - static_cast<float>(visibleCount);
    if (arrangement == Arrangement::Vertical) {
        const float range = offsetForVisible + StepY() * hidden;
        const float position = range > 0 ? 1 - std::clamp(offset, 0.0f, range) / range : 1;
        scrollRect->SetNormalizedPosition(RectAxis::Vertical, position);
        if (position >= 1 - 0.000001f)
            setUpdateRectItem(0);
    } else if (arrangement == Arrangement::Horizontal) {
        const float range = -StepX() * hidden - (cellWidthSpace + offsetForVisible);
        scrollRect->SetNormalizedPosition(RectAxis::Horizontal, range < 0 ? std::clamp(offset, range, 0.0f) / range : 0);
    } else {
        Log::Info("not support type");
    }
}

void UIWarpContent::SetItemInView(int index) {
    if (index < viewCount)
        return;
    const auto inView = static_cast<float>(viewCount), lines = static_cast<float>(index) - inView;
    const Vector2 view = RectTransform::OfOrMake(GetSceneObject()).Size();
    const Vector2 position = Ref(content)->AnchoredPosition();
    const Vector2 start{StepX() * lines, StepY() * lines};
    if (arrangement == Arrangement::Vertical && start.y >= position.y)
        content->SetAnchoredPosition(position + Vector2{0, start.y + StepY() * inView - cellHeightSpace - view.y});
    else if (arrangement == Arrangement::Horizontal && position.x >= -start.x)
        content->SetAnchoredPosition(position - Vector2{start.x + StepX() * inView - cellWidthSpace - view.x, 0});
    setUpdateRectItem(GetFirstLineIndex());
}

// --- Frames ---

void UIWarpContent::OnStarted() {
    if (scrollRect)
        m_Motion.Start(scrollRect, arrangement == Arrangement::Horizontal ? RectAxis::Horizontal : RectAxis::Vertical);
}

void UIWarpContent::OnFrame() {
    m_Motion.WatchPress([this] {
        onBeginDrag();
        onBeginDragLua();
    });
    if (std::exchange(needRefresh, false))
        Refresh();
}

void UIWarpContent::OnLateFrame() {
    if (!scrollRect || !content)
        return;
    UpdateContentSize();
    m_Motion.WatchRest(scrollRect, [this] {
        onStop();
        onStopLua(GetScrollbarValue());
    });
    if (CanLerp)
        m_Motion.Snap(scrollRect, ContentMotion::AxesOf(lerpType));
    m_Motion.EndFrame();
}

float UIWarpContent::GetScrollbarValue() const {
    const Scrollbar* const bar =
        arrangement == Arrangement::Vertical ? scrollRect->VerticalBar()
        : arrangement == Arrangement::Horizontal
            ? scrollRect->HorizontalBar()
            : nullptr;
    return bar ? bar->Value() : 0;
}

const Class<UIWarpContent> UIWarpContent::s_Class("UIWarpContent", [](Builder<UIWarpContent>& c) {
    using Self = UIWarpContent;
    c.Base<Behaviour>();
    c.Needed("scrollRect", &Self::scrollRect);
    c.Field("content", &Self::content);  // the content of the scroll view
    c.Needed("goItemPrefab", &Self::goItemPrefab);
    c.Saved("arrangement", &Self::arrangement);
    c.Field("maxPerLine", &Self::maxPerLine);  // columns of a list that goes down, rows of one that goes to the right
    c.Field("cellWidth", &Self::cellWidth);
    c.Field("cellHeight", &Self::cellHeight);
    c.Field("cellWidthSpace", &Self::cellWidthSpace);    // the gap between two columns
    c.Field("cellHeightSpace", &Self::cellHeightSpace);  // the gap between a cell and the one below it
    // How many lines have objects. Has to be at least as many as can be in view at once, even in part.
    c.Field("viewCount", &Self::viewCount);
    // With a GridLayoutGroup, a list whose first Init has no more items than this never scrolls.
    c.Field("FixMaxCount", &Self::FixMaxCount);
    c.Saved("visibleCount", &Self::visibleCount);       // items that fit in the view: the functions AimAt... rely on this number
    // The length of visibleCount cells, with the gaps between them, minus the length of the view: 0 or negative.
    c.Saved("offsetForVisible", &Self::offsetForVisible);
    c.Saved("CanLerp", &Self::CanLerp);                 // the item that is nearest to the start of the view glides there
    c.Saved("lerpType", &Self::lerpType);
    c.Saved("notIndexingAuto", &Self::notIndexingAuto);  // leaves the order of the rows among their siblings as it is
    c.Saved("ChangeItemSize", &Self::ChangeItemSize);   // rows get the size of a cell

    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);  // gets a row to fill, and the item's index
    c.Variable("onBeginDragLua", &Self::onBeginDragLua);  // called when the player touches the screen, anywhere
    c.Variable("onStopLua", &Self::onStopLua);  // called when the list has come to rest after a touch, with the value of its scroll bar
    c.Property("GetCurrentScrollPerLineIndex", &Self::GetCurrentScrollPerLineIndex);

    c.Function("Init", &Self::Init);
    c.Function("AddInitFunction", &Self::AddInitFunction);  // sets a table that onInitializeItemLua gets as its first argument
    c.Function("UpdateItem", &Self::UpdateItem);
    c.Function("setUpdateRectItem", &Self::setUpdateRectItem);
    c.Function("AddItem", &Self::AddItem);
    c.Function("ClearItems", &Self::ClearItems);
    c.Function("DelItem", &Self::DelItem);
    c.Function("getLocalPositionByIndex", &Self::getLocalPositionByIndex);
    c.Function("ResetPos", &Self::ResetPos);
    c.Function("Refresh", &Self::Refresh);
    c.Function("AimAtFirstPos", &Self::AimAtFirstPos);
    c.Function("AimAtEndPos", &Self::AimAtEndPos);
    c.Function("AimAtLastPos", &Self::AimAtLastPos);
    c.Function("AimAtCenterPos", &Self::AimAtCenterPos);
    c.Function("SetItemInView", &Self::SetItemInView);
});

namespace {
const Class<UIWarpContent::Arrangement> s_Arrangements("UIWarpContent.Arrangement");
const Class<UIWarpContent::LerpType> s_LerpTypes("UIWarpContent.LerpType");
}  // namespace
