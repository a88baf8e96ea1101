/*
 * Turns the key events of a focused field into edits and caret steps. OnUpdateSelected takes the
 * waiting events and passes key presses to HandleKey; keys without a function of their own go on
 * to Type, which hands what the font can show to Insert. Steps compute a target that may lie
 * outside of the text and leave it to Select to clamp it. Up and Down read the lines of m_Layout,
 * so they depend on UpdateLabel having run since the text last changed.
 */
#include "engine/base/Utf16.h"
#include "engine/controls/InputField.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/Clipboard.h"

#include <algorithm>
#include <utility>

namespace {

// Characters that end a word, for steps by whole words.
constexpr std::u16string_view WordSeparators = u" .,";

// Return the position one character before or behind `position`, even if that is outside of the text.
int Before(std::u16string_view units, int position) { return position - (Utf16::IsInside(units, position - 1) ? 2 : 1); }
// With a surrogate pair at 3 and 4, this goes from 3 to 5, and Before goes from 5 to 3.
int Behind(std::u16string_view units, int position) { return position + (Utf16::IsInside(units, position + 1) ? 2 : 1); }

}  // namespace

void InputField::OnUpdateSelected(UiEvent& event) {
    if (!m_IsFocused)
        return;
    bool isChanged = false;
    // A listener may end editing.
    while (m_IsFocused) {
        const auto key = Keyboard::TakeEvent();
        if (!key)
            break;
        if (key->Kind == KeyEvent::What::KeyDown) {
            isChanged = true;
            // This clears m_IsFocused, so the loop ends and later events are not taken here.
            if (!HandleKey(*key))
                Deactivate();
        } else if (key->Kind == KeyEvent::What::Command && key->CommandName == "SelectAll") {
            SelectAll();
        }
    }
    // Also restarts the blinking after a key that changed nothing, as UpdateLabel makes the caret
    // follow anew.
    if (isChanged)
        UpdateLabel();
    event.IsUsed = true;
}

bool InputField::HandleKey(const KeyEvent& event) {
    // With Shift or Alt held, the letters below are no shortcuts and go to Type. Left and Right
    // use hasShortcut instead, so that Shift can extend the selection by words.
    const bool hasShortcut = event.HasShortcutKey(), isShortcut = hasShortcut && !event.Shift && !event.Alt;
    switch (event.Key) {
    case KeyCode::Backspace: EraseBackward(); return true;
    case KeyCode::Delete: EraseForward(); return true;
    case KeyCode::Home: MoveToStart(event.Shift); return true;
    case KeyCode::End: MoveToEnd(event.Shift); return true;
    case KeyCode::Left: StepLeft(event.Shift, hasShortcut); return true;
    case KeyCode::Right: StepRight(event.Shift, hasShortcut); return true;
    case KeyCode::Up: StepUp(event.Shift); return true;
    case KeyCode::Down: StepDown(event.Shift); return true;
    // Only marks the session; Deactivate, which the caller runs on false, puts the old text back.
    case KeyCode::Escape: m_IsCanceled = true; return false;
    case KeyCode::Return:
    case KeyCode::KeypadEnter:
        if (m_LineType != InputLineType::MultiLineNewLine)
            return false;
        break;
    case KeyCode::A:
        if (!isShortcut)
            break;
        SelectAll();
        return true;
    case KeyCode::C:
        if (!isShortcut)
            break;
        Copy();
        return true;
    case KeyCode::V:
        if (!isShortcut)
            break;
        Insert(Utf16::FromUtf8(Clipboard::Text()));
        return true;
    case KeyCode::X:
        if (!isShortcut)
            break;
        Copy();
        // In a read-only field, cutting just copies. EraseSelection is silent, so the listeners
        // are told here.
        if (!m_ReadOnly) {
            EraseSelection();
            SendValueChanged();
        }
        return true;
    default: break;
    }
    Type(event.Character);
    return true;
}

void InputField::Type(char16_t unit) {
    if (unit == 3 || (unit == '\r' && IsMultiLine()))  // control codes that some systems send for Enter and Return
        unit = '\n';
    // The font can only be asked about a whole character, so a second half is joined with the
    // first one that Insert has kept.
    const char32_t character = m_FirstHalf && Utf16::IsSecondHalf(unit) ? Utf16::Joined(m_FirstHalf, unit) : unit;
    // A first half can't be looked up yet and goes to Insert to wait. Tab and line break need no
    // glyph; Allows decides about them. When a character is refused, the waiting half is dropped
    // with it.
    if (Utf16::IsFirstHalf(unit) || unit == '\t' || unit == '\n' || (unit != 127 && unit != 0 && CanShow(character)))
        Insert(unit);
    else
        m_FirstHalf = 0;
}

// Erasing

void InputField::EraseSelection() {
    // Doesn't look at m_ReadOnly: whoever calls this has to.
    const auto [start, end] = std::minmax(m_Anchor, m_CaretPosition);
    m_Units.erase(start, end - start);
    SetCaretPosition(start);
}

void InputField::EraseBackward() {
    if (m_ReadOnly || (!HasSelection() && m_Anchor == 0))
        return;
    // Selects the character before the caret, so that one way of erasing serves both cases. Set
    // directly, because Select would update the label for a state that nobody should see.
    if (!HasSelection())
        m_Anchor = Before(m_Units, m_Anchor);
    EraseSelection();
    SendValueChanged();
}

void InputField::EraseForward() {
    if (m_ReadOnly || (!HasSelection() && m_Anchor == Length()))
        return;
    if (!HasSelection())
        m_CaretPosition = Behind(m_Units, m_CaretPosition);
    EraseSelection();
    SendValueChanged();
}

void InputField::Copy() const {
    const auto [start, end] = std::minmax(m_Anchor, m_CaretPosition);
    Clipboard::SetText(m_Password ? "" : Utf16::ToUtf8(std::u16string_view(m_Units).substr(start, end - start)));
}

// Steps

void InputField::StepLeft(bool extend, bool byWord) {
    // Without Shift, the first step only drops the selection and goes to its left end.
    if (HasSelection() && !extend)
        return SetCaretPosition(std::min(m_Anchor, m_CaretPosition));
    int target = Before(m_Units, m_CaretPosition);
    if (byWord) {
        // Goes behind the last separator, without counting one that stands right before the caret.
        const std::size_t separator = m_CaretPosition < 2 ? m_Units.npos : m_Units.find_last_of(WordSeparators, m_CaretPosition - 2);
        // In "one two" the caret goes from 7 to 4, behind the space, and from there to 0.
        target = separator == m_Units.npos ? 0 : static_cast<int>(separator) + 1;
    }
    MoveTo(target, extend);
}

void InputField::StepRight(bool extend, bool byWord) {
    if (HasSelection() && !extend)
        return SetCaretPosition(std::max(m_Anchor, m_CaretPosition));
    int target = Behind(m_Units, m_CaretPosition);
    if (byWord) {
        // Starts one unit further on, so a separator right behind the caret doesn't count: in "a,
        // b" the caret goes from 1 to 3.
        const std::size_t separator = m_Units.find_first_of(WordSeparators, m_CaretPosition + 1);
        target = separator == m_Units.npos ? Length() : static_cast<int>(separator) + 1;
    }
    MoveTo(target, extend);
}

int InputField::LineOf(int position) const {
    const std::vector<TextGenerator::Line>& lines = m_Layout.Lines();
    const auto behind = std::ranges::upper_bound(lines, position, {}, &TextGenerator::Line::Start);
    return std::max(static_cast<int>(behind - lines.begin()) - 1, 0);
}

// Returns the first position from `start` on that isn't left of the caret, but `end` at the latest.
int InputField::PlaceBelow(int start, int end) const {
    const std::vector<float>& carets = m_Layout.CaretPositions();
    const int last = static_cast<int>(carets.size()) - 1;  // a listener may have made the text longer since the layout was made
    end = std::min(end, last);
    int place = start;
    // With the caret at x 25 and places at 0, 10, 20 and 30, this stops at the one at 30.
    while (place < end && carets[place] < carets[std::min(m_CaretPosition, last)])
        ++place;
    return Utf16::IsInside(m_Units, place) && place < end ? place + 1 : place;
}

void InputField::StepUp(bool extend) {
    // Unlike StepLeft, this goes on from the selection's upper end to the line above.
    if (HasSelection() && !extend)
        SetCaretPosition(std::min(m_Anchor, m_CaretPosition));
    const int line = IsMultiLine() ? LineOf(m_CaretPosition) : 0;
    const auto& lines = m_Layout.Lines();
    // From the first line, or in a single-line field, Up goes to the start of the text. Otherwise
    // the last place allowed is one before the caret's own line, so the caret can't stay in it.
    MoveTo(line == 0 ? 0 : PlaceBelow(lines[line - 1].Start, lines[line].Start - 1), extend);
}

void InputField::StepDown(bool extend) {
    if (HasSelection() && !extend)
        SetCaretPosition(std::max(m_Anchor, m_CaretPosition));
    const int length = static_cast<int>(m_Units.size());
    const int line = IsMultiLine() ? LineOf(m_CaretPosition) : 0, last = IsMultiLine() ? m_Layout.LineCount() - 1 : 0;
    const auto& lines = m_Layout.Lines();
    // The target line ends one before the line after it, or at the end of the text if it is the
    // last line.
    const int end = line + 1 < last ? lines[line + 2].Start - 1 : length;
    MoveTo(line >= last ? length : PlaceBelow(lines[line + 1].Start, end), extend);
}
