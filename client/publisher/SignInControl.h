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

// The publisher's sign-in: the first of the account panels, which opens the others over itself. What it shows follows the
// stored flag, whoever changes that: an account that is signed in, or fields to type one into.
class SignInControl final : public Behaviour {
public:
    static inline Ref<SignInControl> _Instance;  // the panel that started last
    static inline bool isEmailBind = false;      // the account that is signed in has an e-mail address

    // Remembers both, whatever comes of it.
    void SignInAsync(const std::string& account, const std::string& password);
    void SignOutAsync();

    // --- Its buttons ---
    void Login();
    void GuestSignIn();
    void SignUp();
    void BindEmail();
    void ExitUI();     // only who is signed in
    void EnterGame();  // the panel goes
    void Clause();     // the terms of use

    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<SignInControl> s_Class;

    enum class Asked { SignIn, SignOut };
    enum class Outcome { SignedIn, SignedOut, Refused, Unreadable };

    static bool IsSignedIn();  // by the service, and not only remembered
    void Enter();              // a remembered account has to be signed in first
    void Switch();             // to another account
    void ForgetPassword();
    Routine SendRequest(Asked asked);
    void Take(const WebRequest& reply);
    Outcome ParseReplyXml(const XmlElement& reply);
    void UpdateEmailBindState(const XmlElement& reply);
    void BecomeSignedOut();

    Ref<InputField> UserInput, PasswordInput;
    Ref<Button> LoginBtn, RegisterBtn, ExitBtn, SwitchBtn, EnterBtn, GuestBtn, BindEmailBtn, ForgetPasswordBtn;
    Use<SceneObject> Register, Guest;  // templates of panels
    Ref<SceneObject> AlreadyLoggedIn, Worning;
    Use<SceneObject> BindEmailObj;
    Ref<SceneObject> BindHint;

    // So far, on all pages: what was asked for before one of them may no longer be wanted when the answer comes.
    static inline int s_SignIns = 0, s_Switches = 0;

    std::shared_ptr<WebRequest> m_Latest;
    std::optional<std::string> requestUrl;   // of the latest request
    std::optional<std::string> signedQuery;  // of the latest sign-in
};
