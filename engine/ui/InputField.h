#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/input/Keyboard.h"
#include "engine/script/Event.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"

#include <string>
#include <string_view>

enum class InputLineType : int {
    SingleLine = 0,
    MultiLineSubmit = 1,   // wraps; Return ends editing
    MultiLineNewLine = 2,  // wraps; Return begins a new line
};
enum class InputContent : int { Any = 0, Integer = 1, Decimal = 2, LettersAndDigits = 3 };

// A line or an area of text that the player edits.
//
// Positions are in UTF-16 units of its text and always clamped to it. The selection reaches from the anchor to the focus,
// which is the end that moves; both are the same when nothing is selected, and then are the caret. Classes below may handle
// the keys themselves (OnUpdateSelected) and end editing with a cancel.
class InputField : public Selectable,
                   public SelectedByPress,
                   public SelectHandler,
                   public DeselectHandler,
                   public UpdateSelectedHandler,
                   public SubmitHandler,
                   public PointerClickHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler {
public:
    std::string GetText() const;
    // Not checked against content, limit or read-only. An equal text changes nothing, and nobody is told.
    void SetText(std::string_view text);
    Event<std::string> OnValueChanged;  // with the new text
    Event<std::string> OnEndEdit;       // once for each time of editing, with the final text

    // Has the keys. Ends with Return where that submits, Escape, and when something else is selected.
    bool IsFocused() const { return m_IsFocused; }
    void Activate();
    void Deactivate();

    int CaretPosition() const { return Focus(); }
    void SetCaretPosition(int position);
    int Anchor() const;
    int Focus() const;
    void SetAnchor(int position);
    void SetFocus(int position);
    bool HasSelection() const { return Anchor() != Focus(); }

    void SelectAll();
    void MoveToStart(bool extend);
    void MoveToEnd(bool extend);
    // In place of the selection. As far as read-only, content and limit allow.
    void Insert(char16_t unit);
    void Insert(std::u16string_view units);

    InputLineType LineType() const { return m_LineType; }
    void SetLineType(InputLineType type);
    bool IsMultiLine() const { return m_LineType != InputLineType::SingleLine; }
    InputContent Content() const { return m_Content; }
    void SetContent(InputContent content) { m_Content = content; }
    bool IsPassword() const { return m_Password; }
    void SetPassword(bool on);
    bool IsReadOnly() const { return m_ReadOnly; }
    void SetReadOnly(bool on) { m_ReadOnly = on; }
    int CharacterLimit() const { return m_CharacterLimit; }  // 0: none
    void SetCharacterLimit(int units);

    Text* TextComponent() const { return m_TextComponent.Get(); }
    void SetTextComponent(Text* text);
    Graphic* Placeholder() const { return m_Placeholder.Get(); }  // shown while the text is empty
    void SetPlaceholder(Graphic* placeholder);

    // Once a frame while selected: reads the key queue.
    void OnUpdateSelected(UiEvent& event) override;

protected:
    // What classes below may read and write directly. After a write to the text: SendValueChanged and UpdateLabel.
    std::u16string m_Units;
    int m_Anchor = 0, m_Focus = 0;
    // Set while editing: the text goes back to what it was at the beginning. Cleared when editing begins.
    bool m_IsCanceled = false;

    void SendValueChanged();
    // Shows text, composition, caret and selection as they are now.
    void UpdateLabel();
    // Whether the font can show a character that was typed.
    bool CanShow(char16_t unit) const;

    // The layout of the whole text, as it was last shown.
    const std::vector<TextGenerator::Line>& Lines() const;
    const std::vector<float>& CaretPositions() const;
    int VisibleCount() const;

private:
    static const Class<InputField> s_Class;

    bool m_IsFocused = false;
    InputLineType m_LineType = InputLineType::SingleLine;
    InputContent m_Content = InputContent::Any;
    bool m_Password = false;
    bool m_ReadOnly = false;
    int m_CharacterLimit = 0;
    Ref<Text> m_TextComponent;
    Ref<Graphic> m_Placeholder;
};
