#pragma once

#include "client/login/screens/UI_LoginQueue_Panel_Update.h"

#include <optional>
#include <string>

class SceneObject;

// Shows a panel to players who wait for a place on the game server. The caller provides its text.
class LoginQueueMgr final {
public:
    static LoginQueueMgr& Instance();

    // The panel's button calls the function; without one, it closes the panel.
    void ShowLoginQueueUI(const std::string& sContentStr, const Callback<void(SceneObject* button)>& kFunc);
    // Does nothing while there is no panel.
    void UpdateContent(const std::string& sContentStr);
    void CloseNoticeUI();

private:
    LoginQueueMgr() = default;
    void OnPanelCreated(SceneObject* panel);

    struct Content {
        std::string Text;
        Callback<void(SceneObject*)> OnClick;
    };
    Ref<UI_LoginQueue_Panel_Update> m_panel;
    std::optional<Content> m_Awaited;  // to be shown when the panel is loaded
};
