/*
 * Chooses the message boxes for failed, refused or ended sessions, and what follows their answers.
 * RefusalHint turns an error code into a hint id, Hint fetches its text, and ShowBox or AskBox
 * shows it with answers that Then binds to this manager. The answers lead to another attempt, the
 * activation panel, the launcher or the end of the program. While resetting is set, no box
 * appears, so its answers aren't called either.
 */
#include "client/login/LoginManager.h"

#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/login/screens/UI_Activation_Controller.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/device/App.h"
#include "engine/platform/PlatformService.h"

namespace {

std::string Hint(int id) { return LanguageService::Instance()->GetFromFileWithParam(TextType::HINT, id); }

// VERIFY_ERROR_LOGIN_ACTIVATE has no case of its own: ShowVerifyError opens the activation panel
// for it without a text, and other callers get the default.
int RefusalHint(LoginManager::ErrorCodeVerify code) {
    switch (code) {
        using enum LoginManager::ErrorCodeVerify;
    case VERIFY_ERROR_LOGIN_PARAM:
    case VERIFY_ERROR_LOGIN_PASSWORD: return HintId::WrongPassword;
    case VERIFY_ERROR_LOGIN_FIRSTCREATE: return HintId::NeedsActivation;
    case VERIFY_ERROR_GAME_VERIFY: return HintId::LoginExpired;
    case VERIFY_ERROR_GAME_OVERLOAD: return HintId::ServerFull;
    default: return HintId::NotLetIn;
    }
}

int RefusalHint(LoginManager::ErrorCodeActivate code) {
    switch (code) {
        using enum LoginManager::ErrorCodeActivate;
    case ACTIVATE_ERROR_PARAM:
    case ACTIVATE_ERROR_NOCODE: return HintId::WrongCode;
    case ACTIVATE_ERROR_REUSE: return HintId::UsedCode;
    default: return HintId::CodeNotChecked;
    }
}

}  // namespace

// A null answer becomes an empty callback, and not one bound to a null method.
Callback<void()> LoginManager::Then(Answer answer) { return answer ? Callback<void()>(this, answer) : nullptr; }

// No box is shown on the way back to the launcher, which closes all boxes and unloads their texts.

void LoginManager::ShowBox(int hint, Answer ok) {
    if (!resetting)
        UI_MessageBox_Manager::Tell(Hint(hint), Then(ok));
}

void LoginManager::AskBox(int hint, Answer ok, Answer cancel) {
    if (!resetting)
        UI_MessageBox_Manager::Ask(Hint(hint), Then(ok), Then(cancel));
}

void LoginManager::ShowLoginNetworkError() { AskBox(HintId::NoAnswerRetryAsk, &LoginManager::Login); }

// Unlike the login's box, this one also gives cancel an answer: otherwise the player would stay in
// a game without a link.
void LoginManager::ShowReloginNetworkError() { AskBox(HintId::NoAnswerRetryAsk, &LoginManager::Relogin, &LoginManager::JumpToCheckUpdate); }

void LoginManager::ShowVerifyError(ErrorCodeVerify code) {
    switch (code) {
        using enum ErrorCodeVerify;
    // The panel opens at once here, while an account made just now first gets a box that explains
    // why a code is needed.
    case VERIFY_ERROR_LOGIN_ACTIVATE: return OpenActivationPanel();
    case VERIFY_ERROR_LOGIN_FIRSTCREATE: return ShowBox(RefusalHint(code), &LoginManager::OpenActivationPanel);
    case VERIFY_ERROR_GAME_VERIFY: return ShowBox(RefusalHint(code), &LoginManager::DropLinkAndCheckUpdate);
    default: return ShowBox(RefusalHint(code));
    }
}

// The player is in a game whose link can't be restored, so the box leads back to the launcher.
void LoginManager::ShowReloginRefused(ErrorCodeVerify code) { ShowBox(RefusalHint(code), &LoginManager::DropLinkAndCheckUpdate); }

void LoginManager::DropLinkAndCheckUpdate() {
    Net::Instance().Disconnect();
    JumpToCheckUpdate();
}

void LoginManager::ShowActivateError(ErrorCodeActivate code) { ShowBox(RefusalHint(code), &LoginManager::OpenActivationPanel); }

void LoginManager::OpenActivationPanel() { UI_Activation_Controller::instance().OpenUI(true); }

void LoginManager::OnLogout(int reason) {
    // Stops the wait for a lost link first: else Disconnect would begin a relogin.
    CloseSteps();
    Net::Instance().Disconnect();
    // IsCutOff is true from here on. The three reasons below wait for the player's answer, and any
    // other returns to the launcher at once.
    m_IsCutOff = true;
    switch (reason) {
    case Packet::LogoutNtf::LOGOUT_KICKOUT: return ShowBox(HintId::ThrownOut, &LoginManager::JumpToCheckUpdate);
    case Packet::LogoutNtf::LOGOUT_REPLACE: return ShowBox(HintId::LoggedInElsewhere, &LoginManager::JumpToCheckUpdate);
    case Packet::LogoutNtf::LOGOUT_CLOSE: return ShowBox(HintId::ServerClosed, &LoginManager::JumpToCheckUpdate);
    default: JumpToCheckUpdate();
    }
}

void LoginManager::ForceLogOut() {
    // On the way to the launcher no box appears, so the flag must stay false: else IsCutOff would
    // point to a box that isn't there.
    m_IsForcedOut = !resetting;
    ShowBox(HintId::LoggedOut, &LoginManager::LeaveAccount);
}

void LoginManager::LeaveAccount() {
    SDKManager::Instance().LogoutDoNotNeedRep();
    Logout();
}

// Only "ok" goes on; cancel has no answer, and the session continues.
void LoginManager::SwitchAccount() { AskBox(HintId::SwitchAccountAsk, &LoginManager::AskToLeaveAccount); }

void LoginManager::AskToLeaveAccount() {
    SDKManager::Instance().Logout();
    // With platform accounts, the rest of the logout is left to the platform's callback; without
    // them, Logout must be called here.
    if (!PlatformService::HasAccounts())  // no callback will report the logout
        Logout();
}

void LoginManager::ExitGame() { AskBox(HintId::ExitGameAsk, &LoginManager::Quit); }

void LoginManager::Quit() { App::AskToQuit(); }
