#include "client/ui/elements/UIReplaceDisplayItem.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

void UIReplaceDisplayItem::OnFrame() {
    Timers.OnUpdate(Clock::DeltaTime());
    FillFreePlaces();
    TryReplaceOldest();
}

void UIReplaceDisplayItem::AddOne() {
    ++PendingCount;
    if (std::ssize(ShownEntries) < MaxCount)
        ShowNext();
    else
        TryReplaceOldest();
}

void UIReplaceDisplayItem::ForceHide(Object* item) {
    const auto found = Find(item);
    if (found == ShownEntries.end())
        return;
    HideAt(static_cast<std::size_t>(found - ShownEntries.begin()));
    ShowNext();
}

void UIReplaceDisplayItem::ShowNext() {
    if (PendingCount < 1 || std::ssize(ShownEntries) >= MaxCount)
        return;
    const Ref<SceneObject> item = TakeEntry();
    --PendingCount;
    try {
        OnShowNext(item.Get());
    } catch (...) {
        StartTimer(item);
        throw;
    }
    StartTimer(item);
}

// Starts the time after which the item is hidden, unless the script has hidden it already.
void UIReplaceDisplayItem::StartTimer(const Ref<SceneObject>& item) {
    if (const auto entry = Find(item.Get()); entry != ShownEntries.end() && !entry->Timer)
        entry->Timer = Timers.Wait(RemainSeconds, item.Get(), {this, &UIReplaceDisplayItem::ForceHide});
}

Ref<SceneObject> UIReplaceDisplayItem::TakeEntry() {
    Ref<SceneObject> item;
    while (!item && !FreeEntries.empty()) {
        item = FreeEntries.front();
        FreeEntries.pop_front();
    }
    if (!item)
        item = MakeItem();
    ShownEntries.push_back({.ItemGo = item, .StartTime = Clock::Time()});
    item->SetAsLastSibling();
    item->SetActive(true);
    return item;
}

Ref<SceneObject> UIReplaceDisplayItem::MakeItem() {
    const Ref<SceneObject> item = SceneObject::Copy(&*Prefab, &GetTransform());
    item->GetTransform().SetLocalScale({1, 1, 1});
    item->GetTransform().SetLocalRotation(Quaternion::Identity);
    return item;
}

void UIReplaceDisplayItem::HideAt(std::size_t position) {
    if (position >= ShownEntries.size())
        return;
    const auto entry = ShownEntries.begin() + static_cast<std::ptrdiff_t>(position);
    const Ref<SceneObject> item = entry->ItemGo;
    if (entry->Timer)
        entry->Timer->Stop();
    ShownEntries.erase(entry);
    if (!item)
        return;
    FreeEntries.push_back(item);
    item->SetActive(false);
    OnHide(item.Get());
}

void UIReplaceDisplayItem::TryReplaceOldest() {
    std::ptrdiff_t turns = std::ssize(ShownEntries) + PendingCount;  // a limit: OnHide may call AddOne each time
    while (turns-- > 0 && PendingCount >= 1 && !ShownEntries.empty() && Clock::Time() - ShownEntries.front().StartTime >= MinSeconds) {
        HideAt(0);
        ShowNext();
    }
}

// Fills places that became free without ShowNext: a script has destroyed an item, or OnHide has failed.
void UIReplaceDisplayItem::FillFreePlaces() {
    std::erase_if(ShownEntries, [](const TimedDisplayEntry& entry) { return !entry.ItemGo; });
    if (!Prefab && FreeEntries.empty())
        return;  // without a Prefab, AddOne has already failed
    for (int waiting = PendingCount; waiting > 0 && std::ssize(ShownEntries) < MaxCount; --waiting)
        ShowNext();
}

std::vector<UIReplaceDisplayItem::TimedDisplayEntry>::iterator UIReplaceDisplayItem::Find(const Object* item) {
    return std::ranges::find_if(ShownEntries, [item](const TimedDisplayEntry& entry) { return item && entry.ItemGo.Get() == item; });
}

const Class<UIReplaceDisplayItem> UIReplaceDisplayItem::s_Class("UIReplaceDisplayItem", [](Builder<UIReplaceDisplayItem>& c) {
    c.Base<Behaviour>();
    c.Field("MaxCount", &UIReplaceDisplayItem::MaxCount);            // how many items are shown at a time
    c.Field("RemainSeconds", &UIReplaceDisplayItem::RemainSeconds);  // seconds after which an item is hidden by itself
    c.Field("MinSeconds", &UIReplaceDisplayItem::MinSeconds);        // seconds for which an item can't be replaced by the next one
    c.Field("Prefab", &UIReplaceDisplayItem::Prefab);                // the template of the items
    c.Variable("OnShowNext", &UIReplaceDisplayItem::OnShowNext);
    c.Variable("OnHide", &UIReplaceDisplayItem::OnHide);  // called with each item that is hidden
    c.Function("AddOne", &UIReplaceDisplayItem::AddOne);
    c.Function("ForceHide", &UIReplaceDisplayItem::ForceHide);  // hides an item before its time is over
});
