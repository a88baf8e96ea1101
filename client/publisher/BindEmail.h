#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <string_view>

class Button;
class InputField;
template <class T> class Class;

// Ties an e-mail address to the account that is signed in: the player has a code sent there, and types it. Then he is let into
// the game. Stands over the sign-in.
class BindEmail final : public Behaviour {
public:
    static inline Ref<BindEmail> _Instance;  // the panel that started last

    void GetCode();
    void Bind();
    void Back();
    void Clause();  // the agreement

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<BindEmail> s_Class;

    void Ask(std::string_view parameters);
    Routine BindEmailRoutine(std::string url);

    Ref<InputField> UserEmail, CodeInput;
    Ref<Button> GetCodeBtn, BindEmailBtn, BackBtn, ExitBtn, UserAgreementBtn;
    Ref<SceneObject> TextError;

    std::string replyText;  // the latest one. What it says holds until the next one
};
