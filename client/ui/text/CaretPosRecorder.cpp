#include "client/ui/text/CaretPosRecorder.h"

#include "client/scripting/Util.h"
#include "client/ui/text/EmojiToken.h"
#include "engine/base/Restore.h"
#include "engine/base/Utf16.h"
#include "engine/controls/InputField.h"
#include "engine/input/Keyboard.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <optional>

namespace {

// Returns the position to which a caret inside an emoji code has to move. Returns nullopt if the caret stays where it
// is: outside of codes, and when the nearer end of the code is the start of the text, unless an
// arrow key leads there.
std::optional<int> PlaceOutOfEmojiCode(std::u16string_view text, int caret, int lastCaret) {
    const auto token = EmojiToken::FindTokenAroundCaret(text, caret);
    if (!token)
        return std::nullopt;
    // An arrow key has moved the caret from one end of the code into it. The caret goes on to the other end: the nearer
    // one is where it came from.
    if (lastCaret == token->End && Keyboard::IsTyped(KeyCode::Left))
        return token->Start;
    if (lastCaret == token->Start && Keyboard::IsTyped(KeyCode::Right))
        return token->End;
    const int nearer = token->End - 1 - caret > caret - 1 - token->Start ? token->Start : token->End;
    return nearer == 0 ? std::nullopt : std::optional(nearer);
}

}  // namespace

std::string CaretPosRecorder::GetEmojiString(std::string_view text, std::string_view emojiCode) const {
    return std::string(text).insert(Utf16::ByteOf(text, std::max(caretPosition, 0)), emojiCode);
}

InputField* CaretPosRecorder::GetInputField() {
    if (!inputField)
        inputField = GetSceneObject().GetComponent<InputField>();
    return inputField.Get();
}

void CaretPosRecorder::OnStarted() {
    InputField* const field = GetInputField();
    if (!field)
        return;
    field->OnValueChanged.Add(this, &CaretPosRecorder::OnInputValueChanged);
    field->OnEndEdit.Add(this, &CaretPosRecorder::OnInputEnded);
}

void CaretPosRecorder::OnFrame() {
    InputField* const field = GetInputField();
    if (!field)
        return;
    const std::u16string text = Utf16::FromUtf8(field->GetText());
    textLength = static_cast<int>(text.size());
    if (textLength == 0)
        caretPosition = lastTextLength = 0;
    if (field->IsFocused()) {
        lastTextLength = textLength;
        if (const auto place = PlaceOutOfEmojiCode(text, field->CaretPosition(), caretPosition))
            field->HasSelection() ? field->SelectTo(*place) : field->SetCaretPosition(*place);
        caretPosition = field->CaretPosition();
    } else if (textLength > lastTextLength) {  // a script has inserted text at the caret
        caretPosition = std::min(caretPosition, lastTextLength) + textLength - lastTextLength;
        field->SetCaretPosition(caretPosition);
        lastTextLength = textLength;
    }
}

// The player may have ended the input by a touch on an emoji, whose script needs the caret's position at once.
void CaretPosRecorder::OnInputEnded(const std::string&) {
    const Ref<InputField> field(GetInputField());
    caretPosition = field->CaretPosition();
    lastTextLength = static_cast<int>(Utf16::Length(field->GetText()));
}

void CaretPosRecorder::OnInputValueChanged(const std::string& text) {
    if (m_IsFiltering)  // caused by SetText below, where the loop checks the new text
        return;
    const Restore filtering(m_IsFiltering, true);
    const Ref<CaretPosRecorder> self(this);
    const Ref<InputField> field(GetInputField());
    std::string shown = text;
    for (int round = 0; round < 10; ++round) {
        const Util::Results results = Util::CallMethod("Str", "DeleteInvalidChar", shown);
        if (!self || !field || !results || results->empty() || results->front().IsNil())
            return;
        const int behindCaret = static_cast<int>(Utf16::Length(shown)) - field->CaretPosition();
        field->SetText(results->front().TextForm());
        if (!field || field->GetText() == shown)
            return;
        shown = field->GetText();
        if (field->IsFocused())  // SetText may have moved the caret: the player goes on typing in the same place
            field->SetCaretPosition(static_cast<int>(Utf16::Length(shown)) - behindCaret);
    }
    Log::Warning("Str.DeleteInvalidChar finds something new in each text that it gives back.");
}

const Class<CaretPosRecorder> CaretPosRecorder::s_Class("CaretPosRecorder", [](Builder<CaretPosRecorder>& c) {
    c.Base<Behaviour>();
    c.Function("GetEmojiString", &CaretPosRecorder::GetEmojiString);
    c.Variable("caretPosition", &CaretPosRecorder::caretPosition);
});
