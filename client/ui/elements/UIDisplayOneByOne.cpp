#include "client/ui/elements/UIDisplayOneByOne.h"

#include "client/assets/pools/GameObjectPool.h"
#include "engine/base/Errors.h"
#include "engine/base/Restore.h"
#include "engine/frame/Clock.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace {

constexpr int ReadyFromTheStart = 2;
constexpr int MostNested = 3;
constexpr float Tolerance = 0.0001f;  // seconds

}  // namespace

// Creates the pool at the first use: scripts may call ShowOne before OnCreated, if the panel was never active.
GameObjectPool& UIDisplayOneByOne::GetPool() {
    const auto initialize = [](SceneObject* item) {
        item->GetTransform().SetLocalScale({1, 1, 1});
        item->GetTransform().SetLocalPosition({});
    };
    static int nesting = 0;
    if (!ItemPool) {
        // An item may contain other displays, but none whose items contain this one again: that would never end.
        if (nesting == MostNested)
            throw RangeError("The items of " + Name() + " contain one another.");
        const Restore level(nesting, nesting + 1);
        ItemPool = std::make_shared<GameObjectPool>("_", Prefab.Get(), ReadyFromTheStart, initialize, false, &GetSceneObject(), false);
    }
    return *ItemPool;
}

void UIDisplayOneByOne::OnFrame() { Timers.OnUpdate(Clock::DeltaTime()); }

void UIDisplayOneByOne::ShowOne() {
    if (++PendingCount == 1)
        ShowNext();
}

void UIDisplayOneByOne::ShowNext() {
    if (PendingCount <= 0)
        return;
    if (const float rest = MiniInterval - (Clock::Time() - LastShowTime); rest > Tolerance)
        return ShowNextAfter(rest);
    Recycle(CurrentItem.Get());
    const Ref<SceneObject> item = Spawn();
    CurrentItem = item;
    LastShowTime = Clock::Time();
    try {
        if (item)
            OnShowItem(item.Get());
    } catch (...) {
        GoOn(item);
        throw;
    }
    GoOn(item);
}

// Only now takes the item's request off PendingCount: so if the script that fills the item calls ShowOne, the new request waits its turn.
void UIDisplayOneByOne::GoOn(const Ref<SceneObject>& item) {
    --PendingCount;
    if (AutoRecycleTime > 0 && item && item == CurrentItem)
        RecycleTimer = Timers.Wait(AutoRecycleTime, {this, [this, item] { Recycle(item.Get()); }});
    ShowNextAfter(MiniInterval);
}

void UIDisplayOneByOne::ShowNextAfter(float seconds) {
    if (HasSceneObject())
        CallLater("ShowNext", seconds, [this] { ShowNext(); });
}

Ref<SceneObject> UIDisplayOneByOne::Spawn() {
    const Ref<SceneObject> item = GetPool().SpawnAny({}, Quaternion::Identity);
    if (item) {
        RectTransform::OfOrMake(*item).SetAnchoredPosition3D({});
        Animation::BeginAnew(*item);
    }
    return item;
}

void UIDisplayOneByOne::Recycle(SceneObject* item) {
    if (!item)
        return;
    if (CurrentItem == item) {
        CurrentItem = nullptr;
        if (RecycleTimer)
            RecycleTimer->Stop();
        RecycleTimer = nullptr;
    }
    GetPool().UnSpawn(item);
}

const Class<UIDisplayOneByOne> UIDisplayOneByOne::s_Class("UIDisplayOneByOne", [](Builder<UIDisplayOneByOne>& c) {
    c.Base<Behaviour>();
    // The template of the items. Changing it has no effect once the object has been active.
    c.Field("Prefab", &UIDisplayOneByOne::Prefab);
    c.Field("MiniInterval", &UIDisplayOneByOne::MiniInterval);        // seconds from one item to the next, at least
    c.Field("AutoRecycleTime", &UIDisplayOneByOne::AutoRecycleTime);  // seconds until an item is hidden by itself; 0 or less: it isn't
    c.Variable("OnShowItem", &UIDisplayOneByOne::OnShowItem);
    c.Function("ShowOne", &UIDisplayOneByOne::ShowOne);
    c.Function("Recycle", &UIDisplayOneByOne::Recycle);
});
