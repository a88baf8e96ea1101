#pragma once

#include "engine/object/Behaviour.h"

class Button;
class Text;
template <class T> class Class;

// Shows what the publisher's SDK can do: three buttons, one to sign in, one to buy something and one to rate the game.
class Example final : public Behaviour {
public:
    void SignIn();
    void Pay();
    void Rating();

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<Example> s_Class;

    Ref<Button> SignInBtn, PayBtn, RatingBtn;
    Ref<::Text> Hint;  // shown while an account is signed in
    Ref<::Text> Text;  // the result of the rating
    bool isMsPay = false;
};
