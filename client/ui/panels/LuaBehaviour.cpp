#include "client/ui/panels/LuaBehaviour.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/audio/AudioManager.h"
#include "client/audio/SoundID.h"
#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/scripting/Util.h"
#include "client/ui/LongPressEventTrigger.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

namespace {

void LogDeaf(const SceneObject& control) { Log::Error("\"" + control.Name() + "\" has no Button: nobody hears a click on it"); }

// Warns when a script passes nil, as it does when it misspells a function's name: the control would do nothing, without any error.
template <class F> bool AreThere(const SceneObject* control, const F& function) {
    if (control && function)
        return true;
    Log::Warning(
        control ? "Nobody hears of \"" + control->Name() + "\": the function is nil" : "A function can't hear of a control that is nil");
    DebugLog::LogScriptStack(Log::Level::Warning);
    return false;
}

}  // namespace

const std::string& LuaBehaviour::GetTableName() {
    if (m_TableName.empty()) {
        m_TableName = Replace(Name(), "(Clone)", "");  // a copy of an active object runs OnCreated before it can be renamed
        // A build for the app store's reviewers has other panels with the same scripts. Their names end in "_" and
        // ClientConfig::ReviewUI.
        if (AssetBundleModule::GetInst() && Client::IsIOSSPMode)
            m_TableName = Replace(m_TableName, "_" + Client::Client_Config().ReviewUI, "");
    }
    return m_TableName;
}

void LuaBehaviour::OnCreated() { Util::CallMethod(GetTableName(), "Awake", &GetSceneObject()); }
void LuaBehaviour::OnStarted() { Util::CallMethod(GetTableName(), "Start"); }
void LuaBehaviour::OnClick() { Util::CallMethod(GetTableName(), "OnClick"); }

void LuaBehaviour::OnDestroyed() {
    Util::CallMethod(GetTableName(), "OnDestroy");
    ClearClick();
    AfterTrigger = nullptr;
}

// --- Bindings ---

void LuaBehaviour::AddClick(SceneObject* go, Callback<void(SceneObject*)> action) {
    if (!go || !action)
        return;
    Button* const button = go->GetComponent<Button>();
    if (!button)
        return LogDeaf(*go);
    button->OnClick = {nullptr, [owner = Ref(this), control = Ref(go), action = std::move(action)] {
                           if (!control)
                               return;  // the button was destroyed, but a script still holds its event
                           action(control.Get());
                           if (control) {
                               const auto* const sound = control->GetComponent<SoundID>();
                               AudioManager::PlayEffect(sound ? sound->soundID : SoundID::Default);
                           }
                           if (owner)
                               owner->InvokeAfterTrigger(control.Get());
                       }};
}

void LuaBehaviour::AddClick(SceneObject* go, const ScriptFunction& function, std::vector<ScriptValue> arguments, bool enableDelay) {
    if (!AreThere(go, function))
        return;
    RemoveClick(go);
    ControlBinding& binding = Bind(m_Clicks, *go);
    binding.Arguments = std::move(arguments);
    RegisterClickFun(binding, function, enableDelay);
    if (auto* const button = go->GetComponent<Button>())
        return button->OnClick.Add(binding.Listener(&ControlBinding::Click));
    if (auto* const toggle = go->GetComponent<Toggle>())
        return toggle->OnValueChanged.Add(binding.Listener(&ControlBinding::Toggle));
    m_Clicks.erase(go);
    LogDeaf(*go);
}

void LuaBehaviour::AddLongClick(SceneObject* go, float delay, std::optional<float> interval, const PressFunctions& functions,
                                std::vector<ScriptValue> arguments, bool enableDelay) {
    const auto isGiven = [](const std::optional<ScriptFunction>& function) { return function && *function; };
    if (!go || !(functions.Long || functions.Click || isGiven(functions.Down) || isGiven(functions.Up)))
        return;
    RemoveClick(go);
    ControlBinding& binding = Bind(m_Clicks, *go);
    binding.Arguments = std::move(arguments);
    binding.LongFunc = functions.Long;

    auto& trigger = *go->GetOrAddComponent<LongPressEventTrigger>();
    trigger.TimeDelay = delay;
    trigger.IsRepeat = interval.has_value();
    if (interval)
        trigger.TimeInterval = *interval;

    trigger.OnLongPress.Add(binding.Listener(&ControlBinding::LongPress));
    if (functions.Click) {
        RegisterClickFun(binding, functions.Click, enableDelay);
        trigger.OnPress.Add(binding.Listener(&ControlBinding::Tap));
    }
    if (functions.Down) {
        binding.DownFunc = *functions.Down;
        trigger.OnDown.Add(binding.Listener(&ControlBinding::Down));
    }
    if (functions.Up) {
        binding.UpFunc = *functions.Up;
        trigger.OnUp.Add(binding.Listener(&ControlBinding::Up));
    }
}

void LuaBehaviour::AddValueChange(SceneObject* go, const ScriptFunction& function) {
    if (!AreThere(go, function))
        return;
    RemoveValueChange(go);
    ControlBinding& binding = Bind(m_ValueChanges, *go);
    binding.ValueChangeFunc = function;
    if (auto* const slider = go->GetComponent<Slider>())
        slider->OnValueChanged.Add(binding.Listener(&ControlBinding::Slide));
    else
        m_ValueChanges.erase(go);
}

void LuaBehaviour::RemoveClick(SceneObject* go) {
    if (!go)
        return;
    if (auto* const button = go->GetComponent<Button>())
        button->OnClick.RemoveAll();
    else if (auto* const toggle = go->GetComponent<Toggle>())
        toggle->OnValueChanged.RemoveAll();
    if (auto* const trigger = go->GetComponent<LongPressEventTrigger>())
        for (Event<>* const event : {&trigger->OnLongPress, &trigger->OnDown, &trigger->OnPress, &trigger->OnUp})
            event->RemoveAll();
    m_Clicks.erase(go);
}

void LuaBehaviour::RemoveValueChange(SceneObject* go) {
    if (!go)
        return;
    if (auto* const slider = go->GetComponent<Slider>())
        slider->OnValueChanged.RemoveAll();
    m_ValueChanges.erase(go);
}

void LuaBehaviour::ClearClick() {
    m_Clicks.clear();
    m_ValueChanges.clear();
}

ControlBinding& LuaBehaviour::Bind(Bindings& bindings, SceneObject& go) {
    return *(bindings[&go] = std::make_shared<ControlBinding>(*this, go));
}

void LuaBehaviour::Forget(const Ref<SceneObject>& go, const ControlBinding& binding) {
    for (Bindings* const bindings : {&m_Clicks, &m_ValueChanges})
        if (const auto found = bindings->find(go); found != bindings->end() && found->second.get() == &binding)
            bindings->erase(found);
}

void LuaBehaviour::RegisterClickFun(ControlBinding& binding, const ScriptFunction& function, bool enableDelay) {
    binding.ClickFun = DelayLuaFun::Get();
    binding.ClickFun->Func = function;
    binding.ClickFun->EnableDelay = enableDelay;
}

void LuaBehaviour::PlayClickSound(SceneObject* go) {
    if (const auto* const sound = go ? go->GetComponent<SoundID>() : nullptr)
        AudioManager::PlayEffect(sound->soundID);
    else
        Util::CallMethod("Audio", "PressButtonSound");
}

const Class<LuaBehaviour> LuaBehaviour::s_Class("VantorFramework.LuaBehaviour", [](Builder<LuaBehaviour>& c) {
    using Self = LuaBehaviour;
    using Go = SceneObject*;
    using Fun = const ScriptFunction&;
    using Table = const ScriptTable&;
    c.Base<View>();

    const auto addClick = [&c](auto form) { c.Function("AddClick", form); };
    // A click on the button, or a change of the toggle, calls the function with the owner if there is one, the control, the data if there
    // are any, and a toggle's new state. Unless `debounced` is false, a click doesn't count within a fifth of a second after one on any
    // button, nor a toggle's change after its last one. This is game time: while Clock.TimeScale is 0, at most one click counts.
    addClick([](Self& self, Go control, Fun press) { self.AddClick(control, press, {control}); });
    addClick([](Self& self, Go control, Fun press, bool debounced) { self.AddClick(control, press, {control}, debounced); });
    addClick([](Self& self, Go control, Fun press, Table owner) { self.AddClick(control, press, {owner, control}); });
    addClick([](Self& self, Go control, Fun press, Table owner, bool debounced) {
        self.AddClick(control, press, {owner, control}, debounced);
    });
    addClick([](Self& self, Go control, Fun press, Table owner, Table data) { self.AddClick(control, press, {owner, control, data}); });
    addClick([](Self& self, Go control, Fun press, Table owner, Table data, bool debounced) {
        self.AddClick(control, press, {owner, control, data}, debounced);
    });

    const auto addLongClick = [&c](auto form) { c.Function("AddLongClick", form); };
    // A press of so many seconds calls the function `press`. A shorter one calls `click`, unless it is a drag. With an interval in
    // seconds, long presses repeat, and `click` is never called. All of these functions get the control, and the data if there are any.
    addLongClick([](Self& self, Go control, float seconds, Fun press) { self.AddLongClick(control, seconds, {}, {press}, {control}); });
    addLongClick([](Self& self, Go control, float seconds, float interval, Fun press) {
        self.AddLongClick(control, seconds, interval, {press}, {control});
    });
    addLongClick([](Self& self, Go control, float seconds, Fun press, Fun click, Fun up, Table data) {
        self.AddLongClick(control, seconds, {}, {press, click, {}, up}, {control, data});
    });
    addLongClick([](Self& self, Go control, float seconds, Fun press, Fun click, Fun down, Fun up, Table data) {
        self.AddLongClick(control, seconds, {}, {press, click, down, up}, {control, data});
    });
    addLongClick([](Self& self, Go control, float seconds, Fun press, Fun click, Fun down, Fun up, bool debounced) {
        self.AddLongClick(control, seconds, {}, {press, click, down, up}, {control}, debounced);
    });
    addLongClick([](Self& self, Go control, float seconds, float interval, Fun press, Fun click, Fun up, Table data) {
        self.AddLongClick(control, seconds, interval, {press, click, {}, up}, {control, data});
    });

    c.Function("AddValueChange", &Self::AddValueChange);
    c.Function("RemoveClick", &Self::RemoveClick);
    c.Function("RemoveValueChange", &Self::RemoveValueChange);
    c.Function("ClearClick", &Self::ClearClick);
    c.Function("OnClick", &Self::OnClick);
    c.Variable("AfterTrigger", &Self::AfterTrigger);
});
