/*
 * Shows a scrolling list of groups, each a header with items that can be folded away, with row
 * objects just for what is in view. Init stores the item counts and Rebuild turns them into
 * groups. Whatever changes the groups later numbers the items and sizes the content, then lets
 * LayoutNodes work out what is in view, hand rows back to the pools and fill rows for what has
 * appeared. Filling runs scripts, which may call back into the list at any point, so m_Turn marks
 * a running layout as over once a newer one begins.
 */
#include "client/ui/lists/UIGroupWarpContent.h"

#include "client/scripting/CallWithSelf.h"
#include "client/ui/lists/ItemCount.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <utility>

// Init may come before or after this call. Rebuild does nothing until both have happened, so
// whichever is second builds the list.
void UIGroupWarpContent::OnCreated() {
    isCreated = true;
    Rebuild();
}

// Negative counts add nothing to the sum, just as SetCount later treats them as 0. The sum is
// passed to ItemCount before any member changes, so if that throws, the list stays as it was.
void UIGroupWarpContent::Init(std::vector<int> counts) {
    std::int64_t all = 0;
    for (const int count : counts)
        all += std::max(count, 0);
    ItemCount(all);
    isInitCalled = true;
    initCounts = std::move(counts);
    Rebuild();
}

void UIGroupWarpContent::Rebuild() {
    if (!isCreated || !isInitCalled)
        return;
    if (!scrollRect || !content || !goItemPrefab || !goHeaderPrefab)
        return Log::Error(
            "异常:请检测<" + Name() + ">对象上UIGroupWarpContent对应ScrollRect、Content、GoItemPrefab、GoHeaderPrefab 是否存在值...." +
            ToText(scrollRect) + " _" + ToText(content) + "_" + ToText(goItemPrefab) + "_" + ToText(goHeaderPrefab));
    // Without counts, nothing is torn down or built: groups from an earlier Init stay, and if
    // there were none, Groups() goes on throwing.
    if (initCounts.empty())
        return;
    const auto isOver = m_Turn.Begin();
    // The old rows have to go back while m_HeaderName and m_ItemName still hold the names under
    // which their pools are stored. The names are replaced just below.
    for (GroupNode& group : groups) {
        pools.at(m_HeaderName).Hide(group.ItemPoolCtrl);
        SetCount(group, 0);
    }
    groups.clear();
    m_ItemName = goItemPrefab->Name();
    m_HeaderName = goHeaderPrefab->Name();
    pools[m_ItemName].Prepare(*goItemPrefab, 4, content->GetSceneObject());
    pools[m_HeaderName].Prepare(*goHeaderPrefab, 2, content->GetSceneObject());
    if (isOver())
        return;  // scripts on the pools' new rows have called Init again
    // From here on Groups() answers instead of throwing. It is set after both pools exist, because
    // the methods behind it look pools up with at(), which throws for a name that isn't there.
    m_IsBuilt = true;
    for (const int count : initCounts)
        SetCount(groups.emplace_back(headerHeight), count);
    // Numbers come before the layout, since Fill passes on FirstItem as soon as a row is shown.
    NumberItems();
    scrollRect->OnValueChanged = {this, &UIGroupWarpContent::OnScrollChanged};
    scrollRect->TellAnew();  // ScrollRect::OnLateFrame then calls OnValueChanged, even if scripts scroll back to the old position
    LayoutNodes();
}

// Beginning a turn ends a layout that may still be running further up the stack, so that it
// doesn't touch the groups cleared here.
void UIGroupWarpContent::OnDestroyed() {
    m_Turn.Begin();
    groups.clear();
    for (const auto& [name, pool] : pools)
        pool.Destroy();
    onInitializeItem = {};
    for (ScriptFunction* const function : {&onInitializeItemLua, &onBeginDragLua, &onStopLua})
        function->Release();
}

// --- Groups and items ---

const std::vector<UIGroupWarpContent::GroupNode>& UIGroupWarpContent::Groups() const {
    if (!m_IsBuilt)
        ThrowMissingReference();
    return groups;
}

UIGroupWarpContent::GroupNode& UIGroupWarpContent::Group(int group) {
    if (group < 0 || group >= static_cast<int>(Groups().size()))
        throw RangeError("There is no group " + ToText(group) + " in " + Name() + ".");
    return groups[static_cast<std::size_t>(group)];
}

// Adds or removes items at the end of the group. Rows of removed items are hidden first, because
// the entries that hold them are about to go. With items 5 to 8 shown and a new count of 3, those
// four are hidden and ShownEnd becomes 3; ShownBegin stays 5, which makes the range empty. A new
// item starts where the present ones end: heights of 50 and gaps of 10 give 0, 60, 120. Callers
// have to number the items afterwards.
void UIGroupWarpContent::SetCount(GroupNode& group, int count) {
    count = std::max(count, 0);
    HideItems(group, count, group.Count());
    group.ShownEnd = std::min(group.ShownEnd, count);
    while (group.Count() > count)
        group.ChildItemList.pop_back();
    while (group.Count() < count)
        group.ChildItemList.push_back({.Top = ItemsLength(group), .Height = cellHeight, .ItemPoolCtrl = {}});
}

// Items are numbered through all groups, closed ones too: counts of 3, 0 and 2 give first numbers
// 0, 3 and 3.
void UIGroupWarpContent::NumberItems() {
    int item = 0;
    for (GroupNode& group : groups) {
        group.FirstItem = item;
        item += group.Count();
    }
    ResizeContent();
}

// Right only after NumberItems, as it reads the last group's FirstItem. The 64-bit result lets
// callers add a count to it without overflow.
std::int64_t UIGroupWarpContent::CountAll() const {
    const auto& all = Groups();
    return all.empty() ? 0 : all.back().FirstItem + all.back().Count();
}

// Includes the gap behind the last item, so it is also the Top of the next item to be added.
float UIGroupWarpContent::ItemsLength(const GroupNode& group) const {
    return group.ChildItemList.empty() ? 0 : group.ChildItemList.back().Top + group.ChildItemList.back().Height + heightSpace;
}

// The -1 for a group that doesn't exist serves as a test in this class, above all after scripts
// have run and may have changed the groups.
int UIGroupWarpContent::GetGroupCount(int group) const {
    const auto& all = Groups();
    return group < 0 || group >= static_cast<int>(all.size()) ? -1 : all[static_cast<std::size_t>(group)].Count();
}

// The total is checked before the group is added, so a failure there leaves no empty header
// behind. The new group starts open.
void UIGroupWarpContent::AddHeader(int count) {
    ItemCount(CountAll() + count);
    groups.emplace_back(headerHeight).IsOpen = true;
    ChangeCount(groups.back(), count);
}

void UIGroupWarpContent::AddItem(int group, int count) {
    const int now = GetGroupCount(group);
    if (now < 0 || count < 1)
        return;
    ItemCount(CountAll() + count);
    ChangeCount(Group(group), now + count);
}

// Removes from the end of the group. A count above what the group has removes nothing at all:
// asking for 5 of 3 leaves 3.
void UIGroupWarpContent::DelItem(int group, int count) {
    const int now = GetGroupCount(group);
    if (count >= 1 && count <= now)
        ChangeCount(Group(group), now - count);
}

// The turn begins before the items change, because a layout further up the stack may hold
// references into them and has to find itself over.
void UIGroupWarpContent::ChangeCount(GroupNode& group, int count) {
    m_Turn.Begin();
    SetCount(group, count);
    NumberItems();
    LayoutNodes();
}

// The flag is flipped first, so that the header is filled with the new state. Both steps may run
// failing scripts; their errors are held back so that the content still gets its new length.
void UIGroupWarpContent::ClickHeader(int group) {
    if (group >= static_cast<int>(Groups().size()))
        return;
    GroupNode& node = Group(group);
    node.IsOpen = !node.IsOpen;
    FirstError error;
    error.Hold([&] { RefreshHeader(group); });
    error.Hold([&] { LayoutNodes(); });
    ResizeContent();
    error.LetOut();
}

// Sets just the flag. Unlike ClickHeader, it doesn't fill the header, place rows or resize the
// content, so several groups can be set before a call that lays the list out, such as AddItem.
void UIGroupWarpContent::SetGroupOpen(int group, bool open) {
    if (GetGroupCount(group) >= 0)
        Group(group).IsOpen = open;
}

// Takes off the count of each group passed. With counts of 3, 0 and 2, item 4 becomes 1 behind the
// first group, stays 1 behind the empty one, and is found as group 2, index 1. Item 5 is past the
// end and gives -1 for both.
UIGroupWarpContent::Place UIGroupWarpContent::Find(int item) const {
    const auto& all = Groups();
    for (int group = 0; group < static_cast<int>(all.size()); ++group) {
        const int count = all[static_cast<std::size_t>(group)].Count();
        if (item < count)
            return {group, item};
        item -= count;
    }
    return {-1, -1};
}

int UIGroupWarpContent::GetItemGroupId(int item) const { return Find(item).Group; }

int UIGroupWarpContent::GetItemIndexInGroup(int item) const { return Find(item).Index; }

// --- Filling rows ---

void UIGroupWarpContent::RefreshHeader(int group) {
    // A header out of view has no row and is skipped; ShowNode fills it when it comes into view.
    if (const Ref<PoolCtrl> row = Group(group).ItemPoolCtrl)
        Fill(row->GetSceneObject(), group, Header);
}

// Fills all rows that were in view, although scripts may add and remove some meanwhile.
void UIGroupWarpContent::RefreshGroup(int group) {
    const int end = Group(group).ShownEnd;
    FirstError error;
    // The count is asked for again in each round, since a script may have removed items or the
    // whole group. In that case GetGroupCount gives -1 and the loop ends before RowOf could reach
    // past the end.
    for (int i = Group(group).ShownBegin; i < std::min(end, GetGroupCount(group)); ++i)
        if (const Ref<PoolCtrl> row = RowOf(group, i))
            error.Hold([&] { Fill(row->GetSceneObject(), group, i); });
    if (GetGroupCount(group) >= 0)
        error.Hold([&] { RefreshHeader(group); });
    error.LetOut();
}

void UIGroupWarpContent::RefreshAll() {
    const int count = static_cast<int>(Groups().size());
    FirstError error;
    for (int group = 0; group < count; ++group)
        for (const auto refresh : {&UIGroupWarpContent::RefreshHeader, &UIGroupWarpContent::RefreshGroup})
            if (GetGroupCount(group) >= 0)
                error.Hold([&] { (this->*refresh)(group); });
    error.LetOut();
}

// All arguments are worked out, and the name copied, before the first callback: it may rebuild the
// groups, after which node is no longer valid for the second. A header gets its group's number, an
// item its number in the whole list: item 1 of a group whose FirstItem is 3 gets 4.
void UIGroupWarpContent::Fill(SceneObject& row, int group, int item) const {
    const GroupNode& node = groups[static_cast<std::size_t>(group)];
    const Ref<SceneObject> object = &row;
    const std::string name = item == Header ? m_HeaderName : m_ItemName;
    const int index = item == Header ? group : node.FirstItem + item;
    const bool isOpen = item == Header && node.IsOpen;
    onInitializeItem(object.Get(), name, index, isOpen);
    CallWithSelf(selfTable, onInitializeItemLua, object, name, index, isOpen);
}

// --- What is in view ---

void UIGroupWarpContent::ResizeContent() {
    // There is no gap behind the last header. Two groups with headers of 40, cells of 50 and gaps
    // of 10 take 90 while closed; opening one with 3 items adds 180.
    float height = (headerHeight + heightSpace) * static_cast<float>(groups.size()) - heightSpace;
    for (const GroupNode& group : groups)
        if (group.IsOpen)
            height += (cellHeight + heightSpace) * static_cast<float>(group.Count());
    Ref(content)->SetSizeDelta({content->SizeDelta().x, height});
}

// Works in two passes. The first places all groups and hides rows that have left the view, so that
// the second can use them again. Only the second fills rows, and it stops as soon as a script has
// started another layout.
void UIGroupWarpContent::LayoutNodes() {
    const auto isOver = m_Turn.Begin();
    const float scrolled = Ref(content)->AnchoredPosition().y;
    float top = 0;
    for (GroupNode& group : groups) {
        LayoutGroup(group, top, scrolled);
        top += group.Height + heightSpace + (group.IsOpen ? ItemsLength(group) : 0);
    }
    for (auto& [name, pool] : pools)
        pool.TakeBack();  // rows that leave the view serve the items that come into it
    FirstError error;
    for (int i = 0; !isOver() && i < static_cast<int>(groups.size()); ++i)
        ShowGroup(i, error);
    error.LetOut();
}

// Takes top in the content and scrolled as the content's position at the upper edge of the view.
// For an open group at 0 with 180 of items and topHover set, the header sits at 100 when scrolled
// by 100, but at 180 when scrolled by 200.
void UIGroupWarpContent::LayoutGroup(GroupNode& group, float top, float scrolled) {
    const float length = group.IsOpen ? ItemsLength(group) : 0;
    group.IsInView = top - scrolled + group.Height + length >= 0 && top - scrolled <= viewPixel;
    if (!group.IsInView)
        pools.at(m_HeaderName).Hide(group.ItemPoolCtrl);
    // The header of an open group stays in view, until the end of the group pushes it away.
    group.Top = topHover && group.IsOpen ? std::min(std::max(top, scrolled), top + length) : top;
    // Counted from the header's own place, not from where it hovers, so items slide along under a
    // hovering header.
    group.ItemsTop = top + group.Height + heightSpace;

    int begin = 0, end = 0;
    if (group.IsOpen) {
        const auto& items = group.ChildItemList;
        const float place = group.ItemsTop - scrolled;
        // Both searches halve the range, which works because Top grows from item to item. With
        // cells of 50, gaps of 10, place -120 and a view of 100, items 0 and 1 end above the view,
        // 2 and 3 are in it, and 4 starts at 120: begin is 2 and end is 4.
        const auto first =
            std::ranges::partition_point(items, [&](const GroupNode::Item& item) { return place + item.Top + item.Height < 0; });
        const auto last =
            std::partition_point(first, items.end(), [&](const GroupNode::Item& item) { return place + item.Top <= viewPixel; });
        begin = static_cast<int>(first - items.begin());
        end = static_cast<int>(last - items.begin());
    }
    // HideItems goes by the previous ShownBegin and ShownEnd, so they must not be replaced before
    // these calls. For a closed group, begin and end are 0 and the second call hides all its shown
    // items.
    HideItems(group, 0, begin);
    HideItems(group, end, group.Count());
    group.ShownBegin = begin;
    group.ShownEnd = end;
}

// Joins the turn of LayoutNodes instead of beginning one, which would end the layout it is part
// of.
void UIGroupWarpContent::ShowGroup(int group, FirstError& error) {
    const auto isOver = m_Turn.Join();
    const GroupNode& node = groups[static_cast<std::size_t>(group)];  // valid until isOver
    if (node.IsInView)
        ShowNode(group, Header, node.Top, error);
    if (isOver())
        return;
    // isOver is asked before node is read: once a script has changed the groups, the reference may
    // point nowhere.
    for (int i = node.ShownBegin; !isOver() && i < node.ShownEnd; ++i)
        ShowNode(group, i, node.ItemsTop + node.ChildItemList[static_cast<std::size_t>(i)].Top, error);
}

Ref<PoolCtrl>& UIGroupWarpContent::RowOf(int group, int item) {
    GroupNode& node = groups[static_cast<std::size_t>(group)];
    return item == Header ? node.ItemPoolCtrl : node.ChildItemList[static_cast<std::size_t>(item)].ItemPoolCtrl;
}

// Fills a row only when the item had none. One that is already in view is just moved, as happens
// when a group above it opens or a header hovers; new contents for it need one of the Refresh
// methods.
void UIGroupWarpContent::ShowNode(int group, int item, float top, FirstError& error) {
    const auto isOver = m_Turn.Join();
    if (!RowOf(group, item)) {
        const std::string& name = item == Header ? m_HeaderName : m_ItemName;
        pools.at(name).Show(RowOf(group, item), m_Turn, error, [&](SceneObject& row) {
            row.SetSiblingIndex(name == m_ItemName ? 0 : content->ChildCount() - 1);  // headers are drawn over items
            Fill(row, group, item);
        });
    }
    // The order matters here too: after a change by a script, RowOf could index a group or item
    // that is gone.
    const Ref<PoolCtrl> row = isOver() ? nullptr : RowOf(group, item);
    if (!row)
        return;
    // Places count downwards from the top of the content, while y grows upwards, hence the minus
    // sign.
    const Vector3 position = row->GetTransform().LocalPosition();
    row->GetTransform().SetLocalPosition({position.x, -top, position.z});
}

// Items outside the shown range have no row, so the range is cut to it and long groups cost
// nothing extra.
void UIGroupWarpContent::HideItems(GroupNode& group, int begin, int end) {
    for (int i = std::max(begin, group.ShownBegin); i < std::min(end, group.ShownEnd); ++i)
        pools.at(m_ItemName).Hide(group.ChildItemList[static_cast<std::size_t>(i)].ItemPoolCtrl);
}

// Movement is stopped first, so that a list still gliding doesn't carry the content away from the
// start again.
void UIGroupWarpContent::ResetPos() {
    scrollRect->StopMovement();
    Ref(content)->SetAnchoredPosition({content->AnchoredPosition().x, 0});
}

// --- Frames ---

void UIGroupWarpContent::OnStarted() { m_Motion.Start(scrollRect, RectAxis::Vertical); }

void UIGroupWarpContent::OnFrame() {
    m_Motion.WatchPress([this] {
        onBeginDrag();
        onBeginDragLua();
    });
}

void UIGroupWarpContent::OnLateFrame() {
    m_Motion.WatchRest(scrollRect, [this] {
        onStop();
        onStopLua();
    });
    if (CanLerp)
        m_Motion.Snap(scrollRect, ContentMotion::AxesOf(lerpType));
    m_Motion.EndFrame();
}

// Scripts reach the members by the strings given here, so changing one breaks its users although
// the C++ code still compiles.
const Class<UIGroupWarpContent> UIGroupWarpContent::s_Class("UIGroupWarpContent", [](Builder<UIGroupWarpContent>& c) {
    using Self = UIGroupWarpContent;
    c.Base<Behaviour>();
    c.Needed("scrollRect", &Self::scrollRect);
    // The content of the scroll view. Its anchors and pivot have to be at the upper edge, and so do the pivots of both templates.
    c.Needed("content", &Self::content);
    c.Needed("goItemPrefab", &Self::goItemPrefab);      // the template of the items
    c.Needed("goHeaderPrefab", &Self::goHeaderPrefab);  // the template of the headers
    c.Field("cellHeight", &Self::cellHeight);           // height of new items
    c.Field("headerHeight", &Self::headerHeight);       // height of new headers
    c.Saved("heightSpace", &Self::heightSpace);         // the gap behind every row
    c.Field("viewPixel", &Self::viewPixel);             // height of the view
    c.Saved("topHover", &Self::topHover);               // headers of open groups stay in view
    c.Saved("CanLerp", &Self::CanLerp);                 // the row that is nearest to the start of the view glides there
    c.Saved("lerpType", &Self::lerpType);

    // Gets an object to fill, the name of its template, the index, and for a header whether its group is open.
    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);
    c.Variable("onBeginDragLua", &Self::onBeginDragLua);  // called when the player touches the screen
    c.Variable("onStopLua", &Self::onStopLua);            // called when the list has come to rest after a touch

    c.Function("Init", &Self::Init);
    c.Function("GetItemIndexInGroup", &Self::GetItemIndexInGroup);
    c.Function("GetItemGroupId", &Self::GetItemGroupId);
    c.Function("AddInitFunction", &Self::AddInitFunction);  // sets a table that onInitializeItemLua gets as its first argument
    c.Function("SetGroupOpen", &Self::SetGroupOpen);
    c.Function("GetGroupCount", &Self::GetGroupCount);
    c.Function("AddHeader", &Self::AddHeader);
    c.Function("AddItem", &Self::AddItem);
    c.Function("DelItem", &Self::DelItem);
    c.Function("ResetPos", &Self::ResetPos);
    c.Function("ClickHeader", &Self::ClickHeader);
    // These three fill just the rows that exist at the moment; items out of view get their
    // contents when they appear.
    c.Function("RefreshHeader", &Self::RefreshHeader);
    c.Function("RefreshGroup", &Self::RefreshGroup);
    c.Function("RefreshAll", &Self::RefreshAll);
});

namespace {
const Class<UIGroupWarpContent::LerpType> s_LerpTypes("UIGroupWarpContent.LerpType");
}  // namespace
