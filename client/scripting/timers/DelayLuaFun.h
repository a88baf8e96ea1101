#pragma once

#include "engine/script/ScriptValue.h"

#include <memory>
#include <vector>

template <class T> class Class;

// A script's function for something that players tap, debounced so that one tap doesn't count twice: of two such clicks anywhere in the
// game that are less than Interval (0.2 s) apart, only the first one runs its function, and no toggle runs its function twice within that
// time.
class DelayLuaFun : public std::enable_shared_from_this<DelayLuaFun> {
public:
    static constexpr float Interval = 0.2f;  // seconds of game time

    // Get takes an instance from the pool; Release puts it back.
    static std::shared_ptr<DelayLuaFun> Get();
    void Release();

    ScriptFunction Func;
    bool EnableDelay = true;  // false: runs every time

    // If CanInvoke is true, Invoke runs the function, and then starts the pause between clicks, also when there is no function.
    bool CanInvoke() const { return !EnableDelay || !IsInCountDown(); }
    void Invoke(const std::vector<ScriptValue>& arguments);

    // For toggles, each of which has a pause of its own. InvokeToggle returns false when the change came too early: then the function
    // isn't called.
    bool CanInvokeToggle() const;
    bool InvokeToggle(const std::vector<ScriptValue>& arguments);

    // --- The pause between clicks, which all instances share ---
    static bool IsInCountDown();                      // whether the pause between clicks is on
    // Starts the pause between clicks: for 0.2 s, buttons don't call the functions of AddClick, and most scenes ignore taps.
    static void SetNow();
    static void ClearTime() { s_LastClickTime = 0; }  // ends the pause between clicks

private:
    static const Class<DelayLuaFun> s_Class;

    float m_LastToggleTime = 0;
    static inline float s_LastClickTime = 0;
};
