#pragma once

#include "engine/object/Behaviour.h"

#include <optional>
#include <string>

class Button;
class InputField;
class XmlElement;
template <class T> class Class;

// Registers an account with the publisher, with a name and a password that the player types. Then the SignInControl signs the player in.
class Register final : public Behaviour {
public:
    void SignUp();  // registers the name and password that were typed
    void SignUpAsync(const std::string& account, const std::string& password);
    void Back();    // closes the panel
    void Clause();  // opens the terms of use

    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<Register> s_Class;

    Routine SignUpRoutine();
    void ParseReplyXml(const XmlElement& reply);

    Ref<InputField> UserInput, PasswordInput;
    Ref<Button> BtnClause, BtnBack, SignUpBtn;
    Ref<SceneObject> Worning;  // shows why the service has refused

    std::optional<std::string> requestUrl;  // of the latest request
    std::string userText, passwordText;     // copied from the fields in each frame
};
