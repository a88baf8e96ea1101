#pragma once

#include "client/framework/messages/View.h"
#include "client/ui/panels/ControlBinding.h"
#include "engine/script/Callback.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

// Connects an object, as a rule a panel, to the script table of the same name: calls its functions "Awake" (with the object), "Start"
// and "OnDestroy". Scripts use it to bind their functions to the controls of the panel.
//
// A control has at most one binding for clicks, a toggle's changes and long presses together, and another one for a slider's value. A new
// binding replaces the old one, and all other listeners that code has added for the same events.
class LuaBehaviour final : public View {
public:
    // The name of the script table: the object's name when OnCreated ran, without "(Clone)". In the build for a store's reviewers, the
    // ending "_" + ClientConfig::ReviewUI is left out, too.
    const std::string& GetTableName();

    // For native code: calls the action at each click on the button, however fast they come. Replaces all listeners that code has
    // added for its clicks, but not those that are stored in content.
    void AddClick(SceneObject* go, Callback<void(SceneObject*)> action);

    // Calls RemoveClick. From then on, a click on the button or, without a Button, a change of the toggle calls the function with
    // these arguments; a toggle adds its new state. With enableDelay, clicks that follow too soon are ignored: see DelayLuaFun.
    void AddClick(SceneObject* go, const ScriptFunction& function, std::vector<ScriptValue> arguments, bool enableDelay = true);

    // What a press calls, all with the same arguments.
    struct PressFunctions {
        ScriptFunction Long;  // after `delay` seconds
        ScriptFunction Click;  // when the press was shorter than `delay`, and no drag
        std::optional<ScriptFunction> Down, Up;  // without a value, nothing listens to the event: not even AfterTrigger is called
    };
    // With an interval in seconds, long presses repeat, and there are no clicks.
    void AddLongClick(SceneObject* go, float delay, std::optional<float> interval, const PressFunctions& functions,
                      std::vector<ScriptValue> arguments, bool enableDelay = true);

    // Each change of the slider calls the function with the slider's SceneObject and its new value.
    void AddValueChange(SceneObject* go, const ScriptFunction& function);

    // Removes the control's binding for clicks, a toggle's changes and long presses, and all other listeners that code has added for
    // these events, but not those that are stored in content.
    void RemoveClick(SceneObject* go);
    // Removes the slider's binding, and all other listeners that code has added to its OnValueChanged.
    void RemoveValueChange(SceneObject* go);
    void ClearClick();  // removes all bindings, also those of sliders

    // Called with the control each time after the function that is bound to it.
    Callback<void(SceneObject*)> AfterTrigger;
    void InvokeAfterTrigger(SceneObject* go) { AfterTrigger(go); }

    // Plays the sound of the control's SoundID or, without one, the sound that scripts have for all buttons.
    static void PlayClickSound(SceneObject* go);

    // Calls "OnClick" of the script table. For content: a control's stored listener or an animation clip can name this function.
    void OnClick();

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    friend class ControlBinding;
    using Bindings = std::unordered_map<Ref<SceneObject>, std::shared_ptr<ControlBinding>, RefBase::ByIdentity, RefBase::ByIdentity>;

    static const Class<LuaBehaviour> s_Class;

    ControlBinding& Bind(Bindings& bindings, SceneObject& go);
    // Drops the binding, unless the control has a newer one by now.
    void Forget(const Ref<SceneObject>& go, const ControlBinding& binding);
    static void RegisterClickFun(ControlBinding& binding, const ScriptFunction& function, bool enableDelay);

    std::string m_TableName;
    Bindings m_Clicks, m_ValueChanges;
};
