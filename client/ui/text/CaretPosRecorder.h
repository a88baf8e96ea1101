#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <string_view>

class InputField;
template <class T> class Class;

// On an input field: remembers where the caret was, so that an emoji can be put there when the player touches one, which takes
// the keys from the field:
//
//     field.Text = recorder:GetEmojiString(field.Text, '[hi]')
//
// It also keeps the caret out of short emoji codes, and shows each new text as the scripts' Str.DeleteInvalidChar(text) gives it
// back. Positions are in 16-bit units.
class CaretPosRecorder : public Behaviour {
public:
    int caretPosition = 0;

    // The text with the code at the caret. At its end when it is shorter by now.
    std::string GetEmojiString(std::string_view text, std::string_view emojiCode) const;

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<CaretPosRecorder> s_Class;

    InputField* GetInputField();
    void OnInputValueChanged(const std::string& text);
    void OnInputEnded(const std::string& text);

    Ref<InputField> inputField;
    int textLength = 0;      // now
    int lastTextLength = 0;  // that the caret's place belongs to
    bool m_IsFiltering = false;
};
