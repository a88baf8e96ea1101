#pragma once

#include "engine/controls/Selectable.h"
#include "engine/input/Keyboard.h"
#include "engine/script/Event.h"
#include "engine/ui/Text.h"

#include <string>
#include <string_view>

class InputCaret;
class VertexBuffer;

enum class InputLineType : int {
    SingleLine = 0,
    MultiLineSubmit = 1,   // wraps; Return ends editing
    MultiLineNewLine = 2,  // wraps; Return begins a new line
};
enum class InputContent : int { Any = 0, Integer = 1, Decimal = 2, LettersAndDigits = 3 };

// A line or an area of text that the player edits. It is shown by a text component, which gets the part that fits.
//
// Positions are in UTF-16 code units of the text, never outside of it and never between two surrogates. The selection
// reaches from the anchor to the caret, which is the end that moves; both are the same when nothing is selected.
class InputField
    : public Selectable,
      public SelectHandler,
      public DeselectHandler,
      public UpdateSelectedHandler,
      public SubmitHandler,
      public DragHandler {
public:
    std::string GetText() const;
    // Setting a text leaves out characters that Content or LineType doesn't allow, and those beyond CharacterLimit. The
    // listeners are only called if the text changes.
    void SetText(std::string_view text);
    Event<std::string> OnValueChanged;  // with the new text
    Event<std::string> OnEndEdit;       // each time that editing ends, with the final text

    // Whether the field gets the keys. That begins when the field is selected or pressed, and ends when it loses the
    // selection, or with Escape or Return (unless Return begins a new line).
    bool IsFocused() const { return m_IsFocused; }
    void Activate();    // lets the player type, as a press on the field does
    void Deactivate();  // ends editing

    using Selectable::Select;
    int Anchor() const { return m_Anchor; }
    // How many UTF-16 code units of the text are before the caret. Setting it selects nothing.
    int CaretPosition() const { return m_CaretPosition; }
    bool HasSelection() const { return m_Anchor != m_CaretPosition; }
    void Select(int anchor, int caret);
    void SelectTo(int position) { Select(m_Anchor, position); }
    void SetCaretPosition(int position) { Select(position, position); }
    void SelectAll() { Select(0, Length()); }
    void MoveToStart(bool extend) { MoveTo(0, extend); }
    void MoveToEnd(bool extend) { MoveTo(Length(), extend); }

    // Replaces the selection with the characters that ReadOnly, Content, LineType and CharacterLimit allow. If they allow
    // none, nothing happens.
    void Insert(std::u16string_view units);
    void Insert(char16_t unit);  // takes a character's two surrogates in successive calls

    InputLineType LineType() const { return m_LineType; }
    void SetLineType(InputLineType type);
    bool IsMultiLine() const { return m_LineType != InputLineType::SingleLine; }
    InputContent Content() const { return m_Content; }  // which characters the field accepts
    void SetContent(InputContent content) { m_Content = content; }
    void SetPassword(bool on);
    bool IsReadOnly() const { return m_ReadOnly; }  // the player can select and copy the text, but not change it; scripts still can
    void SetReadOnly(bool on) { m_ReadOnly = on; }
    int CharacterLimit() const { return m_CharacterLimit; }  // in UTF-16 code units; 0: no limit
    void SetCharacterLimit(int units) { m_CharacterLimit = units; }

    Text* TextComponent() const { return m_TextComponent.Get(); }
    void SetTextComponent(Text* text);
    Graphic* Placeholder() const { return m_Placeholder.Get(); }  // shown while there is no text
    void SetPlaceholder(Graphic* placeholder);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnSelect(UiEvent& event) override;
    void OnDeselect(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    // Called once a frame while the field is selected. Handles the key events of this frame if IsFocused.
    void OnUpdateSelected(UiEvent& event) override;

protected:
    // Derived classes can override it to handle more keys. Returns false when the key ends editing.
    virtual bool HandleKey(const KeyEvent& event);
    virtual void EraseBackward();
    void EraseForward();
    void EraseSelection();  // without calling the listeners
    void Copy() const;
    void StepLeft(bool extend, bool byWord);
    void StepRight(bool extend, bool byWord);
    virtual void StepUp(bool extend);
    virtual void StepDown(bool extend);
    void MoveTo(int position, bool extend) { Select(extend ? m_Anchor : position, position); }
    int Length() const { return static_cast<int>(m_Units.size()); }

    // The text. Code that changes it directly has to call SetCaretPosition or Select(anchor, caret), which keep the positions inside
    // the text and update what is shown, and then SendValueChanged.
    std::u16string m_Units;
    void SendValueChanged();
    void UpdateLabel();
    // Set it while editing to discard all changes: when editing ends, the text is again what it was at the beginning.
    bool m_IsCanceled = false;

    // Whether the font has a glyph for the character.
    bool CanShow(char32_t character) const;
    // The lines of the whole text, as it was last shown.
    const TextGenerator& Layout() const { return m_Layout; }

private:
    friend class InputCaret;
    static const Class<InputField> s_Class;

    void TakeStoredText();
    void StoreText();
    bool Allows(char16_t unit, std::u16string_view before, std::u16string_view behind) const;
    void Append(std::u16string& text, std::u16string_view units, std::u16string_view behind) const;
    int Clamped(int position) const;
    void Type(char16_t unit);
    int LineOf(int position) const;
    int PlaceBelow(int start, int end) const;

    void FollowText(bool follow);
    void OnTextDirty();
    int ShownCaret() const;
    void ChooseLines(const std::u16string& shown, int caret, float height);
    void ChooseUnits(const std::u16string& shown, int caret, float width);
    const TextGenerator& ShownPart();
    int FromShown(int position) const;
    int PositionAt(const PointerEvent& event);
    void ShowCaret();
    void DrawCaret(VertexBuffer& mesh);

    int m_Anchor = 0, m_CaretPosition = 0;
    InputLineType m_LineType = InputLineType::SingleLine;
    InputContent m_Content = InputContent::Any;
    bool m_Password = false;  // shows a * in place of each character
    bool m_ReadOnly = false;
    int m_CharacterLimit = 0;
    std::string m_StoredText;
    Ref<Text> m_TextComponent;
    Ref<Graphic> m_Placeholder;
    Color m_SelectionColor{0.25f, 0.55f, 1, 0.4f};

    bool m_IsFocused = false;
    std::u16string m_UnitsBefore;  // the text when editing began
    char16_t m_FirstHalf = 0;      // the first surrogate of a character, while the second one is awaited
    bool m_IsShowing = false;
    TextGenerator m_Layout, m_Part;
    std::u16string m_LaidOut;
    bool m_IsLayoutStale = true;         // m_Layout has to be made anew, even if the text is the same
    int m_PartStart = 0, m_PartEnd = 0;  // what the text component shows
    int m_CompositionLength = 0;
    Ref<InputCaret> m_Caret;
};
