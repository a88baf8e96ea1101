#pragma once

#include "client/ui/lists/ContentMotion.h"
#include "client/ui/lists/ListPool.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/SceneObject.h"

#include <cstdint>
#include <string>
#include <vector>

// A list of groups that open and close, in a scroll view. Every group has a header, which stays at the upper edge while the
// items of its open group pass below it. Only the rows in view have objects, copies of two templates. Scripts fill them:
//
//     list.onInitializeItemLua = function(row, templateName, index, isOpen) ... end
//     list:Init({3, 20})                  -- items in each group; all are closed
//     list:ClickHeader(1)
//
// A header's index is that of its group, from 0. Items are numbered from 0 through all groups, whether these are open or not.
class UIGroupWarpContent : public Behaviour {
public:
    enum class LerpType : int { Horizontal = 0, Vertical = 1, Grid = 2 };

    Callback<void(SceneObject*, const std::string&, int, bool)> onInitializeItem;
    Callback<void()> onBeginDrag;  // the player touches the screen
    Callback<void()> onStop;       // the list has come to rest after that

    void Init(std::vector<int> counts);  // makes a closed group for each number, with so many items; an empty list changes nothing
    void AddInitFunction(ScriptTable self) { selfTable = std::move(self); }

    void AddHeader(int count);  // adds an open group with so many items at the end
    // Adds so many items at the end of the group. Rows in view aren't filled again, even if the numbers of their items change.
    void AddItem(int group, int count);
    // Removes so many items from the end of the group, or none if it has fewer. Rows in view aren't filled again.
    void DelItem(int group, int count);
    int GetGroupCount(int group) const;  // how many items the group has; -1: no such group

    void ClickHeader(int group);  // opens the group, or closes it if it is open
    // Opens or closes the group, but doesn't fill its header again. Its items only appear or disappear when the list is scrolled, or
    // with the next ClickHeader, AddHeader, AddItem or DelItem, which also gives the list its new length.
    void SetGroupOpen(int group, bool open);

    // Fills the header again, if it is in view.
    void RefreshHeader(int group);
    void RefreshGroup(int group);  // fills all rows of the group that are in view again
    void RefreshAll();             // fills all rows in view again

    // The group of the item with this number; -1 behind the last item.
    int GetItemGroupId(int item) const;
    int GetItemIndexInGroup(int item) const;  // the item's index in its group; -1 behind the last item

    void ResetPos();  // scrolls to the start
    int GetCurrentLerpIndex() const { return m_Motion.Nearest(); }

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    static const Class<UIGroupWarpContent> s_Class;

    struct GroupNode {
        struct Item {
            float Top;  // below the header and the gap behind it
            float Height;
            Ref<PoolCtrl> ItemPoolCtrl;  // on the item's object; null while the item is out of view
        };
        float Height;
        bool IsOpen = false;
        Ref<PoolCtrl> ItemPoolCtrl;
        std::vector<Item> ChildItemList;
        int FirstItem = 0;  // the number of its first item

        // Set whenever the group is laid out
        bool IsInView = false;             // else the header has no object
        int ShownBegin = 0, ShownEnd = 0;  // the items that have an object
        float Top = 0, ItemsTop = 0;

        int Count() const { return static_cast<int>(ChildItemList.size()); }
    };
    struct Place {
        int Group, Index;  // in the group
    };

    void Rebuild();
    GroupNode& Group(int group);
    const std::vector<GroupNode>& Groups() const;
    void SetCount(GroupNode& group, int count);
    void NumberItems();
    std::int64_t CountAll() const;
    void ChangeCount(GroupNode& group, int count);
    float ItemsLength(const GroupNode& group) const;  // with the gap behind each
    Place Find(int item) const;

    void ResizeContent();
    void LayoutNodes();
    void LayoutGroup(GroupNode& group, float top, float scrolled);
    void ShowGroup(int group, FirstError& error);
    void OnScrollChanged(Vector2) { LayoutNodes(); }
    // Passed in place of an item's index: the header of the group.
    static constexpr int Header = -1;
    void ShowNode(int group, int item, float top, FirstError& error);
    void HideItems(GroupNode& group, int begin, int end);
    Ref<PoolCtrl>& RowOf(int group, int item);
    void Fill(SceneObject& row, int group, int item) const;

    bool topHover = true;
    float cellHeight = 0, headerHeight = 0;
    float heightSpace = 0;
    float viewPixel = 200;
    bool CanLerp = false;
    LerpType lerpType = LerpType::Grid;  // the axes along which a row glides to the start of the view, with CanLerp
    Ref<ScrollRect> scrollRect;
    Ref<RectTransform> content;
    Use<SceneObject> goItemPrefab, goHeaderPrefab;
    ScriptFunction onInitializeItemLua, onBeginDragLua, onStopLua;
    ScriptTable selfTable;

    bool isCreated = false, isInitCalled = false;
    std::vector<int> initCounts;
    bool m_IsBuilt = false;
    std::vector<GroupNode> groups;
    std::string m_ItemName, m_HeaderName;
    OrderedMap<std::string, ListPool> pools;  // by the template's name
    Turn m_Turn;
    ContentMotion m_Motion;
};
