/*
 * Makes the activation dialog when it is first opened, and passes the typed code on to
 * LoginManager.
 */
#include "client/login/screens/UI_Activation_Controller.h"

#include "client/login/LoginManager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

UI_Activation_Controller& UI_Activation_Controller::instance() {
    if (!s_Instance)
        s_Instance = std::make_unique<UI_Activation_Controller>();
    return *s_Instance;
}

// Has to come before the first call of instance(), which would make a default controller; a
// controller that comes too late is destroyed on return.
void UI_Activation_Controller::SetInstance(std::unique_ptr<UI_Activation_Controller> controller) {
    if (!s_Instance)
        s_Instance = std::move(controller);
}

void UI_Activation_Controller::OpenUI(bool open) {
    if (panel) {
        panel->OpenUI(open);
        return;
    }
    // Copies open, since the panel may be ready only after OpenUI has returned. The handlers are
    // bound before the dialog is shown.
    const auto created = [this, open](SceneObject* object) {
        BindPanel(&object->Need<UI_Activation_Panel>());
        panel->OpenUI(open);
    };
    PanelManager::CreatePanel("ui_activation_panel", {nullptr, created}, false);
}

void UI_Activation_Controller::BindPanel(UI_Activation_Panel* made) {
    panel = made;
    panel->SetClickCancel({nullptr, [this] { OnCancel(); }});
    panel->SetClickConfirm({nullptr, [this](const std::string& code) { OnConfirm(code); }});
}

void UI_Activation_Controller::OnConfirm(const std::string& code) {
    OpenUI(false);
    // Activate takes no argument, so the code has to be stored first.
    LoginManager::Instance()->ActiveCode = code;
    LoginManager::Instance()->Activate();
}
