#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <string_view>

class Button;
class InputField;
template <class T> class Class;

// Binds an e-mail address to the account that is signed in: the player has a code sent to the address, types the code, and
// then enters the game. The panel lies over the SignInControl.
class BindEmail final : public Behaviour {
public:
    static inline Ref<BindEmail> _Instance;  // the panel that started last

    void GetCode();  // has a code sent to the address in UserEmail
    void Bind();     // binds the address, with the code in CodeInput
    void Back();     // closes the panel
    void Clause();   // opens the terms of use

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<BindEmail> s_Class;

    void Ask(std::string_view parameters);
    Routine BindEmailRoutine(std::string url);

    Ref<InputField> UserEmail, CodeInput;
    Ref<Button> GetCodeBtn, BindEmailBtn, BackBtn, ExitBtn, UserAgreementBtn;
    Ref<SceneObject> TextError;  // shown when the service has refused the address or the code

    std::string replyText;  // the latest reply; a refusal is shown until the next one
};
