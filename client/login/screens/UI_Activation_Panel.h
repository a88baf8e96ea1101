#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Button;
class InputField;
class Text;
template <class T> class Class;

// The dialog that asks for an activation code: "ui_activation_panel". It keeps what was typed while it is hidden.
class UI_Activation_Panel final : public Behaviour {
public:
    void OpenUI(bool open);
    void SetClickConfirm(const Callback<void(std::string)>& action) { click_confirm = action; }
    void SetClickCancel(const Callback<void()>& action) { click_cancel = action; }
    // Replaces the title and the tips of the layout.
    void SetTitleTips(const std::string& title, const std::string& tips);

    void OnCreated() override { BindButtons(); }
    void OnEnabled() override;

private:
    static const Class<UI_Activation_Panel> s_Class;

    void BindButtons();
    void OnClickConfirm();
    void OnClickCancel();

    Ref<Text> text_title, text_tips;
    Ref<Button> btn_confirm, btn_cancel, btn_cancel_bg;
    Ref<InputField> input;
    Callback<void()> click_cancel;
    Callback<void(std::string)> click_confirm;  // with the code as it was typed
};
