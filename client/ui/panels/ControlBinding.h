#pragma once

#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <memory>
#include <utility>
#include <vector>

class LuaBehaviour;

// What a LuaBehaviour has bound to one control, and what happens there. Control events keep no hold on it: once the
// component lets go, their listeners do nothing any more. And once the control has gone, with its listeners, the component
// lets go.
//
// An error of a script's function ends what happens at that event.
class ControlBinding : public std::enable_shared_from_this<ControlBinding> {
public:
    ControlBinding(LuaBehaviour& owner, SceneObject& control);
    ~ControlBinding();
    ControlBinding(const ControlBinding&) = delete;
    ControlBinding& operator=(const ControlBinding&) = delete;

    std::vector<ScriptValue> Arguments;     // what all functions get
    std::shared_ptr<DelayLuaFun> ClickFun;  // goes back to its pool at the end
    ScriptFunction LongFunc, DownFunc, UpFunc;
    ScriptFunction ValueChangeFunc;

    // For the control's events: Listener(&ControlBinding::Click).
    template <class... A> Callback<void(A...)> Listener(void (ControlBinding::*event)(A...)) {
        return {this, [this, end = ListenersEnd(), event](A... values) { (this->*event)(values...); }};
    }

    void Click();
    void Toggle(bool on);
    void Slide(float value);
    void Tap();  // of a control that also knows long presses
    void LongPress() { Call(LongFunc); }
    void Down() { Call(DownFunc); }
    void Up() { Call(UpFunc); }

private:
    // Held by all its listeners.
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
