#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <map>

// Calls back after some seconds of game time, for as long as it is active itself.
class DelayTimeRemove final : public Behaviour {
public:
    Callback<void()> Func;  // what was asked for last

    void SetDelayCallBack(float delaySeconds, const Callback<void()>& callback);
    // Takes the place of the one with the same number: the wait begins anew.
    void SetDelayCallBackById(float delaySeconds, const Callback<void()>& callback, int id);

    void OnFrame() override;

private:
    static const Class<DelayTimeRemove> s_Class;

    TimerMgr::Handle Start(float delaySeconds, const Callback<void()>& callback);

    TimerMgr m_Timers;
    std::map<int, TimerMgr::Handle> m_TimersById;
};
