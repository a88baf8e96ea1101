#pragma once

#include "engine/controls/InputField.h"

// An input field for texts with emoji: Backspace erases a whole code such as [hi] when the caret is behind it or, in a short code, inside.
class ReInputField : public InputField {
protected:
    void EraseBackward() override;
    void StepUp(bool extend) override;

private:
    static const Class<ReInputField> s_Class;

    void WidenEraseRange();
};
