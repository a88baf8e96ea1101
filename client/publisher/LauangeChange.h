#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Text;
template <class T> class Class;

enum class Lauange : int { Chinese = 0, English = 1 };

// Writes the captions of a panel for accounts or payments in one of two languages. Each list has the Texts that get the
// same caption: those in signIn get "Sign In". Panels that this panel opens need their own LauangeChange.
class LauangeChange final : public Behaviour {
public:
    using Labels = std::vector<Ref<Text>>;

    void english();  // writes all captions in English
    void chinese();  // writes all captions in Chinese

    void OnStarted() override;

private:
    static const Class<LauangeChange> s_Class;
    struct Caption;
    static const Caption Captions[];
    void Write(const char* Caption::* text);

    Lauange _lauange = Lauange::English;  // the language at the start
    Labels guide1, hint, enter, pay, signIn, signOut, signUp, userName, password, guest, backSign, guestSign, guestName, guestPassword,
        guestGuide, microsoft, other, payGuidePrice, payGuide, forgetPassword, enterYourEmail, identifyingCode, getCode, bindAndSignIn,
        enterText, teamOfService;
};
