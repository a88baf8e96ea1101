#include "client/ui/lists/UIGroupWarpContent.h"

#include "client/scripting/CallWithSelf.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/log/FirstError.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <utility>

void UIGroupWarpContent::OnCreated() {
    isCreated = true;
    Rebuild();
}

void UIGroupWarpContent::Init(std::vector<int> counts) {
    isInitCalled = true;
    initCounts = std::move(counts);
    Rebuild();
}

void UIGroupWarpContent::Rebuild() {
    if (!isCreated || !isInitCalled)
        return;
    if (!scrollRect || !content || !goItemPrefab || !goHeaderPrefab)
        return Log::Error("异常:请检测<" + Name() +
                          ">对象上UIGroupWarpContent对应ScrollRect、Content、GoItemPrefab、GoHeaderPrefab 是否存在值...." +
                          ToText(scrollRect) + " _" + ToText(content) + "_" + ToText(goItemPrefab) + "_" + ToText(goHeaderPrefab));
    if (initCounts.empty())
        return;
    ++m_Passes;
    m_ItemName = goItemPrefab->Name();
    m_HeaderName = goHeaderPrefab->Name();
    pools[m_ItemName].Prepare(*goItemPrefab, 4, content->GetSceneObject());
    pools[m_HeaderName].Prepare(*goHeaderPrefab, 2, content->GetSceneObject());

    groups.clear();
    m_IsBuilt = true;
    for (const int count : std::vector(initCounts)) {
        groups.push_back({.Height = headerHeight});
        SetCount(static_cast<int>(groups.size()) - 1, count);
    }
    NumberItems();
    scrollRect->OnValueChanged = {this, &UIGroupWarpContent::OnScrollChanged};
    scrollRect->TellAnew();  // scripts may go back to where the player was
    LayoutNodes();
}

void UIGroupWarpContent::OnDestroyed() {
    ++m_Passes;
    groups.clear();
    for (auto& [name, pool] : pools) {
        pool.TakeBackAll();
        pool.Destroy();
    }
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

void UIGroupWarpContent::SetCount(int group, int count) {
    count = std::max(count, 0);
    HideItems(group, count, GetGroupCount(group));
    GroupNode& node = Group(group);
    node.ShownEnd = std::min(node.ShownEnd, count);
    while (node.Count() > count)
        node.ChildItemList.pop_back();
    while (node.Count() < count)
        node.ChildItemList.push_back({.Top = ItemsLength(node), .Height = cellHeight, .ItemPoolCtrl = {}});
}

void UIGroupWarpContent::NumberItems() {
    int item = 0;
    for (GroupNode& group : groups) {
        group.FirstItem = item;
        item += group.Count();
    }
    ResizeContent();
}

float UIGroupWarpContent::ItemsLength(const GroupNode& group) const {
    return group.ChildItemList.empty() ? 0 : group.ChildItemList.back().Top + group.ChildItemList.back().Height + heightSpace;
}

int UIGroupWarpContent::GetGroupCount(int group) const {
    const auto& all = Groups();
    return group < 0 || group >= static_cast<int>(all.size()) ? -1 : all[static_cast<std::size_t>(group)].Count();
}

void UIGroupWarpContent::AddHeader(int count) {
    const int group = static_cast<int>(Groups().size());
    ++m_Passes;
    groups.push_back({.Height = headerHeight, .IsOpen = true});
    SetCount(group, count);
    NumberItems();
    LayoutNodes();
}

void UIGroupWarpContent::AddItem(int group, int count) {
    const int now = GetGroupCount(group);
    if (now < 0 || count < 1)
        return;
    ++m_Passes;
    SetCount(group, now + count);
    NumberItems();
    LayoutNodes();
}

void UIGroupWarpContent::DelItem(int group, int count) {
    const int now = GetGroupCount(group);
    if (now < 0 || count < 1 || count > now)
        return;
    ++m_Passes;
    SetCount(group, now - count);
    NumberItems();
    LayoutNodes();
}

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

void UIGroupWarpContent::SetGroupOpen(int group, bool open) {
    if (GetGroupCount(group) >= 0)
        Group(group).IsOpen = open;
}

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
    if (const Ref<PoolCtrl> row = Group(group).ItemPoolCtrl)
        Fill(row, group, Header);
}

void UIGroupWarpContent::RefreshGroup(int group) {
    const int pass = m_Passes;
    for (int i = Group(group).ShownBegin; pass == m_Passes && i < Group(group).ShownEnd; ++i)
        if (const Ref<PoolCtrl> row = RowOf(group, i))
            Fill(row, group, i);
    if (pass == m_Passes)
        RefreshHeader(group);
}

void UIGroupWarpContent::RefreshAll() {
    const int pass = m_Passes;
    for (int group = 0; pass == m_Passes && group < static_cast<int>(Groups().size()); ++group) {
        RefreshHeader(group);
        if (pass == m_Passes)
            RefreshGroup(group);
    }
}

void UIGroupWarpContent::Fill(const Ref<PoolCtrl>& row, int group, int item) const {
    const GroupNode& node = groups[static_cast<std::size_t>(group)];
    const Ref<SceneObject> object = &row->GetSceneObject();
    const std::string name = item == Header ? m_HeaderName : m_ItemName;
    const int index = item == Header ? group : node.FirstItem + item;
    const bool isOpen = item == Header && node.IsOpen;
    onInitializeItem(object.Get(), name, index, isOpen);
    CallWithSelf(selfTable, onInitializeItemLua, object, name, index, isOpen);
}

// --- What is in view ---

void UIGroupWarpContent::ResizeContent() {
    float height = (headerHeight + heightSpace) * static_cast<float>(groups.size()) - heightSpace;
    for (const GroupNode& group : groups)
        if (group.IsOpen)
            height += (cellHeight + heightSpace) * static_cast<float>(group.Count());
    Ref(content)->SetSizeDelta({content->SizeDelta().x, height});
}

void UIGroupWarpContent::LayoutNodes() {
    const int pass = ++m_Passes;
    const float scrolled = Ref(content)->AnchoredPosition().y;
    float top = 0;
    for (int i = 0; i < static_cast<int>(groups.size()); ++i) {
        GroupNode& group = groups[static_cast<std::size_t>(i)];
        const float items = group.IsOpen ? ItemsLength(group) : 0;
        const float height = group.Height;
        const bool isOpen = group.IsOpen;
        if (top - scrolled + height + items < 0 || top - scrolled > viewPixel)
            HideNode(group.ItemPoolCtrl);
        else if (topHover && isOpen)  // stays in view, until the end of its group pushes it away
            ShowNode(i, Header, std::min(std::max(top, scrolled), top + items));
        else
            ShowNode(i, Header, top);
        if (pass != m_Passes)
            return;  // whoever filled it changed the list, and all is done
        top += height + heightSpace;
        if (isOpen)
            LayoutItems(i, top, scrolled);
        else
            HideItems(i, 0, group.Count());
        if (pass != m_Passes)
            return;
        top += items;
    }
}

void UIGroupWarpContent::LayoutItems(int group, float top, float scrolled) {
    GroupNode& node = groups[static_cast<std::size_t>(group)];
    const auto& items = node.ChildItemList;
    const auto first = std::ranges::partition_point(
        items, [&](const GroupNode::Item& item) { return top + item.Top - scrolled + item.Height < 0; });
    const auto last = std::partition_point(
        first, items.end(), [&](const GroupNode::Item& item) { return top + item.Top - scrolled <= viewPixel; });
    const int begin = static_cast<int>(first - items.begin()), end = static_cast<int>(last - items.begin());
    const int pass = m_Passes;
    HideItems(group, 0, begin);
    HideItems(group, end, node.Count());
    if (pass != m_Passes)
        return;
    node.ShownBegin = begin;
    node.ShownEnd = end;
    for (int i = begin; pass == m_Passes && i < end; ++i)
        ShowNode(group, i, top + groups[static_cast<std::size_t>(group)].ChildItemList[static_cast<std::size_t>(i)].Top);
}

Ref<PoolCtrl>& UIGroupWarpContent::RowOf(int group, int item) {
    GroupNode& node = groups[static_cast<std::size_t>(group)];
    return item == Header ? node.ItemPoolCtrl : node.ChildItemList[static_cast<std::size_t>(item)].ItemPoolCtrl;
}

void UIGroupWarpContent::ShowNode(int group, int item, float top) {
    const int pass = m_Passes;
    Ref<PoolCtrl> row = RowOf(group, item);
    if (!row) {
        const std::string name = item == Header ? m_HeaderName : m_ItemName;
        row = pools.at(name).Spawn();
        if (!row)
            return;
        if (pass != m_Passes)
            return row->Release();
        RowOf(group, item) = row;
        // Headers are drawn over items.
        row->GetSceneObject().SetSiblingIndex(name == m_ItemName ? 0 : content->ChildCount() - 1);
        try {
            Fill(row, group, item);
        } catch (...) {
            if (pass == m_Passes)
                HideNode(RowOf(group, item));  // the next pass fills another one
            throw;
        }
        if (pass != m_Passes || !row)
            return;
    }
    const Vector3 position = row->GetTransform().LocalPosition();
    row->GetTransform().SetLocalPosition({position.x, -top, position.z});
}

void UIGroupWarpContent::HideNode(Ref<PoolCtrl>& row) {
    if (const Ref<PoolCtrl> shown = std::exchange(row, nullptr))
        shown->Release();
}

void UIGroupWarpContent::HideItems(int group, int begin, int end) {
    const int pass = m_Passes;
    const GroupNode& node = groups[static_cast<std::size_t>(group)];
    const int last = std::min({end, node.ShownEnd, node.Count()});
    for (int i = std::max(begin, node.ShownBegin); pass == m_Passes && i < last; ++i)
        HideNode(RowOf(group, i));
}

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

const Class<UIGroupWarpContent> UIGroupWarpContent::s_Class("UIGroupWarpContent", [](Builder<UIGroupWarpContent>& c) {
    using Self = UIGroupWarpContent;
    c.Base<Behaviour>();
    c.Needed("scrollRect", &Self::scrollRect);
    c.Needed("content", &Self::content);  // the scroll view's, which hangs at the upper edge of the view
    c.Needed("goItemPrefab", &Self::goItemPrefab);
    c.Needed("goHeaderPrefab", &Self::goHeaderPrefab);
    c.Field("cellHeight", &Self::cellHeight);      // of new items
    c.Field("headerHeight", &Self::headerHeight);  // of new headers
    c.Saved("heightSpace", &Self::heightSpace);    // the gap behind every row
    c.Field("viewPixel", &Self::viewPixel);        // height of the view
    c.Saved("topHover", &Self::topHover);          // headers of open groups stay in view
    c.Saved("CanLerp", &Self::CanLerp);            // the row that is nearest to the start of the view glides there
    c.Saved("lerpType", &Self::lerpType);

    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);
    c.Variable("onBeginDragLua", &Self::onBeginDragLua);
    c.Variable("onStopLua", &Self::onStopLua);

    c.Function("Init", &Self::Init);
    c.Function("GetItemIndexInGroup", &Self::GetItemIndexInGroup);
    c.Function("GetItemGroupId", &Self::GetItemGroupId);
    c.Function("AddInitFunction", &Self::AddInitFunction);  // a table that onInitializeItemLua gets first
    c.Function("SetGroupOpen", &Self::SetGroupOpen);
    c.Function("GetGroupCount", &Self::GetGroupCount);
    c.Function("AddHeader", &Self::AddHeader);
    c.Function("AddItem", &Self::AddItem);
    c.Function("DelItem", &Self::DelItem);
    c.Function("ResetPos", &Self::ResetPos);
    c.Function("ClickHeader", &Self::ClickHeader);
    c.Function("RefreshHeader", &Self::RefreshHeader);
    c.Function("RefreshGroup", &Self::RefreshGroup);
    c.Function("RefreshAll", &Self::RefreshAll);
});

namespace {
const Class<UIGroupWarpContent::LerpType> s_LerpTypes("UIGroupWarpContent.LerpType", [](Builder<UIGroupWarpContent::LerpType>& c) {
    using enum UIGroupWarpContent::LerpType;
    c.Value("Horizontal", Horizontal);
    c.Value("Vertical", Vertical);
    c.Value("Grid", Grid);
});
}  // namespace
