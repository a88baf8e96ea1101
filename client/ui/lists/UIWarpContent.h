#pragma once

#include "client/ui/lists/ContentMotion.h"
#include "client/ui/lists/ListPool.h"
#include "engine/object/SceneObject.h"

#include <cstdint>
#include <vector>

class GridLayoutGroup;

// A list or grid of any length in a scroll view. Only the items in view have objects, called rows: copies of the
// template. A row that leaves the view is filled again for an item that comes into view. Scripts keep the data:
//
//     list.onInitializeItemLua = function(row, index) row:GetComponent(Text).Text = names[index + 1] end
//     list:Init(#names)
//
// The anchors and pivot of the content, and the pivot of the template, have to be in the upper left corner. If the content has a
// GridLayoutGroup, the first Init decides whether the list ever scrolls: with up to FixMaxCount items, it doesn't, and neither do later,
// longer lists.
class UIWarpContent : public Behaviour {
public:
    // The direction in which the list goes on: to the right, or down. With Ignore, all rows lie in the content's upper left corner.
    enum class Arrangement : int { Horizontal = 0, Vertical = 1, Ignore = 2 };
    enum class LerpType : int { Horizontal = 0, Vertical = 1, Grid = 2 };

    Callback<void(SceneObject*, int)> onInitializeItem;  // fills an object for the item with this index
    Callback<void()> onBeginDrag;                        // the player touches the screen, anywhere
    Callback<void()> onStop;                             // the list has come to rest after a touch

    // Shows a list of so many items from its start. Removes all listeners that code has added to the scroll view's OnValueChanged, but
    // not those that are stored in a layout or scene.
    void Init(int count);
    void AddInitFunction(ScriptTable self) { onInitializeItemLuaSelf = std::move(self); }

    // Makes the list one item longer. If items from this index on were in view before, all rows are filled again in
    // this frame or the next.
    void AddItem(int index);
    // Makes the list one item shorter. If items from this index on are still in view then, all rows are filled again in
    // this frame or the next.
    void DelItem(int index);
    void ClearItems();           // removes all items
    void UpdateItem(int index);  // if this item is in view, fills all rows again in this frame or the next
    void Refresh();              // fills all rows again at once
    // Gives rows to the items from this line on, as if they had come into view, but doesn't scroll there. The first line is 0.
    void setUpdateRectItem(int line);

    Vector3 getLocalPositionByIndex(int index) const;  // where the item's row lies in the content

    // Scrolls to the start, if the content's parent has its pivot in the upper left corner.
    void ResetPos();
    // Scrolls until the item is the first one in view; in a grid, only roughly. Here, the first item of the list has the index 1.
    void AimAtFirstPos(int index);
    void AimAtEndPos(int index);  // scrolls until the item, counted from 1, is the last one in view; in a grid, only roughly
    void AimAtCenterPos(int index);  // scrolls until the item, counted from 1, is in the middle of the view; in a grid, only roughly
    // Only for lists that go to the right: scrolls until the item has this place in the view, moved to the right by
    // extraOffset.x. Items and places count from 1.
    void AimAtLastPos(int viewSlot, int index, Vector2 extraOffset);
    // Scrolls on until this line, counted from 1, is the last one in view. Only exact while the list is at its start. Does nothing for
    // the first viewCount - 1 lines.
    void SetItemInView(int index);

    int GetCurrentScrollPerLineIndex() const { return curLineIndex; }  // the number of the first line in view, from 0
    int GetCurrentLerpIndex() const { return m_Motion.Nearest(); }

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    static const Class<UIWarpContent> s_Class;

    void InitPool();
    void StandStillIfShort();
    void UpdateContentSize();
    void OnScrollValueChanged(Vector2);

    void ShowItem(int index, FirstError& error);
    void HideItem(int index);
    void HideAll();
    void Fill(SceneObject& row, int index) const;
    void RefreshFrom(int index);

    int Count() const { return static_cast<int>(itemList.size()); }
    int PerLine() const { return maxPerLine < 1 ? 1 : maxPerLine; }
    int GetFirstLineIndex() const;
    float StepX() const { return cellWidth + cellWidthSpace; }
    float StepY() const { return cellHeight + cellHeightSpace; }
    float GetScrollbarValue() const;

    bool CanAim(int index);
    void ScrollToOffset(float offset);

    Arrangement arrangement = Arrangement::Horizontal;
    int maxPerLine = 1;
    float cellWidth = 200, cellHeight = 200, cellWidthSpace = 0, cellHeightSpace = 0;
    int viewCount = 5;
    int FixMaxCount = 5;
    int visibleCount = 1;
    float offsetForVisible = 0;
    bool CanLerp = false;
    LerpType lerpType = LerpType::Grid;  // the axes along which an item glides to the start of the view, with CanLerp
    bool notIndexingAuto = false;
    bool ChangeItemSize = false;
    Ref<ScrollRect> scrollRect;
    Ref<RectTransform> content;
    Use<SceneObject> goItemPrefab;  // the template of the rows
    ScriptFunction onInitializeItemLua, onBeginDragLua, onStopLua;
    ScriptTable onInitializeItemLuaSelf;

    bool isAwake = false, isInited = false;
    int initCount = 0;
    std::vector<Ref<PoolCtrl>> itemList;  // the row of each item, null while the item is out of view
    int m_ShownBegin = 0, m_ShownEnd = 0;  // the items that have a row
    int curLineIndex = -1;
    Turn m_Turn;
    bool needRefresh = true;
    ListPool itemPool;
    Ref<GridLayoutGroup> gridLayout;
    ContentMotion m_Motion;
};
