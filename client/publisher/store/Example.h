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
    Ref<::Text> Hint;      // shown while BriskSDK::IsSignInSuccess is 1
    Ref<::Text> Text;      // shows whether the SDK had started when Rating was called
    bool isMsPay = false;  // pays in the Microsoft Store
};
