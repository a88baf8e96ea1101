#pragma once

#include "engine/controls/InputField.h"

// An input field for texts with emoji: Backspace erases a code such as [hi] as one, from behind it or inside a short one.
class ReInputField : public InputField {
protected:
    void EraseBackward() override;
    void StepUp(bool extend) override;

private:
    static const Class<ReInputField> s_Class;

    void WidenEraseRange();
};
