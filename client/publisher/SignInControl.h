#pragma once

#include "engine/object/Behaviour.h"

#include <memory>
#include <optional>
#include <string>

class Button;
class InputField;
class WebRequest;
class XmlElement;
template <class T> class Class;

// The publisher's sign-in panel, which opens the other account panels over itself. The preference "IsSignInSuccess" decides whether it
// shows the remembered account or fields to type one into.
class SignInControl final : public Behaviour {
public:
    static inline Ref<SignInControl> _Instance;  // the panel that started last
    static inline bool isEmailBind = false;      // the account that is signed in has an e-mail address

    // Signs in, and remembers the account and password even if that fails.
    void SignInAsync(const std::string& account, const std::string& password);
    void SignOutAsync();

    // --- Its buttons ---
    void Login();
    void GuestSignIn();  // opens the panel GuestControl
    void SignUp();       // opens the panel Register
    void BindEmail();    // opens the panel BindEmail
    void ExitUI();       // enters the game if an account is signed in, or does nothing
    void EnterGame();    // calls enterGameEvent and closes the panel
    void Clause();       // opens the terms of use

    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<SignInControl> s_Class;

    enum class Asked { SignIn, SignOut };
    enum class Outcome { SignedIn, SignedOut, Refused, Unreadable };

    static bool IsSignedIn();  // by the service, and not only remembered
    void Enter();              // enters the game, or signs the remembered account in if it isn't signed in yet
    void Switch();             // to another account
    void ForgetPassword();
    Routine SendRequest(Asked asked);
    void Take(const WebRequest& reply);
    Outcome ParseReplyXml(const XmlElement& reply);
    void UpdateEmailBindState(const XmlElement& reply);
    void BecomeSignedOut();

    Ref<InputField> UserInput, PasswordInput;
    Ref<Button> LoginBtn, RegisterBtn, ExitBtn, SwitchBtn, EnterBtn, GuestBtn, BindEmailBtn, ForgetPasswordBtn;
    Use<SceneObject> Register, Guest;  // templates of the panels Register and GuestControl
    Ref<SceneObject> AlreadyLoggedIn, Worning;
    Use<SceneObject> BindEmailObj;  // the template of the panel BindEmail
    Ref<SceneObject> BindHint;      // only shown while an account without an e-mail address is signed in

    // For all SignInControls together: how many sign-ins they requested, and how often the player switched accounts while none was
    // signed in. The reply to a sign-out is ignored after a newer sign-in, and the reply to a sign-in after a newer switch.
    static inline int s_SignIns = 0, s_Switches = 0;

    std::shared_ptr<WebRequest> m_Latest;
    std::optional<std::string> requestUrl;   // of the latest SignInAsync or SignOutAsync
    std::optional<std::string> signedQuery;  // of the latest sign-in
};
