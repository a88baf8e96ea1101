#include "client/publisher/SignInControl.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/BindEmail.h"
#include "client/publisher/GuestControl.h"
#include "client/publisher/Register.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "engine/web/WebRequest.h"

using namespace AccountService;

void SignInControl::OnEnabled() { ClearWarning(*Worning); }

void SignInControl::OnStarted() {
    _Instance = this;
    LoginBtn->OnClick.Add(this, &SignInControl::Login);
    GuestBtn->OnClick.Add(this, &SignInControl::GuestSignIn);
    RegisterBtn->OnClick.Add(this, &SignInControl::SignUp);
    ExitBtn->OnClick.Add(this, &SignInControl::ExitUI);
    SwitchBtn->OnClick.Add(this, &SignInControl::Switch);
    EnterBtn->OnClick.Add(this, &SignInControl::Enter);
    BindEmailBtn->OnClick.Add(this, &SignInControl::BindEmail);
    ForgetPasswordBtn->OnClick.Add(this, &SignInControl::ForgetPassword);
}

void SignInControl::OnFrame() {
    // A remembered account is shown from the beginning, but can't enter the game before the service has signed it in. When the sign-in
    // has failed, EnterBtn requests it again.
    const bool hasAccount = Preferences::GetInt(SignedInKey) == 1, isSignedIn = hasAccount && IsSignedIn();
    AlreadyLoggedIn->SetActive(isSignedIn);
    BindHint->SetActive(isSignedIn && !isEmailBind);
    PasswordInput->GetSceneObject().SetActive(true);
    if (hasAccount) {
        PasswordInput->SetText(CredentialStore::Get(PasswordKey));
        UserInput->SetText(Preferences::GetText(UserKey));
    }
    for (const auto& field : {PasswordInput, UserInput})
        field->SetReadOnly(hasAccount);
    for (const auto& button : {LoginBtn, RegisterBtn, GuestBtn, ForgetPasswordBtn})
        button->GetSceneObject().SetActive(!hasAccount);
    for (const auto& button : {SwitchBtn, EnterBtn})
        button->GetSceneObject().SetActive(hasAccount);
    EnterBtn->SetInteractable(isSignedIn || !m_Latest || m_Latest->IsDone());
    BindEmailBtn->GetSceneObject().SetActive(isSignedIn && !isEmailBind);
}

void SignInControl::OnDestroyed() { BriskSDKConector::UIEventMaskEnd(); }

void SignInControl::Login() { SignInAsync(UserInput->GetText(), PasswordInput->GetText()); }

void SignInControl::GuestSignIn() {
    Worning->SetActive(false);
    Guest->Need<GuestControl>();  // without it, nothing would close the panel
    BriskSDKConector::CreatePrefab(Guest.Get(), &GetSceneObject());
}

void SignInControl::SignUp() {
    Worning->SetActive(false);
    Register->Need<::Register>();
    BriskSDKConector::CreatePrefab(Register.Get(), &GetSceneObject());
}

void SignInControl::BindEmail() {
    BindEmailObj->Need<::BindEmail>();
    BriskSDKConector::CreatePrefab(BindEmailObj.Get(), &GetSceneObject());
}

bool SignInControl::IsSignedIn() { return BriskSDK::_Instance->IsSignInSuccess == 1; }

void SignInControl::ExitUI() {
    if (IsSignedIn())
        EnterGame();
}

void SignInControl::Enter() {
    if (IsSignedIn())
        return EnterGame();
    BriskSDKConector::secondLoginEvent = nullptr;  // the sign-in below replaces the automatic one
    SignInAsync(Preferences::GetText(UserKey), CredentialStore::Get(PasswordKey));
}

void SignInControl::EnterGame() {
    BriskSDKConector::enterGameEvent();
    GetSceneObject().SetActive(false);  // another finger may be on the next button in this very frame
    Destroy(&GetSceneObject());
}

void SignInControl::Clause() { OpenTerms(); }
void SignInControl::ForgetPassword() { OpenModule(BriskSDK::Token, "retrieve"); }

void SignInControl::SignInAsync(const std::string& account, const std::string& password) {
    Preferences::SetText(UserKey, account);
    CredentialStore::Set(PasswordKey, password);
    SignedRequest request = RequestWith(account, password, "/user/signin");
    signedQuery = std::move(request.Text);
    requestUrl = std::move(request.Address);
    ++s_SignIns;
    StartRoutine(SendRequest(Asked::SignIn));
}

void SignInControl::Switch() {
    if (IsSignedIn())
        return SignOutAsync();
    // Forgets the remembered account at once, whatever the service replies to the sign-out.
    ++s_Switches;
    BriskSDKConector::secondLoginEvent = nullptr;
    BecomeSignedOut();
    Send(SignOutAddress(signedQuery));
}

void SignInControl::SignOutAsync() {
    requestUrl = SignOutAddress(signedQuery);
    StartRoutine(SendRequest(Asked::SignOut));
}

Routine SignInControl::SendRequest(Asked asked) {
    const int signIns = s_SignIns, switches = s_Switches;
    const auto request = m_Latest = Send(requestUrl);
    if (!request)
        co_return;
    co_await request;
    if (asked == Asked::SignIn ? switches == s_Switches : signIns == s_SignIns)
        Take(*request);
}

// When SignOutAsync fails, the account stays remembered: its player may not know its password.
void SignInControl::Take(const WebRequest& reply) {
    const auto document = Read(reply);
    const Outcome outcome = document ? ParseReplyXml(*document) : Outcome::Unreadable;
    if (outcome == Outcome::SignedIn) {
        BriskSDK::_Instance->IsSignInSuccess = 1;
        Preferences::SetInt(SignedInKey, 1);
        Worning->SetActive(false);
    } else if (outcome == Outcome::SignedOut) {
        BecomeSignedOut();
        BriskSDKConector::secondLoginEvent();
        DebugLog::Log("Sign Out Success!");
    }
    if (outcome == Outcome::Unreadable)
        return;
    LogError(reply);
    if (reply.Error().empty())
        UpdateEmailBindState(*document);
}

SignInControl::Outcome SignInControl::ParseReplyXml(const XmlElement& reply) {
    if (reply.Is("Error")) {
        ShowWarning(*Worning, reply.Attribute("Message"));
        return Outcome::Refused;
    }
    if (reply.Is("User") && reply.Attribute("Account")) {
        const XmlElement *const id = reply.Child("Id"), *const token = reply.Child("Token");
        if (!id || !token) {
            DebugLog::LogWarning("The account service has signed somebody in without saying whom.");
            return Outcome::Unreadable;
        }
        UserInput->SetText(Preferences::GetText(UserKey));
        BriskSDKConector::loginResultEvent(std::string(Trim(id->Text())), std::string(Trim(token->Text())));
        return Outcome::SignedIn;
    }
    if (reply.Is("User") && !reply.Attribute("Id"))
        return Outcome::SignedOut;
    if (Text* const label = Worning->GetComponentInChildren<Text>())  // only visible if a warning is shown already
        label->SetText("Error");
    return Outcome::Refused;
}

void SignInControl::UpdateEmailBindState(const XmlElement& reply) {
    const auto state = reply.Is("User") ? reply.Attribute("BindEmail") : std::nullopt;
    if (state)
        isEmailBind = !state->empty() && *state != "False";
    else
        DebugLog::Log("用户登出，不做绑定邮箱检测。");
}

void SignInControl::BecomeSignedOut() {
    BriskSDK::_Instance->IsSignInSuccess = 0;
    Preferences::SetInt(SignedInKey, 0);
    UserInput->SetText("");
    PasswordInput->SetText("");
    Worning->SetActive(false);
}

const Class<SignInControl> SignInControl::s_Class("SignInControl", [](Builder<SignInControl>& c) {
    c.Base<Behaviour>();
    c.Needed("UserInput", &SignInControl::UserInput);
    c.Needed("PasswordInput", &SignInControl::PasswordInput);
    c.Needed("LoginBtn", &SignInControl::LoginBtn);
    c.Needed("RegisterBtn", &SignInControl::RegisterBtn);
    c.Needed("ExitBtn", &SignInControl::ExitBtn);
    c.Needed("SwitchBtn", &SignInControl::SwitchBtn);
    c.Needed("EnterBtn", &SignInControl::EnterBtn);
    c.Needed("GuestBtn", &SignInControl::GuestBtn);
    c.Needed("BindEmailBtn", &SignInControl::BindEmailBtn);
    c.Needed("ForgetPasswordBtn", &SignInControl::ForgetPasswordBtn);
    c.Field("Register", &SignInControl::Register);
    c.Field("Guest", &SignInControl::Guest);
    c.Needed("AlreadyLoggedIn", &SignInControl::AlreadyLoggedIn);  // only shown while an account is signed in
    c.Needed("Worning", &SignInControl::Worning);                  // shows why the service has refused
    c.Field("BindEmailObj", &SignInControl::BindEmailObj);
    c.Needed("BindHint", &SignInControl::BindHint);
    c.Variable("_Instance", &_Instance);
    c.Variable("isEmailBind", &isEmailBind);
    c.Function("SignInAsync", &SignInControl::SignInAsync);
    c.Function("SignOutAsync", &SignInControl::SignOutAsync);
    c.Function("Login", &SignInControl::Login);  // signs in with the name and password that were typed
    c.Function("GuestSignIn", &SignInControl::GuestSignIn);
    c.Function("SignUp", &SignInControl::SignUp);
    c.Function("BindEmail", &SignInControl::BindEmail);
    c.Function("ExitUI", &SignInControl::ExitUI);
    c.Function("EnterGame", &SignInControl::EnterGame);
    c.Function("Clause", &SignInControl::Clause);
});
