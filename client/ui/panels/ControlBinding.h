#pragma once

#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <memory>
#include <utility>
#include <vector>

class LuaBehaviour;

// Connects the events of one control to functions of scripts. A LuaBehaviour owns the binding; the control's listeners only refer to it
// weakly. Once the LuaBehaviour drops it, they do nothing any more. Once the last listener is removed, as when the control is
// destroyed, the LuaBehaviour drops the binding.
//
// When a script's function throws, what would follow at this event is left out: the start of DelayLuaFun's pause, the
// sound of a toggle, and LuaBehaviour::AfterTrigger.
class ControlBinding : public std::enable_shared_from_this<ControlBinding> {
public:
    ControlBinding(LuaBehaviour& owner, SceneObject& control);
    ~ControlBinding();
    ControlBinding(const ControlBinding&) = delete;
    ControlBinding& operator=(const ControlBinding&) = delete;

    std::vector<ScriptValue> Arguments;     // for all functions but ValueChangeFunc
    std::shared_ptr<DelayLuaFun> ClickFun;  // from a pool: the destructor returns it
    ScriptFunction LongFunc, DownFunc, UpFunc;
    ScriptFunction ValueChangeFunc;

    // Returns a callback for an event of the control that calls a method of this binding: Listener(&ControlBinding::Click).
    template <class... A> Callback<void(A...)> Listener(void (ControlBinding::*event)(A...)) {
        return {this, [this, end = ListenersEnd(), event](A... values) { (this->*event)(values...); }};
    }

    void Click();
    void Toggle(bool on);
    void Slide(float value);
    void Tap();  // a short press of a control that also has long presses; Click calls it, too
    void LongPress() { Call(LongFunc); }
    void Down() { Call(DownFunc); }
    void Up() { Call(UpFunc); }

private:
    // Shared by all listeners of the binding. Destroyed with the last of them: then the LuaBehaviour drops the binding.
    struct End {
        explicit End(std::weak_ptr<ControlBinding> of) : Of(std::move(of)) {}
        ~End();
        const std::weak_ptr<ControlBinding> Of;
    };
    std::shared_ptr<End> ListenersEnd();

    void Call(const ScriptFunction& function);
    void InvokeAfterTrigger();

    Ref<LuaBehaviour> m_Owner;
    Ref<SceneObject> m_Control;
    std::weak_ptr<End> m_End;
};
