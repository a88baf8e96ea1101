#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"

#include <deque>
#include <vector>

class SceneObject;

// Shows a few things at a time, such as what was just won: each for some seconds, or until the next one needs its place. Scripts
// fill them:
//
//     display.OnShowNext = function(item) item:GetComponent(Text).Text = table.remove(won, 1) end
//     display:AddOne()
class UIReplaceDisplayItem final : public Behaviour {
public:
    Callback<void(SceneObject*)> OnShowNext;
    Callback<void(SceneObject*)> OnHide;

    // Shows one more item. It waits while all places are taken and no item is old enough to be replaced.
    void AddOne();
    void ForceHide(Object* item);

    void OnFrame() override;

private:
    static const Class<UIReplaceDisplayItem> s_Class;

    struct TimedDisplayEntry {
        Ref<SceneObject> ItemGo;
        float StartTime = 0;
        TimerMgr::Handle Timer;  // hides the item
    };

    void ShowNext();
    Ref<SceneObject> TakeEntry();
    Ref<SceneObject> MakeItem();
    void StartTimer(const Ref<SceneObject>& item);
    void HideAt(std::size_t position);
    void TryReplaceOldest();
    void FillFreePlaces();
    std::vector<TimedDisplayEntry>::iterator Find(const Object* item);

    int MaxCount = 0;
    float RemainSeconds = 0, MinSeconds = 0;
    Use<SceneObject> Prefab;

    std::vector<TimedDisplayEntry> ShownEntries;  // the oldest first
    std::deque<Ref<SceneObject>> FreeEntries;     // hidden, to be shown again
    int PendingCount = 0;
    TimerMgr Timers;
};
