#include "client/ui/text/ReInputField.h"

#include "client/ui/text/EmojiToken.h"
#include "engine/object/Class.h"

#include <algorithm>

void ReInputField::EraseBackward() {
    if (IsReadOnly() || (!HasSelection() && Anchor() == 0))
        return;
    if (!HasSelection())
        WidenEraseRange();
    EraseSelection();
    SendValueChanged();
}

// Selects what Backspace is to erase.
void ReInputField::WidenEraseRange() {
    const int caret = Anchor();
    if (m_Units[caret - 1] == ']') {  // a code of any length, or a bracket that the player has typed
        const std::size_t start = m_Units.rfind('[', caret - 1);
        SelectTo(start == m_Units.npos ? caret - 1 : static_cast<int>(start));
    } else if (const auto token = EmojiToken::FindTokenAroundCaret(m_Units, caret)) {
        Select(token->End, token->Start);
    } else {
        SelectTo(caret - 1);  // one character: of a surrogate pair, both units
    }
}

// The Up key. From the end of the text, it leads to the start.
void ReInputField::StepUp(bool extend) {
    if (!extend && HasSelection())
        SetCaretPosition(std::min(Anchor(), CaretPosition()));
    CaretPosition() < Layout().VisibleCount() ? InputField::StepUp(extend) : MoveToStart(extend);
}

const Class<ReInputField> ReInputField::s_Class("ReInputField", [](Builder<ReInputField>& c) { c.Base<InputField>(); });
