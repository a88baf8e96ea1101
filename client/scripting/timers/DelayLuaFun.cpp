/*
 * Runs scripts' functions behind two kinds of pause: clicks share one static time stamp, while a
 * toggle compares with its own. Instances come from a pool and go back through Release.
 */
#include "client/scripting/timers/DelayLuaFun.h"

#include "client/framework/values/GenericObjectPool.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

namespace {

GenericObjectPool<DelayLuaFun>& Pool() {
    // Lets go of the script's function at once, so that an idle instance doesn't hold it, and
    // restores the default delay for the next user.
    static GenericObjectPool<DelayLuaFun> pool({}, [](DelayLuaFun& returned) {
        returned.Func.Release();
        returned.Func = nullptr;
        returned.EnableDelay = true;
    });
    return pool;
}

}  // namespace

std::shared_ptr<DelayLuaFun> DelayLuaFun::Get() { return Pool().Get(); }

void DelayLuaFun::Release() { Pool().Release(shared_from_this()); }

void DelayLuaFun::Invoke(const std::vector<ScriptValue>& arguments) {
    if (!CanInvoke())
        return;
    Func.CallWith(arguments);
    // Comes after the call, so the pause starts even if the function has called ClearTime. It also
    // starts when EnableDelay is false.
    SetNow();
}

// At exactly Interval a click passes and a toggle doesn't.
bool DelayLuaFun::CanInvokeToggle() const { return !EnableDelay || Clock::Time() - m_LastToggleTime > Interval; }

bool DelayLuaFun::InvokeToggle(const std::vector<ScriptValue>& arguments) {
    if (!CanInvokeToggle())
        return false;
    Func.CallWith(arguments);
    m_LastToggleTime = Clock::Time();
    return true;
}

bool DelayLuaFun::IsInCountDown() { return Clock::Time() - s_LastClickTime < Interval; }

void DelayLuaFun::SetNow() { s_LastClickTime = Clock::Time(); }

const Class<DelayLuaFun> DelayLuaFun::s_Class("DelayLuaFun", [](Builder<DelayLuaFun>& c) {
    c.New<>();
    c.Function("SetNow", &DelayLuaFun::SetNow);
    c.Function("ClearTime", &DelayLuaFun::ClearTime);
    c.Function("IsInCountDown", &DelayLuaFun::IsInCountDown);
});
