#include "client/anim/DelayTimeRemove.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

void DelayTimeRemove::SetDelayCallBack(float delaySeconds, const Callback<void()>& callback) { Start(delaySeconds, callback); }

void DelayTimeRemove::SetDelayCallBackById(float delaySeconds, const Callback<void()>& callback, int id) {
    TimerMgr::Handle& timer = m_TimersById[id];
    if (timer)
        m_Timers.Clear(timer);
    timer = Start(delaySeconds, callback);
}

TimerMgr::Handle DelayTimeRemove::Start(float delaySeconds, const Callback<void()>& callback) {
    Func = callback;
    return m_Timers.Wait(delaySeconds, callback);
}

void DelayTimeRemove::OnFrame() { m_Timers.OnUpdate(Clock::DeltaTime()); }

const Class<DelayTimeRemove> DelayTimeRemove::s_Class("DelayTimeRemove", [](Builder<DelayTimeRemove>& c) {
    c.Base<Behaviour>();
    c.Function("SetDelayCallBack", &DelayTimeRemove::SetDelayCallBack);
    c.Function("SetDelayCallBackById", &DelayTimeRemove::SetDelayCallBackById);
    c.Variable("Func", &DelayTimeRemove::Func);
});
