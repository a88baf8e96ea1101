#pragma once

#include "client/anim/TimerMgr.h"
#include "client/framework/messages/Manager.h"

// Timers for native code that has no component to keep a TimerMgr of its own. They are only updated once a second.
class TimerManager final : public Manager {
public:
    TimerMgr Timers;

    void OnStarted() override;

private:
    static const Class<TimerManager> s_Class;
};
