#pragma once

#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

class Button;
class InputField;
class WebRequest;
template <class T> class Class;

// Gives an account to a player who doesn't want to type one. The publisher's service makes it when the panel opens, and GuestContinueBtn
// signs the player in. The panel lies over the SignInControl.
class GuestControl final : public Behaviour {
public:
    // Remembers the account and signs it in. Does nothing before the service has registered it.
    void GuestContinue();
    void SignInAsync(const std::string& account, const std::string& password);
    void SignOutAsync();
    void BackSignIn();  // closes the panel
    void ExitUI();      // forgets the account and closes the panel; does nothing while an account is signed in

    void OnStarted() override;

private:
    static const Class<GuestControl> s_Class;

    Routine FetchNewAccount();
    Routine SendRequest();
    void SignUpAsync(const std::string& account, const std::string& password);
    void TakeNewAccount(const WebRequest& reply);
    void Take(const WebRequest& reply);
    void ClearFields();

    Ref<Button> ExitBtn, BackBtn, GuestContinueBtn, BackToLogin;
    Ref<InputField> UserInput, PasswordInput;
    Ref<SceneObject> Worning;  // shows why the service has refused

    std::optional<std::string> requestUrl;   // of the latest sign-up, sign-in or sign-out
    std::string accountId, accountToken;     // from the latest reply that had them
    std::optional<std::string> signedQuery;  // of the latest sign-in
    int signUpDone = 0;                      // 1: the service knows the account
    std::string userText, passwordText;      // as the service made them
};
