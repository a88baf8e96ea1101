#pragma once

#include "engine/object/Behaviour.h"

#include <string_view>

class UI_Logo_Panel;
template <class T> class Class;

// Begins the game, in its first scene: applies the player's stored settings, shows the logo for a while, and then activates the object
// with the ResourceUpdateModule, which runs LaunchManager::Start.
class LogoManager final : public Behaviour {
public:
    static constexpr std::string_view FirstScene = "Scenes_Launcher";

    void OnStarted() override;

private:
    static const Class<LogoManager> s_Class;

    static void ApplyGameSetting();
    void OnPanelCreated(SceneObject* panel);
    Routine WaitForSplash();
    void ActivateResourceUpdate();

    static inline bool ShowLogoOnStart = true;  // only at the program's start, not when the player comes back to this scene

    Ref<SceneObject> m_ResourceUpdate;  // the object with the ResourceUpdateModule
    Ref<UI_Logo_Panel> m_LogoPanel;
};
