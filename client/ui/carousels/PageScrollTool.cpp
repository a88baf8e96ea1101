#include "client/ui/carousels/PageScrollTool.h"

#include "client/scripting/CallWithSelf.h"
#include "client/scripting/Util.h"
#include "client/ui/lists/ReScrollRect.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/log/FirstError.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

namespace {
constexpr int MostPages = 10'000;
}

void PageScrollTool::InitPages(int count) {
    if (count > MostPages)
        throw RangeError("A scroll view can't have " + ToText(count) + " pages.");
    scrollRect = GetSceneObject().GetComponent<ReScrollRect>();
    if (!scrollbar)
        scrollbar = scrollRect->HorizontalBar() ? scrollRect->HorizontalBar() : scrollRect->VerticalBar();
    scrollRect->OnPointerUp = {this, &PageScrollTool::OnDragEnd};
    scrollRect->OnPointerDown = {this, &PageScrollTool::OnDragBegin};
    BuildPages(count);
    pageCount = count;
    const auto isOver = m_Turn.Begin();
    FirstError error;
    if (bottomParent) {
        Util::ClearChild(bottomParent.Get());
        bottomItems.clear();
        AddMarkers(count, error);
    }
    if (count > 0 && !isOver())
        error.Hold([&] { RefreshBottomItems(0); });
    error.LetOut();
}

void PageScrollTool::BuildPages(int count) {
    pageValues.clear();
    pageRanges.clear();
    const float step = count > 1 ? 1 / static_cast<float>(count - 1) : 0;
    const float half = step * 0.5f;
    for (int i = 0; i < count; ++i) {
        const float value = step * static_cast<float>(i);
        pageValues.push_back(value);
        pageRanges.push_back({i == 0 ? 0 : value - half, i == count - 1 ? 1 : half + value});
    }
}

// --- Markers ---

void PageScrollTool::AddMarkers(int count, FirstError& error) {
    const auto isOver = m_Turn.Join();
    for (int i = 0; bottomPrefab && i < count && !isOver(); ++i) {
        const Ref<SceneObject> marker = SceneObject::Copy(bottomPrefab.Get());
        marker->GetTransform().SetParent(&*bottomParent);
        marker->GetTransform().SetLocalPosition({});
        marker->GetTransform().SetLocalScale({1, 1, 1});
        bottomItems.push_back(marker);
        error.Hold([&] { CallWithSelf(selfTable, onInitBottomItemLua, marker, i); });
    }
}

void PageScrollTool::RefreshBottomItems(int page) {
    selectPage = page;
    const auto isOver = m_Turn.Join();
    FirstError error;
    for (int i = 0; !isOver() && i < static_cast<int>(bottomItems.size()); ++i) {
        const Ref<SceneObject> marker = bottomItems[static_cast<std::size_t>(i)];
        if (marker)
            error.Hold([&] { CallWithSelf(selfTable, OnShowBottomItemLua, marker, i, i == page); });
    }
    error.LetOut();
}

// --- Dragging ---

void PageScrollTool::OnDragBegin() {
    isMoving = false;
    m_IsDragged = true;
}

void PageScrollTool::OnDragEnd() {
    m_IsDragged = false;
    FollowContent();
    PickTargetPage();
    isMoving = true;
    velocity = 0;
}

// Ends a drag that is under way: an inactive object isn't told when the finger lifts.
void PageScrollTool::OnDisabled() {
    if (m_IsDragged)
        OnDragEnd();
}

// The scroll view has moved by one step of the wheel. Unless the bar is gliding already, it goes on to the next page in that direction
// or, if there is none, back to the present page.
void PageScrollTool::OnScroll(PointerEvent& event) {
    if (isMoving || m_IsDragged || !scrollRect || !scrollbar || pageValues.empty())
        return;
    const Vector2 turn = event.ScrollDelta;
    const float way = scrollbar != scrollRect->HorizontalBar() ? turn.y : turn.x != 0 ? turn.x : -turn.y;
    const auto last = static_cast<int>(pageValues.size()) - 1;
    const auto page = static_cast<int>(std::lround(scrollbar->Value() * static_cast<float>(last)));
    MoveTo(std::clamp(page + (way > 0 ? 1 : -1), 0, last));
}

// Sets the bar to where the content is. By itself, the bar only follows late in the frame, and on a slow phone a whole swipe lies
// within one frame.
void PageScrollTool::FollowContent() {
    constexpr float Noise = 0.0001f;
    if (!scrollRect || !scrollbar)
        return;
    scrollRect->StopMovement();
    const RectAxis axis = scrollbar == scrollRect->HorizontalBar() ? RectAxis::Horizontal : RectAxis::Vertical;
    const float place = scrollRect->NormalizedPosition(axis);
    if (place > 0 && place < 1 && std::abs(place - scrollbar->Value()) > Noise)
        scrollbar->SetValue(place);
}

// No page's range includes 0: from there, the bar glides back to the target of the last move.
void PageScrollTool::PickTargetPage() {
    const float value = scrollbar ? scrollbar->Value() : 0;
    const auto page =
        std::ranges::find_if(pageRanges, [value](const ActiveValue& range) { return range.minValue < value && value <= range.maxValue; });
    if (page != pageRanges.end())
        targetValue = pageValues[static_cast<std::size_t>(page - pageRanges.begin())];
}

// --- Moving ---

void PageScrollTool::MoveToNeighbor(int step) {
    if (step > 0 ? std::int64_t{selectPage} + 1 < pageCount : selectPage > 0)
        MoveTo(selectPage + step);
}

void PageScrollTool::OnBottomClick(int page) {
    RefreshBottomItems(page);
    selectPage = page;
    MoveTo(page);
}

void PageScrollTool::MoveTo(int page) {
    if (page < 0 || page >= static_cast<int>(pageValues.size()))
        throw RangeError("There is no page " + ToText(page) + " in " + Name() + ".");
    targetValue = pageValues[static_cast<std::size_t>(page)];
    isMoving = true;
}

void PageScrollTool::OnFrame() {
    constexpr float Arrived = 0.01f, SmoothTime = 0.1f;
    if (!isMoving || !scrollbar || (scrollRect && scrollRect->IsDragged()))  // by another finger
        return;
    const float value = scrollbar->Value();
    if (std::abs(value - targetValue) < Arrived) {
        isMoving = false;
        return scrollbar->SetValue(targetValue);
    }
    scrollbar->SetValue(Math::SmoothDamp(value, targetValue, velocity, SmoothTime, Clock::DeltaTime()));
    const auto page = std::ranges::find(pageValues, targetValue);
    RefreshBottomItems(page == pageValues.end() ? -1 : static_cast<int>(page - pageValues.begin()));
}

const Class<PageScrollTool> PageScrollTool::s_Class("PageScrollTool", [](Builder<PageScrollTool>& c) {
    using Self = PageScrollTool;
    c.Base<Behaviour>();
    c.Saved("bottomParent", &Self::bottomParent);
    c.Saved("bottomPrefab", &Self::bottomPrefab);  // template of the markers
    c.Variable("onInitBottomItemLua", &Self::onInitBottomItemLua);  // gets a new marker, and the number of its page from 0
    c.Variable("OnShowBottomItemLua", &Self::OnShowBottomItemLua);  // gets marker, page, whether it is selected; in each frame of a move

    c.Function("SetSelf", &Self::SetSelf);  // sets the first argument of onInitBottomItemLua and OnShowBottomItemLua, a table
    c.Function("InitPages", &Self::InitPages);
    c.Function("OnLeftClick", &Self::OnLeftClick);
    c.Function("OnRightClick", &Self::OnRightClick);
    c.Function("OnBottomClick", &Self::OnBottomClick);
    c.Function("SetSelectPage", &Self::SetSelectPage);
});
