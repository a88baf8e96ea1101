#include "client/publisher/Register.h"

#include "client/publisher/AccountService.h"
#include "client/publisher/SignInControl.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/WebRequest.h"

using namespace AccountService;

void Register::OnEnabled() { ClearWarning(*Worning); }

void Register::OnStarted() {
    BtnClause->OnClick.Add(this, &Register::Clause);
    BtnBack->OnClick.Add(this, &Register::Back);
    SignUpBtn->OnClick.Add(this, &Register::SignUp);
}

void Register::OnFrame() {
    userText = UserInput->GetText();
    passwordText = PasswordInput->GetText();
}

void Register::SignUp() { SignUpAsync(userText, passwordText); }

void Register::SignUpAsync(const std::string& account, const std::string& password) {
    requestUrl = RequestWith(account, password, "/user/normalsignup").Address;
    StartRoutine(SignUpRoutine());
}

Routine Register::SignUpRoutine() {
    const auto request = Send(requestUrl);
    if (!request)
        co_return;
    co_await request;
    if (const auto document = Read(*request)) {
        ParseReplyXml(*document);
        LogError(*request);
    }
}

// Any reply but an error means that the account was made.
void Register::ParseReplyXml(const XmlElement& reply) {
    if (reply.Is("Error")) {
        ShowWarning(*Worning, reply.Attribute("Message"));
        return;
    }
    Preferences::SetInt(SignedInKey, 0);
    Preferences::SetText(UserKey, UserInput->GetText());
    SignInControl::_Instance->SignInAsync(UserInput->GetText(), PasswordInput->GetText());
    Back();
}

void Register::Back() { Destroy(&GetSceneObject()); }
void Register::Clause() { OpenTerms(); }

const Class<Register> Register::s_Class("Register", [](Builder<Register>& c) {
    c.Base<Behaviour>();
    c.Needed("UserInput", &Register::UserInput);
    c.Needed("PasswordInput", &Register::PasswordInput);
    c.Needed("BtnClause", &Register::BtnClause);
    c.Needed("BtnBack", &Register::BtnBack);
    c.Needed("SignUpBtn", &Register::SignUpBtn);
    c.Needed("Worning", &Register::Worning);
    c.Function("SignUp", &Register::SignUp);
    c.Function("SignUpAsync", &Register::SignUpAsync);
    c.Function("Back", &Register::Back);
    c.Function("Clause", &Register::Clause);
});
