#include "client/publisher/GuestControl.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/SignInControl.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/WebRequest.h"

using namespace AccountService;

void GuestControl::OnStarted() {
    Worning->SetActive(false);
    Preferences::SetInt(SignedInKey, 0);
    ExitBtn->OnClick.Add(this, &GuestControl::ExitUI);
    BackBtn->OnClick.Add(this, &GuestControl::BackSignIn);
    BackToLogin->OnClick.Add(this, &GuestControl::BackSignIn);
    GuestContinueBtn->OnClick.Add(this, &GuestControl::GuestContinue);
    UserInput->SetReadOnly(true);
    PasswordInput->SetReadOnly(true);
    StartRoutine(FetchNewAccount());
}

Routine GuestControl::FetchNewAccount() {
    const auto request = Send(AddressOf("/user/getNewAccount"));
    if (!request)
        co_return;
    co_await request;
    TakeNewAccount(*request);
}

void GuestControl::TakeNewAccount(const WebRequest& reply) {
    const auto document = Read(reply);
    if (!document)
        return;
    if (const XmlElement* const account = document->Is("User") ? document->Child("Account") : nullptr) {
        userText = account->Text();
        UserInput->SetText("Account  |     " + userText);
        const XmlElement* const password = document->Child("Password");
        if (!password) {
            DebugLog::LogWarning("The account service has made an account without a password.");
            return;
        }
        passwordText = password->Text();
        PasswordInput->SetText("Password  |  " + passwordText);
        SignUpAsync(userText, passwordText);
    } else if (document->Is("Error")) {
        const auto message = document->Attribute("Message");
        ShowWarning(*Worning, message);
        if (message)
            ClearFields();
    }
}

void GuestControl::SignUpAsync(const std::string& account, const std::string& password) {
    requestUrl = RequestWith(account, password, "/user/normalsignup").Address;
    StartRoutine(SendRequest());
}

void GuestControl::GuestContinue() {
    if (signUpDone != 1)
        return;
    SignInAsync(userText, passwordText);
    Preferences::SetText(UserKey, userText);
    CredentialStore::Set(PasswordKey, passwordText);
    Preferences::SetInt(SignedInKey, 1);
}

void GuestControl::SignInAsync(const std::string& account, const std::string& password) {
    SignedRequest request = RequestWith(account, password, "/user/signin");
    signedQuery = std::move(request.Text);
    requestUrl = std::move(request.Address);
    if (requestUrl)
        DebugLog::Log("1");
    StartRoutine(SendRequest());
    DebugLog::Log("2");
}

void GuestControl::SignOutAsync() {
    requestUrl = SignOutAddress(signedQuery);
    StartRoutine(SendRequest());
}

Routine GuestControl::SendRequest() {
    const auto request = Send(requestUrl);
    if (!request)
        co_return;
    co_await request;
    Take(*request);
}

// Replies don't tell what was asked: the first good one is taken for the sign-up's, and any later one for a sign-in's.
void GuestControl::Take(const WebRequest& reply) {
    const auto document = Read(reply);
    if (!document)
        return;
    if (document->Is("Error"))
        ShowWarning(*Worning, document->Attribute("Message"));
    const XmlElement *const id = document->Child("Id"), *const token = document->Child("Token");
    if (!document->Is("User") || !id || !token)
        return;
    accountId = id->Text();
    accountToken = token->Text();
    if (signUpDone != 1) {
        signUpDone = 1;
        return;
    }
    if (BriskSDKConector::loginResultEvent) {
        SignInControl::isEmailBind = false;
        BriskSDK::_Instance->IsSignInSuccess = 1;
        BriskSDKConector::loginResultEvent(accountId, accountToken);
    }
    Destroy(&GetSceneObject());
}

void GuestControl::BackSignIn() { Destroy(&GetSceneObject()); }

void GuestControl::ExitUI() {
    if (BriskSDK::_Instance->IsSignInSuccess != 0)
        return;
    Preferences::SetInt(SignedInKey, 0);
    Preferences::Delete(UserKey);
    CredentialStore::Delete(PasswordKey);
    ClearFields();
    Destroy(&GetSceneObject());
}

void GuestControl::ClearFields() {
    userText.clear();
    UserInput->SetText("");
    passwordText.clear();
    PasswordInput->SetText("");
}

const Class<GuestControl> GuestControl::s_Class("GuestControl", [](Builder<GuestControl>& c) {
    c.Base<Behaviour>();
    c.Needed("ExitBtn", &GuestControl::ExitBtn);
    c.Needed("BackBtn", &GuestControl::BackBtn);
    c.Needed("GuestContinueBtn", &GuestControl::GuestContinueBtn);
    c.Needed("BackToLogin", &GuestControl::BackToLogin);
    c.Needed("UserInput", &GuestControl::UserInput);
    c.Needed("PasswordInput", &GuestControl::PasswordInput);
    c.Needed("Worning", &GuestControl::Worning);
    c.Function("GuestContinue", &GuestControl::GuestContinue);
    c.Function("SignInAsync", &GuestControl::SignInAsync);
    c.Function("SignOutAsync", &GuestControl::SignOutAsync);
    c.Function("BackSignIn", &GuestControl::BackSignIn);
    c.Function("ExitUI", &GuestControl::ExitUI);
});
