/*
 * Passes clicks, toggles and value changes of one control to script functions, then lets the owner
 * react through InvokeAfterTrigger. Click, Tap and Toggle use ClickFun without a null test, so it
 * has to be set before them. Listeners share one End, whose destruction makes the owner forget the
 * binding.
 */
#include "client/ui/panels/ControlBinding.h"

#include "client/ui/panels/LuaBehaviour.h"

ControlBinding::ControlBinding(LuaBehaviour& owner, SceneObject& control) : m_Owner(&owner), m_Control(&control) {}

ControlBinding::~ControlBinding() {
    if (ClickFun)
        ClickFun->Release();
}

ControlBinding::End::~End() {
    // The lock keeps the binding alive until Forget returns, even if the owner drops its pointer
    // there.
    const auto binding = Of.lock();
    if (binding && binding->m_Owner)
        binding->m_Owner->Forget(binding->m_Control, *binding);
}

std::shared_ptr<ControlBinding::End> ControlBinding::ListenersEnd() {
    // Held weakly here, so the End dies with its last outside holder.
    auto end = m_End.lock();
    if (!end)
        m_End = end = std::make_shared<End>(weak_from_this());
    return end;
}

void ControlBinding::Click() {
    if (!ClickFun->CanInvoke())
        return;
    LuaBehaviour::PlayClickSound(m_Control.Get());
    Tap();
}

void ControlBinding::Tap() {
    if (!ClickFun->CanInvoke())
        return;
    ClickFun->Invoke(Arguments);
    InvokeAfterTrigger();
}

void ControlBinding::Toggle(bool on) {
    // A copy, so that Arguments doesn't grow by one state with each toggle.
    std::vector<ScriptValue> arguments = Arguments;
    arguments.push_back(on);
    if (!ClickFun->InvokeToggle(arguments))
        return;
    LuaBehaviour::PlayClickSound(m_Control.Get());
    InvokeAfterTrigger();
}

void ControlBinding::Slide(float value) {
    LuaBehaviour::PlayClickSound(m_Control.Get());
    ValueChangeFunc.Call(m_Control, value);
    InvokeAfterTrigger();
}

void ControlBinding::Call(const ScriptFunction& function) {
    function.CallWith(Arguments);
    InvokeAfterTrigger();
}

void ControlBinding::InvokeAfterTrigger() {
    if (m_Owner)
        m_Owner->InvokeAfterTrigger(m_Control.Get());
}
