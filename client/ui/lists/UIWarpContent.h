#pragma once

#include "client/ui/lists/ContentMotion.h"
#include "client/ui/lists/ListPool.h"
#include "engine/object/SceneObject.h"

#include <cstdint>
#include <vector>

class GridLayoutGroup;

// A list or grid of any length in a scroll view. Only the lines in view have objects: copies of the template that are filled
// when their item comes into view, and then serve another one. Scripts keep the data:
//
//     list.onInitializeItemLua = function(row, index) row:GetComponent(Text).Text = names[index + 1] end
//     list:Init(#names)
//
// Items lie to the right of and below the content's origin. A content that has a GridLayoutGroup stands still for good if the
// first Init gives it only a few items.
class UIWarpContent : public Behaviour {
public:
    enum class Arrangement : int { Horizontal = 0, Vertical = 1, Ignore = 2 };  // where lines go: to the right, or down
    enum class LerpType : int { Horizontal = 0, Vertical = 1, Grid = 2 };

    Callback<void(SceneObject*, int)> onInitializeItem;  // fills an object for the item with this index
    Callback<void()> onBeginDrag;                        // the player touches the screen
    Callback<void()> onStop;                             // the list has come to rest after that

    // Shows a list of so many items from its start. Removes all other listeners from the scroll view.
    void Init(int count);
    void AddInitFunction(ScriptTable self) { onInitializeItemLuaSelf = std::move(self); }

    // Makes the list one item longer. If the item with this index or a later one is in view, all rows are filled again in the next frame.
    void AddItem(int index);
    void DelItem(int index);  // makes the list one item shorter; the index has the same effect as in AddItem
    void ClearItems();
    void UpdateItem(int index);  // if this item is in view, fills all rows again in the next frame
    void Refresh();              // fills all rows again at once
    void setUpdateRectItem(int line);  // shows the items from this line on

    Vector3 getLocalPositionByIndex(int index) const;

    // Scrolls to the start.
    void ResetPos();
    // Scrolls until the item is the first one in view. Here, the first item of the list has the index 1.
    void AimAtFirstPos(int index);
    void AimAtEndPos(int index);     // scrolls until the item, counted from 1, is the last one in view
    void AimAtCenterPos(int index);  // scrolls until the item, counted from 1, is in the middle of the view
    // Only for lists that go to the right: scrolls until the item has this place in the view. Both count from 1.
    void AimAtLastPos(int viewSlot, int index, Vector2 extraOffset);
    // Scrolls on until the item is the last one in view. Only exact while the list is at its start. The first item has the index 1.
    void SetItemInView(int index);

    int GetCurrentScrollPerLineIndex() const { return curLineIndex; }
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
    LerpType lerpType = LerpType::Grid;
    bool notIndexingAuto = false;
    bool ChangeItemSize = false;
    Ref<ScrollRect> scrollRect;
    Ref<RectTransform> content;
    Use<SceneObject> goItemPrefab;
    ScriptFunction onInitializeItemLua, onBeginDragLua, onStopLua;
    ScriptTable onInitializeItemLuaSelf;

    bool isAwake = false, isInited = false;
    int initCount = 0;
    std::vector<Ref<PoolCtrl>> itemList;  // the object of each item, none while it is out of view
    int m_ShownBegin = 0, m_ShownEnd = 0;  // the items that have an object
    int curLineIndex = -1;
    Turn m_Turn;
    bool needRefresh = true;
    ListPool itemPool;
    Ref<GridLayoutGroup> gridLayout;
    ContentMotion m_Motion;
};
