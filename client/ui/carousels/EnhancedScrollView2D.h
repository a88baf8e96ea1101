#pragma once

#include "client/ui/lists/Turn.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"
#include "engine/tween/Tween.h"

#include <cstdint>
#include <string>
#include <vector>

class ReScrollRect;
template <class T> class Class;

// The direction of a step in an EnhancedScrollView2D: each item goes to the place of the next child, or of the one before.
enum class ViewMoveType : int { Positive = 1, Negative = 2 };
enum class ScrollDirType : int { Horizontal = 1, Vertical = 2 };

// An endless row of items: the children of this object. Content gives each of them a place, a size and an order; a step moves all of
// them to the next place. The first and the last child are hidden, and serve for the items that come into view. Swipes cause steps, and
// so do OnButtonClicked and OnItemClicked, which buttons can call. Scripts fill the items:
//
//     row.onInitializeItemLua = function(item, index) ... end           -- shows the data with this index in the item; the first is 0
//     row.onItemSelectedLua = function(item, index, isSelected) ... end
//     row:InitItems(#cards)
//
// Places in view are counted from the last child to the first: the last one in view has place 0. With less than five pieces of data, or
// less than there are items in view, some items have none, and an index that is too high. If there is any data, the row never stops
// with such an item at place 0. To show three cards without gaps, call InitItems(6), and fill each item with the card `index % 3`.
class EnhancedScrollView2D final : public Behaviour {
public:
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }
    void InitItems(int count);
    void OnButtonClicked(ViewMoveType direction) { BeginMove(direction, 1); }
    void OnItemClicked(const std::string& name);
    bool GetMoveFlag() const { return isMoving; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<EnhancedScrollView2D> s_Class;

    struct ScrollItem {
        Ref<SceneObject> mine;
        int viewIndex = -1;  // the index of the data that the item shows; -1 while it is hidden

        // Of the present step.
        Vector3 FromScale, ToScale;
        Tween::Handle Glide, Grow;
    };
    struct ScrollItemParams {
        Vector2 anchorPos, size;
    };

    void RecordLayout();
    void RestoreLayout();

    void BeginMove(ViewMoveType direction, std::int64_t steps);
    void BeginStep();
    void MoveItem(ScrollItem& item, const ScrollItem& neighbor);
    void FinishMove();
    void EndStep(Vector3 ScrollItem::* scale);
    Routine NextStepRoutine();
    void Settle();
    void BreakOff();

    void Fill(int item, int viewIndex);
    void NotifySelected(bool isSelected);
    int NextViewIndex() const;
    float StepSeconds() const { return moveSteps > 1 ? mDuration / mRate : mDuration; }

    int Wrapped(int item) const { return (item + Count()) % Count(); }
    int Count() const { return static_cast<int>(items.size()); }
    ScrollItem& Item(int item) { return items.at(static_cast<std::size_t>(item)); }

    void BindScrollView();
    void HandlePointerDown();
    void HandlePointerUp();

    int selectIndex = 0;
    std::vector<ScrollItem> items;  // in the order that the children had when InitItems was called
    std::vector<int> viewItems;     // indexes of the items in view, from place 0 on
    std::vector<ScrollItemParams> slotParams;  // of the places in view
    int tailItem = -1, headItem = -1;
    Vector2 tailPos, headPos;
    bool isMoving = false;
    float moveTime = 0;
    ViewMoveType moveType = ViewMoveType::Positive;
    int itemCount = 8;
    ScriptFunction onInitializeItemLua, onItemSelectedLua;
    ScriptTable selfTable;
    Ref<ReScrollRect> scrollRect;
    Vector2 pressPos, releasePos;  // (0, 0): none
    int m_PressFrame = 0;
    float mDuration = 0.3f, mRate = 2;
    std::int64_t moveSteps = 1, movedSteps = 0;
    bool shouldFilter = false;
    ScrollDirType m_dirType = ScrollDirType::Vertical;

    Turn m_Row, m_Step;  // scripts may call InitItems, or begin a step, in the middle of another
    RoutineHandle m_NextStep;
    bool m_IsBrokenOff = false;
};
