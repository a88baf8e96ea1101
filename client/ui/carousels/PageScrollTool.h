#pragma once

#include "client/ui/lists/Turn.h"
#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

#include <vector>

class FirstError;
class ReScrollRect;
class Scrollbar;
template <class T> class Class;

// Divides the ReScrollRect on the same object into pages: its scroll bar glides to the place of a page after a drag, after a turn of the
// wheel, and when a button or a script calls OnLeftClick, OnRightClick or OnBottomClick. These places lie evenly from 0 to 1 on the bar,
// so of pages above each other the lowest is the first. The bar may be invisible, but without one nothing glides.
//
//     pages.OnShowBottomItemLua = function(marker, index, isSelected) ... end
//     pages:InitPages(3)
class PageScrollTool final : public Behaviour, public ScrollHandler {
public:
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }
    // Sets the number of pages, and makes a marker for each. All other children of the markers' parent are destroyed, and the
    // functions in the ReScrollRect's OnPointerDown and OnPointerUp are replaced.
    void InitPages(int count);

    void OnLeftClick() { MoveToNeighbor(1); }            // goes to the next page
    void OnRightClick() { MoveToNeighbor(-1); }          // goes to the page before
    void OnBottomClick(int page);                        // goes to the page with this number, from 0
    void SetSelectPage(int page) { selectPage = page; }  // the page from which OnLeftClick and OnRightClick count; moves nothing

    void OnFrame() override;
    void OnDisabled() override;
    void OnScroll(PointerEvent& event) override;

private:
    static const Class<PageScrollTool> s_Class;

    // The values of the bar that belong to a page: above minValue and up to maxValue. If a drag ends there, the bar glides to the page.
    struct ActiveValue {
        float minValue, maxValue;
    };

    void BuildPages(int count);
    void AddMarkers(int count, FirstError& error);
    void RefreshBottomItems(int page);

    void OnDragBegin();
    void OnDragEnd();
    void FollowContent();
    void PickTargetPage();
    void MoveToNeighbor(int step);
    void MoveTo(int page);

    Ref<ReScrollRect> scrollRect;
    Ref<Transform> bottomParent;  // the parent of the markers, which show how many pages there are
    Use<SceneObject> bottomPrefab;
    ScriptTable selfTable;
    ScriptFunction onInitBottomItemLua, OnShowBottomItemLua;
    float targetValue = 0;
    bool isMoving = false;
    float velocity = 0;
    Ref<Scrollbar> scrollbar;
    int selectPage = 0;  // -1: the bar glides to a place that belongs to no page any more
    int pageCount = 0;
    std::vector<ActiveValue> pageRanges;
    std::vector<float> pageValues;
    std::vector<Ref<SceneObject>> bottomItems;

    Turn m_Turn;
    bool m_IsDragged = false;
};
