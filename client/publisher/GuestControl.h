#pragma once

#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

class Button;
class InputField;
class WebRequest;
template <class T> class Class;

// An account for who doesn't want to type one. The publisher's service makes it up as soon as the panel opens, and it is
// signed in when the player goes on. Stands over the sign-in.
class GuestControl final : public Behaviour {
public:
    // Remembers the account and signs it in. Not before the service knows it.
    void GuestContinue();
    void SignInAsync(const std::string& account, const std::string& password);
    void SignOutAsync();
    void BackSignIn();
    void ExitUI();  // forgets the remembered account, too. Not while one is signed in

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
    Ref<SceneObject> Worning;

    std::optional<std::string> requestUrl;   // of the latest request with an account
    std::string accountId, accountToken;     // from the latest reply to one
    std::optional<std::string> signedQuery;  // of the latest sign-in
    int signUpDone = 0;                      // 1: the service knows the account
    std::string userText, passwordText;      // as the service made them
};
