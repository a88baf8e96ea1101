#pragma once

#include "client/login/screens/UI_Activation_Panel.h"

#include <memory>
#include <string>

// Asks the player for the activation code that the login server wants. Only the server checks the code.
class UI_Activation_Controller final {
public:
    static UI_Activation_Controller& instance();
    // Does nothing when there is an instance already.
    static void SetInstance(std::unique_ptr<UI_Activation_Controller> controller);

    // Shows or hides the dialog, which keeps what was typed. The first call makes it.
    void OpenUI(bool open);

    void BindPanel(UI_Activation_Panel* panel);
    void OnConfirm(const std::string& code);
    void OnCancel() {}  // the login stays refused

private:
    static inline std::unique_ptr<UI_Activation_Controller> s_Instance;

    Ref<UI_Activation_Panel> panel;
};
