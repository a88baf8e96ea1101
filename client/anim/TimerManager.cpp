#include "client/anim/TimerManager.h"

#include "engine/object/Class.h"

void TimerManager::OnStarted() {
    constexpr float Interval = 1;
    CallRepeatedly("Advance", Interval, Interval, [this] { Timers.OnUpdate(Interval); });
}

const Class<TimerManager> TimerManager::s_Class("VantorFramework.TimerManager", [](Builder<TimerManager>& c) { c.Base<Manager>(); });
