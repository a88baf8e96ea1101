#include "client/ui/carousels/EnhancedScrollView2D.h"

#include "client/scripting/CallWithSelf.h"
#include "client/ui/lists/ReScrollRect.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/log/FirstError.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

void EnhancedScrollView2D::InitItems(int count) {
    constexpr int FewestChildren = 3;
    BreakOff();
    isMoving = m_IsBrokenOff = false;
    const auto isOver = m_Row.Begin();
    items.clear();
    viewItems.clear();  // while this is empty, no move can begin
    itemCount = count;
    const int children = GetTransform().ChildCount();
    if (children < FewestChildren)
        throw RangeError("\"" + Name() + "\" needs three children at least: one in view and two hidden ones.");
    for (int i = 0; i < children; ++i)
        items.push_back({.mine = &GetTransform().Child(i)->GetSceneObject()});

    FirstError error;
    for (int i = 1; i < children - 1 && !isOver(); ++i)
        error.Hold([&] {
            Item(i).mine->SetActive(true);  // it may have been the last one, which is hidden, before children were added
            if (!isOver())
                Fill(i, children - 2 - i);
        });
    if (isOver())
        return error.LetOut();
    RecordLayout();
    headItem = 0;
    tailItem = children - 1;
    for (int i = children - 2; i > 0; --i)
        viewItems.push_back(i);
    for (const int hidden : {tailItem, headItem})
        error.Hold([&] {
            if (!isOver())
                Item(hidden).mine->SetActive(false);
        });
    if (!isOver())
        error.Hold([&] { NotifySelected(true); });
    error.LetOut();
}

// Keeps the places of the first call for as long as the number of children stays the same.
void EnhancedScrollView2D::RecordLayout() {
    if (slotParams.size() + 2 == items.size())
        return;
    std::vector<ScrollItemParams> places;
    for (const ScrollItem& item : items) {
        const RectTransform& rect = RectTransform::OfOrMake(*item.mine);
        places.insert(places.begin(), {rect.AnchoredPosition(), rect.SizeDelta()});
    }
    tailPos = places.front().anchorPos;
    headPos = places.back().anchorPos;
    slotParams.assign(places.begin() + 1, places.end() - 1);
}

void EnhancedScrollView2D::RestoreLayout() {
    const auto place = [this](int item, Vector2 position) -> RectTransform* {
        SceneObject* const object = Item(item).mine.Get();
        RectTransform* const rect = object ? &RectTransform::OfOrMake(*object) : nullptr;
        if (rect)
            rect->SetAnchoredPosition(position);
        return rect;
    };
    place(tailItem, tailPos);
    place(headItem, headPos);
    for (std::size_t i = 0; i < viewItems.size(); ++i)
        if (RectTransform* const rect = place(viewItems[i], slotParams[i].anchorPos))
            rect->SetSizeDelta(slotParams[i].size);
}

// --- Scripts ---

void EnhancedScrollView2D::Fill(int item, int viewIndex) {
    Item(item).viewIndex = viewIndex;
    CallWithSelf(selfTable, onInitializeItemLua, Item(item).mine, viewIndex);
}

void EnhancedScrollView2D::NotifySelected(bool isSelected) {
    if (!onItemSelectedLua)
        return;
    if (selectIndex < 0 || selectIndex >= static_cast<int>(viewItems.size()))
        throw RangeError("\"" + Name() + "\" has no item " + ToText(selectIndex) + " in view.");
    const ScrollItem& item = Item(viewItems[static_cast<std::size_t>(selectIndex)]);
    CallWithSelf(selfTable, onItemSelectedLua, item.mine, item.viewIndex, isSelected);
}

int EnhancedScrollView2D::NextViewIndex() const {
    constexpr int minItemCount = 5;
    const int length = std::max(itemCount, minItemCount);
    // When more items than `length` are in view, some indexes are higher at first.
    if (moveType == ViewMoveType::Positive) {
        const int next = items[static_cast<std::size_t>(viewItems.back())].viewIndex + 1;
        return next < length ? next : 0;
    }
    const int next = items[static_cast<std::size_t>(viewItems.front())].viewIndex - 1;
    return next >= 0 ? next : length - 1;
}

// --- Moving ---

void EnhancedScrollView2D::OnItemClicked(const std::string& name) {
    for (int i = 0; i < static_cast<int>(viewItems.size()); ++i)
        if (i != selectIndex && Item(viewItems[static_cast<std::size_t>(i)]).mine->Name() == name)
            return BeginMove(i > selectIndex ? ViewMoveType::Positive : ViewMoveType::Negative, std::abs(std::int64_t{i} - selectIndex));
}

// Requests during a move are ignored.
void EnhancedScrollView2D::BeginMove(ViewMoveType direction, std::int64_t steps) {
    const bool isKnown = direction == ViewMoveType::Positive || direction == ViewMoveType::Negative;
    const bool isRefused = direction == ViewMoveType::Negative && shouldFilter;
    if (viewItems.empty() || isMoving || movedSteps > 0 || !isKnown || isRefused)
        return;
    moveType = direction;
    moveSteps = steps;
    BeginStep();
}

void EnhancedScrollView2D::BeginStep() {
    const auto isOver = m_Step.Begin();
    const bool isPositive = moveType == ViewMoveType::Positive;
    const int entering = isPositive ? headItem : tailItem;
    isMoving = true;
    moveTime = 0;
    try {
        Fill(entering, NextViewIndex());
        if (!isOver())
            NotifySelected(false);
        if (!isOver())
            Item(entering).mine->SetActive(true);
    } catch (...) {
        if (!isOver()) {
            const bool wasUnderWay = movedSteps > 0;
            BreakOff();
            m_IsBrokenOff = wasUnderWay;
        }
        throw;
    }
    if (isOver())
        return;
    for (int i = 0; i < Count(); ++i)
        MoveItem(Item(i), Item(Wrapped(isPositive ? i + 1 : i - 1)));
}

// In unscaled time, as the step itself is counted.
void EnhancedScrollView2D::MoveItem(ScrollItem& item, const ScrollItem& neighbor) {
    RectTransform& rect = RectTransform::OfOrMake(*item.mine);
    const RectTransform& goal = RectTransform::OfOrMake(*neighbor.mine);
    item.FromScale = rect.LocalScale();
    item.ToScale = {goal.LocalScale().x, goal.LocalScale().y, item.FromScale.z};
    item.Glide = Tween::AnchoredPosition(rect, goal.AnchoredPosition(), StepSeconds());
    item.Grow = Tween::LocalScale(rect, item.ToScale, StepSeconds());
    for (const Tween::Handle& tween : {item.Glide, item.Grow})
        tween->SetEasing(Easing::Linear)->SetUnscaled()->Start();
}

void EnhancedScrollView2D::OnFrame() {
    if (viewItems.empty())  // InitItems has failed, or wasn't called yet: there is nothing to move
        isMoving = m_IsBrokenOff = false;
    if (std::exchange(m_IsBrokenOff, false))
        Settle();
    if (!isMoving)
        return;
    moveTime += Clock::UnscaledDeltaTime();
    if (moveTime > StepSeconds())
        FinishMove();
}

void EnhancedScrollView2D::FinishMove() {
    const auto isOver = m_Step.Begin();
    isMoving = false;
    moveTime = 0;
    ++movedSteps;
    EndStep(&ScrollItem::ToScale);
    // The hidden item at one end has come into view, and the item that has left the view at the other end will be hidden.
    if (moveType == ViewMoveType::Positive) {
        viewItems.push_back(headItem);
        headItem = tailItem;
        tailItem = viewItems.front();
        viewItems.erase(viewItems.begin());
        if (Item(headItem).mine)
            Item(headItem).mine->SetAsFirstSibling();
    } else {
        viewItems.insert(viewItems.begin(), tailItem);
        tailItem = headItem;
        headItem = viewItems.back();
        viewItems.pop_back();
        if (Item(tailItem).mine)
            Item(tailItem).mine->SetSiblingIndex(Count() - 1);
    }
    RestoreLayout();
    const int leaving = moveType == ViewMoveType::Positive ? tailItem : headItem;
    Item(leaving).viewIndex = -1;
    if (Item(leaving).mine)
        Item(leaving).mine->SetActive(false);
    if (isOver())
        return;
    if (movedSteps < moveSteps) {
        m_NextStep = StartRoutine(NextStepRoutine());
        return;
    }
    moveSteps = 1;
    movedSteps = 0;
    Settle();
}

void EnhancedScrollView2D::EndStep(Vector3 ScrollItem::* scale) {
    for (ScrollItem& item : items) {
        if (!item.Glide)
            continue;
        item.Glide->Stop();
        item.Grow->Stop();
        item.Glide = item.Grow = nullptr;
        if (item.mine)
            item.mine->GetTransform().SetLocalScale(item.*scale);
    }
}

Routine EnhancedScrollView2D::NextStepRoutine() {
    co_await EndOfFrame();
    BeginStep();
}

// Called when the row has come to rest. Makes another step if there is no data for the item at place 0.
void EnhancedScrollView2D::Settle() {
    const auto isOver = m_Step.Join();
    FirstError error;
    error.Hold([this] { NotifySelected(true); });
    if (!isOver() && itemCount > 0 && Item(viewItems.front()).viewIndex >= itemCount)
        error.Hold([this] { BeginStep(); });
    error.LetOut();
}

// Ends a move in the middle: everything goes back to where it was before the present step.
void EnhancedScrollView2D::BreakOff() {
    m_Step.Begin();
    StopRoutine(std::exchange(m_NextStep, {}));
    m_IsBrokenOff |= isMoving || movedSteps > 0;
    if (std::exchange(isMoving, false)) {
        EndStep(&ScrollItem::FromScale);
        RestoreLayout();
        for (const int hidden : {headItem, tailItem}) {
            Item(hidden).viewIndex = -1;
            if (Item(hidden).mine)
                Item(hidden).mine->SetActive(false);
        }
    }
    moveTime = 0;
    moveSteps = 1;
    movedSteps = 0;
}

void EnhancedScrollView2D::OnEnabled() { BreakOff(); }  // scripts may have begun a move while the object was inactive
void EnhancedScrollView2D::OnDisabled() { BreakOff(); }

// --- Swipes ---

void EnhancedScrollView2D::OnCreated() { BindScrollView(); }

void EnhancedScrollView2D::BindScrollView() {
    if (!scrollRect)
        return;
    scrollRect->OnPointerDown = {this, &EnhancedScrollView2D::HandlePointerDown};
    scrollRect->OnPointerUp = {this, &EnhancedScrollView2D::HandlePointerUp};
}

void EnhancedScrollView2D::HandlePointerDown() {
    pressPos = Input::PointerPosition();
    m_PressFrame = Clock::FrameCount();
}

void EnhancedScrollView2D::HandlePointerUp() {
    constexpr float ShortestSwipe = 10;
    releasePos = Input::PointerPosition();
    if (pressPos == Vector2() || releasePos == Vector2())
        return;
    Vector2 way = std::exchange(releasePos, {}) - std::exchange(pressPos, {});
    // On a slow phone a whole swipe lies within one frame.
    if (m_PressFrame == Clock::FrameCount() && !Input::Touches().empty())
        way = Input::Touches().front().DeltaPosition;
    // Swipes up or to the left bring the next item.
    const float onwards = m_dirType == ScrollDirType::Vertical ? way.y : -way.x;
    if (std::abs(onwards) > ShortestSwipe)
        BeginMove(onwards > 0 ? ViewMoveType::Positive : ViewMoveType::Negative, 1);
}

const Class<EnhancedScrollView2D> EnhancedScrollView2D::s_Class("EnhancedScrollView2D", [](Builder<EnhancedScrollView2D>& c) {
    using Self = EnhancedScrollView2D;
    c.Base<Behaviour>();
    c.Field("selectIndex", &Self::selectIndex);                     // the place in view whose item is the selected one
    c.Saved("scrollRect", &Self::scrollRect);                       // a swipe across this scroll view causes a step
    c.Field("m_dirType", &Self::m_dirType);                         // the axis along which swipes count
    c.Saved("mDuration", &Self::mDuration);                         // seconds of a step
    c.Saved("mRate", &Self::mRate);                                 // how many times faster the steps are when a tap needs several
    c.Field("shouldFilter", &Self::shouldFilter);                   // true: the row only moves forwards
    c.Variable("onInitializeItemLua", &Self::onInitializeItemLua);  // gets an item to fill, and the index of its data
    // Gets an item, the index of its data, and whether the item is selected now or no longer.
    c.Variable("onItemSelectedLua", &Self::onItemSelectedLua);

    // Sets the first argument of onInitializeItemLua and onItemSelectedLua, a table.
    c.Function("SetSelf", &Self::SetSelf);
    c.Function("InitItems", &Self::InitItems);              // fills the row from so many pieces of data
    c.Function("OnButtonClicked", &Self::OnButtonClicked);  // makes a step
    c.Function("OnItemClicked", &Self::OnItemClicked);      // moves the item with this name to the selected place
    c.Function("GetMoveFlag", &Self::GetMoveFlag);          // true during a step
});

namespace {
const Class<ViewMoveType> s_MoveTypes("ViewMoveType");
const Class<ScrollDirType> s_DirTypes("ScrollDirType");
}  // namespace
