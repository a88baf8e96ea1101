#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <string_view>

class InputField;
template <class T> class Class;

// Remembers the caret's position in the input field on its object. When the player touches an emoji, which takes the
// focus from the field, a script can insert the emoji's code at this position:
//
//     field.Text = recorder:GetEmojiString(field.Text, '[hi]')
//
// It also keeps the caret out of short emoji codes, and replaces each new text by what the scripts' function
// Str.DeleteInvalidChar(text) returns. Positions are in UTF-16 code units.
class CaretPosRecorder : public Behaviour {
public:
    int caretPosition = 0;  // in UTF-16 code units of the text

    // Returns the text with the code inserted at the caret, or at the end of a text that is too short for that.
    std::string GetEmojiString(std::string_view text, std::string_view emojiCode) const;

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<CaretPosRecorder> s_Class;

    InputField* GetInputField();
    void OnInputValueChanged(const std::string& text);
    void OnInputEnded(const std::string& text);

    Ref<InputField> inputField;
    int textLength = 0;      // of the present text
    int lastTextLength = 0;  // of the text for which caretPosition was set
    bool m_IsFiltering = false;
};
