#pragma once

#include "client/anim/TimerMgr.h"
#include "client/framework/messages/Manager.h"

// Timers of those who have no object that could keep their own. They move on once a second.
class TimerManager final : public Manager {
public:
    TimerMgr Timers;

    void OnStarted() override;

private:
    static const Class<TimerManager> s_Class;
};
