#pragma once

#include "engine/object/Ref.h"
#include "engine/script/Callback.h"

#include <memory>
#include <string>

class SceneObject;
class UI_FadeInOut_Update;
template <class T> class Class;

// Fades the whole screen to black while something below changes, and back again:
//
//     local fade = UI_FadeInOut_Manager.GetInst()
//     fade:FadeIn(0.3, function()
//         ...
//         fade:FadeOut(0.3, function() fade:CloseUI() end, nil)
//     end, nil)
class UI_FadeInOut_Manager : public std::enable_shared_from_this<UI_FadeInOut_Manager> {
public:
    // The first call begins to load the panel. Once it is there, the latest FadeIn that was called meanwhile begins, or else the latest
    // FadeOut, with the functions of the latest call of either.
    static std::shared_ptr<UI_FadeInOut_Manager> GetInst();
    static bool IsExist() { return s_Instance != nullptr; }  // whether GetInst was called since the last CloseUI
    bool HasPanel() const { return static_cast<bool>(m_Panel); }

    // Fades to black in so many seconds of real time. Calls both functions, if there are any, after as many seconds of game time.
    void FadeIn(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone);
    // Fades from black back to the screen in so many seconds of real time. Calls both functions, if there are any, after as many
    // seconds of game time.
    void FadeOut(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone);

    // Closes the panel. A fade that is under way ends without calling its functions. The next GetInst begins anew.
    void CloseUI();

    const std::string& PrefabName();  // the template of the panel

private:
    static const Class<UI_FadeInOut_Manager> s_Class;

    static constexpr float None = -1;

    void OnPanelCreated(SceneObject* panel);
    void Remember(const ScriptFunction& onDoneScript, const Callback<void()>& onDone);

    static inline std::shared_ptr<UI_FadeInOut_Manager> s_Instance;

    std::string m_PrefabName;
    Ref<UI_FadeInOut_Update> m_Panel;
    // What was asked for before there was a panel.
    float m_PendingFadeIn = None, m_PendingFadeOut = None;
    ScriptFunction m_PendingScript;
    Callback<void()> m_PendingCallback;
};
