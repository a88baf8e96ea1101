#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <string_view>

class InputField;
template <class T> class Class;

// On an input field: remembers where the caret was. When the player touches an emoji, which takes the focus from the field, a script
// can insert it there:
//
//     field.Text = recorder:GetEmojiString(field.Text, '[hi]')
//
// It also keeps the caret out of short emoji codes, and replaces each new text by what the scripts' function
// Str.DeleteInvalidChar(text) returns. Positions are in UTF-16 code units.
class CaretPosRecorder : public Behaviour {
public:
    int caretPosition = 0;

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
    int textLength = 0;      // now
    int lastTextLength = 0;  // for which caretPosition holds
    bool m_IsFiltering = false;
};
