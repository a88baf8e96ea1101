#include "client/ui/lists/UIDiffSizeWarpContent.h"

#include "client/scripting/CallWithSelf.h"
#include "client/ui/lists/ReScrollRect.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <utility>

ReScrollRect* UIDiffSizeWarpContent::ScrollView() const { return GetSceneObject().GetComponent<ReScrollRect>(); }

Vector2 UIDiffSizeWarpContent::MeasureViewport() const {
    const Ref<ReScrollRect> view = ScrollView();
    return (view->Viewport() ? *view->Viewport() : RectTransform::OfOrMake(view->GetSceneObject())).Size();
}

RectTransform* UIDiffSizeWarpContent::Content() const {
    const ReScrollRect* const view = ScrollView();
    return view ? view->Content() : nullptr;
}

// --- Items ---

void UIDiffSizeWarpContent::AddItem(int index, Vector2 itemSize, int kind) {
    if (!isInitialized) {
        InitPool();
        isInitialized = true;
    }
    Items* const lists[] = {&lstTopData, &lstData, &lstNewData};
    if (kind < History || kind > News)
        return;
    Items& list = *lists[kind];
    if (!list)
        list = std::make_shared<ListItemData::List>();
    const auto item = std::make_shared<ListItemData>();
    item->index = index;
    item->itemSize = itemSize;
    const bool wasMeasured = kind == Shown && IsMeasured();
    list->push_back(item);
    if (kind != Shown)
        return;
    if (wasMeasured)
        Measure(Count() - 1);
    ResizeContent();  // before SetData, which throws when a script fails to fill a row
    SetData(lstData);
}

void UIDiffSizeWarpContent::ClearItems() {
    CancelCalls("InsertBatch");  // a batch that still waits belongs to the old items
    InitPool();
    const Ref<RectTransform> content = Content();
    content->SetSizeDelta({content->SizeDelta().x, 0});
    SetData(std::make_shared<ListItemData::List>());
}

void UIDiffSizeWarpContent::InitPool() {
    const Ref<ReScrollRect> view = ScrollView();
    const Ref<RectTransform> content = Content();
    view->OnValueChanged = {this, &UIDiffSizeWarpContent::OnScrollChanged};
    view->TellAnew();      // ScrollRect::OnLateFrame then calls OnValueChanged, even if scripts scroll back to the old position
    view->StopMovement();  // the new items mustn't glide on from a drag of the old ones
    view->OnPointerDownWithParam = {this, &UIDiffSizeWarpContent::OnDragBegin};
    view->OnPointerUpWithParam = {this, &UIDiffSizeWarpContent::OnDragEnd};

    view->SetVertical(layout == Layout::Vertical);
    view->SetHorizontal(layout == Layout::Horizontal);
    Vector2 position = content->AnchoredPosition();
    Along(Axis(), position) = 0;
    content->SetAnchoredPosition(position);
    viewportSize = MeasureViewport();

    lstData = std::make_shared<ListItemData::List>();
    for (const auto& item : ListItemData::List(m_Shown))
        HideItem(item);
    itemPool.Prepare(*itemPrefab, 4, content->GetSceneObject());
}

void UIDiffSizeWarpContent::OnDestroyed() {
    m_Turn.Begin();
    for (ScriptFunction* const function :
         {&onInitializeItemLua, &onLoadHistoryItemLua, &onHistoryAddLua, &onLoadNewItemLua, &onNewItemAddLua})
        function->Release();
    itemPool.Destroy();
}

// --- What is in view ---

void UIDiffSizeWarpContent::SetData(Items list) {
    lstData = std::move(list);
    if (const float height = GetContentSize().y; needMoveTop && height > viewportSize.y) {
        Ref(Content())->SetAnchoredPosition({0, height - viewportSize.y});
        Ref(ScrollView())->StopMovement();  // or it would glide away from there
    }
    ShowWindow();
}

void UIDiffSizeWarpContent::ResizeContent() { Ref(Content())->SetSizeDelta(GetContentSize()); }

void UIDiffSizeWarpContent::Refresh() {
    Measure(0);
    ShowWindow();
}

void UIDiffSizeWarpContent::ShowWindow() {
    const auto isOver = m_Turn.Begin();
    const int first = GetFirstIndex();
    // Short items behind a long one come into view before it has left.
    const float last = LengthBefore(std::min(first + 1, Count())) + std::max(GapBehindFirst(), 0.0f) + Along(Axis(), viewportSize);
    int end = std::min(first + GetShowCount() + 1, Count());
    while (end < Count() && LengthBefore(end) < last)
        ++end;
    const auto window = end > 0 ? ListItemData::List(lstData->begin() + first, lstData->begin() + end) : ListItemData::List();
    lastFirstIndex = first;
    for (const auto& item : ListItemData::List(m_Shown))
        if (std::ranges::find(window, item) == window.end())
            HideItem(item);
    itemPool.TakeBack();  // rows that leave the view serve the items that come into it
    FirstError error;
    for (const auto& item : window)
        if (item && !isOver())
            ShowItem(item, error);
    if (!isOver()) {
        const int steps = std::max(Count() + 2 - GetWindowCount(), 1);
        OnProgress(std::clamp(static_cast<float>(first + 1) / static_cast<float>(steps), 0.0f, 1.0f));
    }
    error.LetOut();
}

void UIDiffSizeWarpContent::ShowItem(const std::shared_ptr<ListItemData>& item, FirstError& error) {
    if (!item->ItemPoolCtrl)
        itemPool.Show(item->ItemPoolCtrl, m_Turn, error, [&](SceneObject& row) {
            m_Shown.push_back(item);
            row.SetName(itemPrefab->Name() + ToText(item->index));
            const Ref<SceneObject> object = &row;
            onInitializeItem(object.Get(), item->index);
            if (item->ItemPoolCtrl)
                CallWithSelf(selfTable, onInitializeItemLua, object, item->index);
        });
    if (item->ItemPoolCtrl)  // the row may have been taken back meanwhile
        RectTransform::OfOrMake(item->ItemPoolCtrl->GetSceneObject()).SetAnchoredPosition(GetItemPos(item->index));
}

void UIDiffSizeWarpContent::HideItem(const std::shared_ptr<ListItemData>& item) {
    std::erase(m_Shown, item);
    if (item->ItemPoolCtrl && itemPrefab)
        item->ItemPoolCtrl->SetName(itemPrefab->Name());
    itemPool.Hide(item->ItemPoolCtrl);
}

void UIDiffSizeWarpContent::OnScrollChanged(Vector2) {
    const Vector2 size = MeasureViewport();
    if (size != viewportSize) {  // the player has turned the screen, say
        viewportSize = size;
        ResizeContent();
        ShowWindow();
    } else if (GetFirstIndex() != lastFirstIndex) {
        ShowWindow();
    }
}

void UIDiffSizeWarpContent::OnPointerClick(PointerEvent& event) {
    if (!isInitialized)
        return;
    const Canvas* const canvas = GetSceneObject().GetComponentInParent<Canvas>();
    const int first = GetFirstIndex(), end = std::min(first + GetShowCount(), Count());
    for (int i = first; i < end; ++i) {
        const auto& item = (*lstData)[static_cast<std::size_t>(i)];
        if (item && item->ItemPoolCtrl &&
            RectTransform::OfOrMake(item->ItemPoolCtrl->GetSceneObject())
                .ContainsScreenPoint(event.Position, canvas ? canvas->EventCamera() : nullptr))
            return OnClick(i);
    }
}

// --- Places ---

float UIDiffSizeWarpContent::LengthOf(int position) const {
    const auto& item = (*lstData)[static_cast<std::size_t>(position)];
    return (item ? Along(Axis(), item->itemSize) : 0) + Along(Axis(), spacing);
}

bool UIDiffSizeWarpContent::IsMeasured() const {
    return m_Measures.Of == lstData && m_Measures.Count == Count() && m_Measures.Resizes == ListItemData::Resizes &&
           m_Measures.Direction == layout && m_Measures.Spacing == Along(Axis(), spacing);
}

void UIDiffSizeWarpContent::Measure(int first) {
    std::vector<float> ends = std::move(m_Measures.Ends);
    ends.resize(static_cast<std::size_t>(first));
    float end = ends.empty() ? 0 : ends.back();
    for (int i = first; i < Count(); ++i)
        ends.push_back(end += LengthOf(i));
    m_Measures = {lstData, Count(), ListItemData::Resizes, layout, Along(Axis(), spacing), std::move(ends)};
}

float UIDiffSizeWarpContent::LengthBefore(int position) {
    if (!IsMeasured())
        Measure(0);
    return position < 1 ? 0 : m_Measures.Ends[static_cast<std::size_t>(position) - 1];
}

Vector2 UIDiffSizeWarpContent::GetItemPos(int index) {
    const float length = LengthBefore(std::min(index, Count() - 1));
    return layout == Layout::Vertical ? Vector2{0, -length} : Vector2{length, 0};
}

Vector2 UIDiffSizeWarpContent::GetContentSize() {
    Vector2 size = viewportSize;
    Along(Axis(), size) = LengthBefore(Count());
    return size;
}

// How much further than its end, gap included, the first item has to be scrolled until it counts as out of view: another gap in a
// vertical list, a gap less in a horizontal one.
float UIDiffSizeWarpContent::GapBehindFirst() const { return layout == Layout::Vertical ? spacing.y : -spacing.x; }

int UIDiffSizeWarpContent::GetFirstIndex() {
    if (!IsMeasured())
        Measure(0);
    const Vector2 position = Ref(Content())->AnchoredPosition();
    const float gap = GapBehindFirst();
    const float scrolled = layout == Layout::Vertical ? position.y : -position.x;
    const std::vector<float>& ends = m_Measures.Ends;
    const auto first = std::ranges::partition_point(ends, [&](float end) { return gap + end <= scrolled; });
    return first == ends.end() ? 0 : static_cast<int>(first - ends.begin());  // scrolled beyond all items
}

int UIDiffSizeWarpContent::GetWindowCount() {
    const int first = GetFirstIndex();
    int count = 0;
    for (float length = 0; first + count < Count() && length < Along(Axis(), viewportSize); ++count)
        length += LengthOf(first + count);
    return count + 1;
}

int UIDiffSizeWarpContent::GetShowCount() { return std::min(GetWindowCount(), Count() - GetFirstIndex()); }

const Class<UIDiffSizeWarpContent> UIDiffSizeWarpContent::s_Class("UIDiffSizeWarpContent", [](Builder<UIDiffSizeWarpContent>& c) {
    using Self = UIDiffSizeWarpContent;
    c.Base<Behaviour>();
    c.Field("layout", &Self::layout);
    c.Field("spacing", &Self::spacing);
    c.Field("needMoveTop", &Self::needMoveTop);  // a vertical list scrolls to each item that AddItem adds at its end
    // Template of the rows. Its anchors and pivot have to be in the upper left corner, and so do those of the content.
    c.Field("itemPrefab", &Self::itemPrefab);
    c.Field("alignment", &Self::alignment);      // has no effect on the list: scripts may use it

    c.Variable("lstData", &Self::lstData);                            // the items in the list; scripts may replace them
    c.Variable("lstTopData", &Self::lstTopData);                      // history that isn't in the list yet
    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);    // gets the object to fill, and the item's index
    c.Variable("onLoadHistoryItemLua", &Self::onLoadHistoryItemLua);  // called when the player wants to see older items
    c.Variable("onHistoryAddLua", &Self::onHistoryAddLua);            // called when history has come into the list
    c.Variable("onLoadNewItemLua", &Self::onLoadNewItemLua);          // called when the player wants to see news
    c.Variable("onNewItemAddLua", &Self::onNewItemAddLua);            // called when news has come into the list
    c.Property("_ScrollRect", &Self::ScrollView);                     // the ReScrollRect on the list's object
    c.Property("_Content", &Self::Content);                           // the content of the scroll view

    // Adds an item at the end of the list or, with the kind 0 or 2, at the end of the history or news that come into the list later.
    // The index has to be the number of items that are there already.
    c.Function("AddItem", &Self::AddItem, Defaults(Shown));
    c.OneErrorText("AddItem");
    c.Function("Refresh", &Self::Refresh);
    c.Function("ClearItems", &Self::ClearItems);  // removes all items; history and news that still wait for a drag stay
    c.Function("SetSelf", &Self::SetSelf);        // sets a table that the functions get as their first argument
    c.Function("OnPointerClick", &Self::OnPointerClick);
    c.Function("OnClick", &Self::OnClick);
    c.Function("OnProgress", &Self::OnProgress);
});

namespace {
const Class<UIDiffSizeWarpContent::Layout> s_Layouts("Layout");
const Class<UIDiffSizeWarpContent::Alignment> s_Alignments("Alignment");
}  // namespace
