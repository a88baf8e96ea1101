#include "client/login/screens/UI_Activation_Panel.h"

#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void UI_Activation_Panel::BindButtons() {
    btn_confirm->OnClick.Add({this, &UI_Activation_Panel::OnClickConfirm});
    btn_cancel->OnClick.Add({this, &UI_Activation_Panel::OnClickCancel});
    btn_cancel_bg->OnClick.Add({this, &UI_Activation_Panel::OnClickCancel});
}

// Selects the button that confirms: else the Enter key would press the button of the login screen behind the dialog.
void UI_Activation_Panel::OnEnabled() {
    if (EventSystem* const events = EventSystem::Current())
        events->Select(&btn_confirm->GetSceneObject());
}

void UI_Activation_Panel::OpenUI(bool open) { GetSceneObject().SetActive(open); }

void UI_Activation_Panel::SetTitleTips(const std::string& title, const std::string& tips) {
    text_title->SetText(title);
    text_tips->SetText(tips);
}

void UI_Activation_Panel::OnClickConfirm() { click_confirm(input->GetText()); }

void UI_Activation_Panel::OnClickCancel() {
    click_cancel();
    OpenUI(false);
}

const Class<UI_Activation_Panel> UI_Activation_Panel::s_Class("UI_Activation_Panel", [](Builder<UI_Activation_Panel>& c) {
    c.Base<Behaviour>();
    c.Saved("text_title", &UI_Activation_Panel::text_title);
    c.Saved("text_tips", &UI_Activation_Panel::text_tips);  // tells the player what to type
    c.Needed("btn_confirm", &UI_Activation_Panel::btn_confirm);
    c.Needed("btn_cancel", &UI_Activation_Panel::btn_cancel);
    c.Needed("btn_cancel_bg", &UI_Activation_Panel::btn_cancel_bg);  // the background, which cancels the dialog, too
    c.Needed("input", &UI_Activation_Panel::input);
});
