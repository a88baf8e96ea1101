#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <map>

// Calls functions after some seconds of game time. The time stands still while the object is inactive.
class DelayTimeRemove final : public Behaviour {
public:
    Callback<void()> Func;  // the callback that was set last

    void SetDelayCallBack(float delaySeconds, const Callback<void()>& callback);  // calls the function once, after this time
    // Replaces a waiting callback with the same id, and starts its wait again.
    void SetDelayCallBackById(float delaySeconds, const Callback<void()>& callback, int id);

    void OnFrame() override;

private:
    static const Class<DelayTimeRemove> s_Class;

    TimerMgr::Handle Start(float delaySeconds, const Callback<void()>& callback);

    TimerMgr m_Timers;
    std::map<int, TimerMgr::Handle> m_TimersById;
};
