#pragma once

#include "client/framework/messages/View.h"
#include "client/ui/panels/ControlBinding.h"
#include "engine/script/Callback.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// Ties an object, as a rule a panel, to the script table of its name: "Awake", "Start" and "OnDestroy" of that table are
// called with its life, and scripts bind the controls below it to their functions.
//
// A control has at most one binding for clicks, changes and long presses, and one as a slider. A new one replaces the old.
class LuaBehaviour final : public View {
public:
    // What the object was called at first, or the template that it is a copy of.
    const std::string& GetTableName();

    // A button tells native code. Replaces whatever else heard of its clicks; each one counts, however fast they come.
    void AddClick(SceneObject* go, Callback<void(SceneObject*)> action);

    // A click on the button, else a change of the toggle, calls the function with these arguments; a toggle adds its new
    // state.
    void AddClick(SceneObject* go, const ScriptFunction& function, std::vector<ScriptValue> arguments, bool enableDelay = true);

    // What a press calls, all with the same arguments.
    struct PressFunctions {
        ScriptFunction Long;                     // after `delay` seconds
        ScriptFunction Click;                    // when it was shorter than that
        std::optional<ScriptFunction> Down, Up;  // without a value, the event isn't even heard
    };
    // With an interval in seconds, long presses repeat, and there are no clicks.
    void AddLongClick(SceneObject* go, float delay, std::optional<float> interval, const PressFunctions& functions,
                      std::vector<ScriptValue> arguments, bool enableDelay = true);

    // The slider calls the function with itself and its value.
    void AddValueChange(SceneObject* go, const ScriptFunction& function);

    // With every listener that was added to the control's clicks or changes and to its long presses, whoever added it.
    void RemoveClick(SceneObject* go);
    void RemoveValueChange(SceneObject* go);
    void ClearClick();  // all bindings, sliders too

    // Called with the control after each event that got through.
    Callback<void(SceneObject*)> AfterTrigger;
    void InvokeAfterTrigger(SceneObject* go) { AfterTrigger(go); }

    // The control's own sound, or the one that scripts have for all.
    static void PlayClickSound(SceneObject* go);

    // For layouts: a control or a clip calls "OnClick" of the table.
    void OnClick();

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    friend class ControlBinding;
    using Bindings = std::unordered_map<Ref<SceneObject>, std::shared_ptr<ControlBinding>, RefBase::ByIdentity, RefBase::ByIdentity>;

    static const Class<LuaBehaviour> s_Class;

    ControlBinding& Bind(Bindings& bindings, SceneObject& go);
    // The binding, and no later one of the same control.
    void Forget(const Ref<SceneObject>& go, const ControlBinding& binding);
    static void RegisterClickFun(ControlBinding& binding, const ScriptFunction& function, bool enableDelay);

    std::string m_TableName;
    Bindings m_Clicks, m_ValueChanges;
};
