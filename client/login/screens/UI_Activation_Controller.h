#pragma once

#include "client/login/screens/UI_Activation_Panel.h"

#include <memory>
#include <string>

// Asks for the code without which the login server doesn't let an account in. What is typed is for the server to judge.
class UI_Activation_Controller final {
public:
    static UI_Activation_Controller& instance();
    // Only before the first one is there.
    static void SetInstance(std::unique_ptr<UI_Activation_Controller> controller);

    // Shows or hides the dialog. The first call makes it; what was typed stays in it.
    void OpenUI(bool open);

    void BindPanel(UI_Activation_Panel* panel);
    void OnConfirm(const std::string& code);
    void OnCancel() {}  // the login stays refused

private:
    static inline std::unique_ptr<UI_Activation_Controller> s_Instance;

    Ref<UI_Activation_Panel> panel;
};
