#include "client/scripting/CallWithSelf.h"
#include "client/ui/lists/ReScrollRect.h"
#include "client/ui/lists/UIDiffSizeWarpContent.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/log/FirstError.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

// Players pull an end of the list to see more of it.

// The event is null when a script calls these functions without one.
void UIDiffSizeWarpContent::OnDragBegin(PointerEvent* event) { pressPos = event ? event->Position : Vector2(); }

void UIDiffSizeWarpContent::OnDragEnd(PointerEvent* event) {
    releasePos = event ? event->Position : pressPos;
    const Scrollbar* const bar = Bar();
    if (bar && bar->Value() == 1)
        AskForMore(true);
    else if (bar && bar->Value() == 0)
        AskForMore(false);
}

// A wheel causes no drag: turning it at an end of the list has to ask for more by itself.
void UIDiffSizeWarpContent::OnScroll(PointerEvent& event) {
    pressPos = releasePos = event.Position;
    const Vector2 steps = event.ScrollDelta;
    const float way = layout == Layout::Vertical ? steps.y : steps.x != 0 ? steps.x : -steps.y;
    const Scrollbar* const bar = Bar();
    // While all items are in view, the list is at both ends.
    if (bar && way != 0 && (bar->Size() == 1 || bar->Value() == (way > 0 ? 1 : 0)))
        AskForMore(way > 0);
}

const Scrollbar* UIDiffSizeWarpContent::Bar() const {
    const ReScrollRect* const view = ScrollView();
    return !view ? nullptr : layout == Layout::Vertical ? view->VerticalBar() : view->HorizontalBar();
}

void UIDiffSizeWarpContent::AskForMore(bool atTop) {
    constexpr float Pause = 1;  // seconds until the next request at the same end
    float& asked = atTop ? m_HistoryAsked : m_NewsAsked;
    if (asked >= 0 && Clock::Time() < asked + Pause)
        return;
    asked = Clock::Time();
    const Items& pending = atTop ? lstTopData : lstNewData;
    if (!pending || pending->empty())
        CallWithSelf(selfTable, atTop ? onLoadHistoryItemLua : onLoadNewItemLua);
    if (Count() > 0)
        FlushPending(atTop);
}

void UIDiffSizeWarpContent::FlushPending(bool atTop) {
    const Items& pending = atTop ? lstTopData : lstNewData;
    if (!isInitialized || !pending)
        return;
    ListItemData::List batch = std::exchange(*pending, {});
    std::erase(batch, nullptr);
    if (!batch.empty())
        CallLater("InsertBatch", 0.2f, [this, batch = std::move(batch), atTop] { InsertBatch(batch, atTop); });
}

void UIDiffSizeWarpContent::InsertBatch(const ListItemData::List& batch, bool atTop) {
    if (!lstData)
        lstData = std::make_shared<ListItemData::List>();
    const ListItemData::List& later = atTop ? *lstData : batch;
    const int moved = atTop ? static_cast<int>(batch.size()) : Count();
    for (const auto& item : later)
        if (item)
            item->index = static_cast<int>(std::int64_t{item->index} + moved);
    lstData->insert(atTop ? lstData->begin() : lstData->end(), batch.begin(), batch.end());
    FirstError error;
    error.Hold([&] { CallWithSelf(selfTable, atTop ? onHistoryAddLua : onNewItemAddLua); });
    Measure(0);
    ResizeContent();
    error.Hold([&] { ShowWindow(); });

    const bool isCleared = !HasCall("InsertBatch");  // ClearItems has cancelled this call: the script shows something else now
    if (layout == Layout::Vertical && !isCleared)
        ShowThatThereIsMore(batch, atTop);
    error.LetOut();
}

// Keeps the old items where they were in view, and then scrolls on into the new ones: as far as the player has pulled, and at the bottom
// one item further.
void UIDiffSizeWarpContent::ShowThatThereIsMore(const ListItemData::List& batch, bool atTop) {
    const float dragged = std::abs(releasePos.y - pressPos.y);
    float height = 0;
    for (const auto& item : batch)
        height += item->itemSize.y + spacing.y;
    const float way = atTop ? std::max(height - dragged, 0.0f) : std::min(dragged + batch.front()->itemSize.y + spacing.y, height);
    const Ref<RectTransform> content = Content();
    content->SetAnchoredPosition(content->AnchoredPosition() + Vector2{0, way});
}
