#pragma once

#include "engine/script/ScriptValue.h"

#include <memory>
#include <vector>

template <class T> class Class;

// A script's function behind something that players tap. It tells a second tap from a bouncing finger: of two debounced
// clicks anywhere in the game less than Interval apart only the first runs, and no toggle flips twice within that time.
class DelayLuaFun : public std::enable_shared_from_this<DelayLuaFun> {
public:
    static constexpr float Interval = 0.2f;  // seconds of game time

    // From the pool, and back to it.
    static std::shared_ptr<DelayLuaFun> Get();
    void Release();

    ScriptFunction Func;
    bool EnableDelay = true;  // false: runs every time

    // Starts the pause between clicks when the function has run, also when there is none.
    bool CanInvoke() const { return !EnableDelay || !IsInCountDown(); }
    void Invoke(const std::vector<ScriptValue>& arguments);

    // For toggles, each of which has a pause of its own. False when the change came too early to be passed on.
    bool CanInvokeToggle() const;
    bool InvokeToggle(const std::vector<ScriptValue>& arguments);

    // The pause between clicks, for all who share it.
    static bool IsInCountDown();
    static void SetNow();
    static void ClearTime() { s_LastClickTime = 0; }

private:
    static const Class<DelayLuaFun> s_Class;

    float m_LastToggleTime = 0;
    static inline float s_LastClickTime = 0;
};
