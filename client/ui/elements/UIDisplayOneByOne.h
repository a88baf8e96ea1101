#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"

#include <memory>

class GameObjectPool;

// Shows things one at a time, such as hints that come in a burst: each takes the place of the one before it, and stays for a
// while before the next one may come. Scripts fill them:
//
//     display.OnShowItem = function(item) item:GetComponent(Text).Text = table.remove(hints, 1) end
//     display:ShowOne()
class UIDisplayOneByOne final : public Behaviour {
public:
    Callback<void(SceneObject*)> OnShowItem;

    void ShowOne();
    // Hides the item before its time is over.
    void Recycle(SceneObject* item);

    void OnCreated() override { GetPool(); }
    void OnFrame() override;

private:
    static const Class<UIDisplayOneByOne> s_Class;

    GameObjectPool& GetPool();
    void ShowNext();
    void ShowNextAfter(float seconds);
    Ref<SceneObject> Spawn();
    void GoOn(const Ref<SceneObject>& item);

    Use<SceneObject> Prefab;
    float MiniInterval = 0;
    float AutoRecycleTime = -1;

    std::shared_ptr<GameObjectPool> ItemPool;
    float LastShowTime = 0;
    int PendingCount = 0;
    Ref<SceneObject> CurrentItem;
    TimerMgr::Handle RecycleTimer;
    TimerMgr Timers;
};
