/*
 * Keeps the edited text in UTF-16 and shows the part of it that fits in a text component. Text
 * that is set or inserted passes the filter in Append; then Select clamps anchor and caret and
 * calls UpdateLabel, and the listeners are told last, when text, positions and label agree.
 * UpdateLabel lays out the whole text with the composition of the input method in it, chooses a
 * part around the caret and gives that to the text component. Pointer and caret code work on that
 * part, so they convert positions with m_PartStart.
 */
#include "engine/controls/InputField.h"

#include "engine/base/Restore.h"
#include "engine/base/Utf16.h"
#include "engine/controls/InputCaret.h"
#include "engine/controls/TellOfValue.h"
#include "engine/device/App.h"
#include "engine/events/PointerEvent.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/VertexBuffer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

bool IsDigit(char16_t unit) { return unit >= '0' && unit <= '9'; }

// Corners 0 and 2 are opposite ones, which is enough for the rectangle. Without a canvas the
// camera is null.
Rect ScreenAreaOf(const RectTransform& rect, const Canvas* canvas) {
    const Camera* const camera = canvas ? canvas->EventCamera() : nullptr;
    const auto corners = rect.WorldCorners();
    return Rect::FromCorners(RectTransform::WorldToScreenPoint(corners[0], camera), RectTransform::WorldToScreenPoint(corners[2], camera));
}

}  // namespace

// Text

std::string InputField::GetText() const { return Utf16::ToUtf8(m_Units); }

void InputField::SetText(std::string_view text) {
    std::u16string units;
    Append(units, Utf16::FromUtf8(text), {});
    // Compares the filtered text: setting "12a" on an Integer field that holds "12" ends here, and
    // no listener is called.
    if (units == m_Units)
        return;
    m_Units = std::move(units);
    // The old positions may lie outside of the new text: a caret at 5 moves to 3 when only 3 units
    // are left.
    Select(m_Anchor, m_CaretPosition);
    SendValueChanged();
}

void InputField::SendValueChanged() {
    // A copy, because a listener may change m_Units. The comparison tells whether the field still
    // holds the text that this call reports.
    const std::u16string units = m_Units;
    TellOfValue(OnValueChanged, GetText(), [&] { return m_Units == units; });
}

// Puts the allowed units between the text before and behind the selection. Append gets both sides,
// since the limit, the sign and the decimal point depend on the whole text.
void InputField::Insert(std::u16string_view units) {
    if (m_ReadOnly)
        return;
    // std::minmax returns references, so start and end are m_Anchor and m_CaretPosition
    // themselves. Use them before SetCaretPosition changes those.
    const auto [start, end] = std::minmax(m_Anchor, m_CaretPosition);
    const std::u16string behind = m_Units.substr(end);
    std::u16string text = m_Units.substr(0, start);
    Append(text, units, behind);
    const int caret = static_cast<int>(text.size());
    // Nothing was accepted, so the selection stays. Inserting an empty text therefore doesn't
    // erase it either.
    if (caret == start)
        return;
    text += behind;
    // Replacing a selected "a" with "a" moves the caret but is no change for the listeners.
    const bool isNew = text != m_Units;
    m_Units = std::move(text);
    SetCaretPosition(caret);
    if (isNew)
        SendValueChanged();
}

void InputField::Insert(char16_t unit) {
    // Takes the waiting half out in each call, so a first half that is followed by anything but
    // its second half is dropped. A second half on its own arrives as {0, unit}, and Append leaves
    // out both.
    const char16_t both[] = {std::exchange(m_FirstHalf, 0), unit};
    if (Utf16::IsFirstHalf(unit))
        m_FirstHalf = unit;
    else if (Utf16::IsSecondHalf(unit))
        Insert(std::u16string_view(both, 2));
    else
        Insert(std::u16string_view(&unit, 1));
}

void InputField::Append(std::u16string& text, std::u16string_view units, std::u16string_view behind) const {
    for (std::size_t length; !units.empty(); units.remove_prefix(length)) {
        // A surrogate pair is accepted or left out as a whole; a half without its partner is left
        // out.
        length = units.size() > 1 && Utf16::IsFirstHalf(units[0]) && Utf16::IsSecondHalf(units[1]) ? 2 : 1;
        if (!Allows(units[0], text, behind) || (length == 1 && Utf16::IsHalf(units[0])))
            continue;
        // Counts the text behind too: with a limit of 5, inserting "xyz" between "ab" and "c"
        // accepts x and y, since z would make 6. Stops here instead of trying the rest, so the
        // result has no gaps from the limit.
        if (m_CharacterLimit > 0 && text.size() + length + behind.size() > static_cast<std::size_t>(m_CharacterLimit))
            return;
        text += units.substr(0, length);
    }
}

// Judges a character by its first unit and by the text on both sides of the place where it would
// go.
bool InputField::Allows(char16_t unit, std::u16string_view before, std::u16string_view behind) const {
    if (unit == 0 || unit == '\r')
        return false;
    if (!IsMultiLine() && (unit == '\n' || unit == '\t'))
        return false;
    const bool isNumber = m_Content == InputContent::Integer || m_Content == InputContent::Decimal;
    // Nothing may go in front of a minus sign: a 5 typed at the start of "-3" is refused.
    if (isNumber && before.empty() && behind.starts_with(u'-'))
        return false;
    const bool isSign = unit == '-' && before.empty();
    const auto hasPoint = [](std::u16string_view part) { return part.find(u'.') != part.npos; };
    switch (m_Content) {
    case InputContent::Any: return true;
    case InputContent::Integer: return IsDigit(unit) || isSign;
    // One point in the whole text: "1.2.3" pasted into an empty field becomes "1.23".
    case InputContent::Decimal: return IsDigit(unit) || isSign || (unit == '.' && !hasPoint(before) && !hasPoint(behind));
    case InputContent::LettersAndDigits: return IsDigit(unit) || (unit >= 'A' && unit <= 'Z') || (unit >= 'a' && unit <= 'z');
    }
    // Reached with a value outside of the enumeration, which then accepts what passed the tests
    // above.
    return true;
}

bool InputField::CanShow(char32_t character) const {
    return m_TextComponent && m_TextComponent->GetFont() && m_TextComponent->GetFont()->HasGlyph(character);
}

// Selection

int InputField::Clamped(int position) const {
    position = Math::Clamp(position, 0, Length());
    // A position between two surrogates moves to the front of their character.
    return Utf16::IsInside(m_Units, position) ? position - 1 : position;
}

// Changes of m_Units must come before this call, because both positions are clamped to the current
// text.
void InputField::Select(int anchor, int caret) {
    m_Anchor = Clamped(anchor);
    m_CaretPosition = Clamped(caret);
    UpdateLabel();
}

// Editing

void InputField::Activate() {
    if (m_IsFocused || !CanBeSelected())
        return;
    Selectable::Select();  // keys go to the selected control; OnSelect calls this function again
    if (m_IsFocused)
        return;
    m_IsFocused = true;
    m_IsCanceled = false;
    // What Escape goes back to. It is taken once per editing session, which is why the test above
    // must stop the outer call after OnSelect has done the work.
    m_UnitsBefore = m_Units;
    m_FirstHalf = 0;
    // A read-only field gets the focus for selecting and copying, but starts no text input.
    if (!m_ReadOnly)
        Keyboard::BeginText(ScreenAreaOf(RectTransform::OfOrMake(GetSceneObject()), GetSceneObject().GetComponentInParent<Canvas>(true)));
    UpdateLabel();
}

// Inserts the open composition while the field still counts as focused, then drops the focus, and
// only then reports the end. Insert calls listeners, which may call this function again; the
// exchange below lets just one of these calls go on, so OnEndEdit is sent once.
void InputField::Deactivate() {
    if (!m_IsFocused)
        return;
    const std::string composition = Keyboard::TakeComposition();
    Keyboard::EndText();
    if (!m_IsCanceled)
        Insert(Utf16::FromUtf8(composition));  // the player sees it in the text already
    if (!std::exchange(m_IsFocused, false))  // a listener has already ended editing
        return;
    const bool goesBack = m_IsCanceled && m_Units != m_UnitsBefore;
    if (goesBack)
        m_Units = m_UnitsBefore;
    // Clamps the caret to a restored text. As the field is no longer focused, UpdateLabel also
    // hides the caret and shows the text from its beginning.
    SetCaretPosition(m_CaretPosition);
    // Listeners were told of the edits, so they also have to hear that the old text is back. This
    // comes before OnEndEdit, which reports the final text.
    if (goesBack)
        SendValueChanged();
    OnEndEdit(GetText());
}

void InputField::OnEnabled() {
    Selectable::OnEnabled();
    FollowText(true);
    // The field doesn't hear of changes to the text component while it is disabled, so the layout
    // counts as stale.
    OnTextDirty();
}

void InputField::OnDisabled() {
    FollowText(false);
    Selectable::OnDisabled();
    if (!App::IsQuitting())  // no OnEndEdit while the program quits
        Deactivate();
}

void InputField::OnSelect(UiEvent&) { Activate(); }
void InputField::OnDeselect(UiEvent&) { Deactivate(); }
void InputField::OnSubmit(UiEvent&) { Activate(); }

void InputField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (event.Button != PointerButton::Left)
        return;
    Activate();
    if (m_IsFocused)
        Insert(Utf16::FromUtf8(Keyboard::TakeComposition()));  // else the composition would move with the caret
    // Tested again, because the Insert above calls listeners and one of them may end editing.
    // PositionAt has to come after it, as it reads the label that Insert has updated.
    if (m_IsFocused)
        SetCaretPosition(PositionAt(event));
}

void InputField::OnDrag(PointerEvent& event) {
    if (!m_IsFocused || event.Button != PointerButton::Left || !m_TextComponent)
        return;
    // Ignores short drags: a finger trembles while it taps, and the next key would replace the letters that this had selected.
    const float letter = static_cast<float>(m_TextComponent->FontSize()) * m_TextComponent->PixelsPerUnit() / 2;
    // The limit is half the font size in pixels: 20 pixels for size 20 at 2 pixels per unit. Once
    // something is selected, shorter distances count too, so the player can shrink the selection
    // again.
    if (HasSelection() || (event.Position - event.PressPosition).Length() >= letter)
        SelectTo(PositionAt(event));
}

// What is shown

void InputField::SetTextComponent(Text* text) {
    if (m_TextComponent.Get() == text)
        return;
    // Has to come before the assignment, since FollowText works on the current component and would
    // leave the old one subscribed.
    FollowText(false);
    m_TextComponent = text;
    FollowText(IsActiveAndEnabled());
    OnTextDirty();
}

void InputField::SetPlaceholder(Graphic* placeholder) {
    m_Placeholder = placeholder;
    UpdateLabel();
}

void InputField::SetLineType(InputLineType type) {
    m_LineType = type;
    UpdateLabel();
}

void InputField::SetPassword(bool on) {
    m_Password = on;
    UpdateLabel();
}

void InputField::FollowText(bool follow) {
    if (!m_TextComponent)
        return;
    if (follow)
        m_TextComponent->OnVerticesDirty.Add(this, &InputField::OnTextDirty);
    else
        m_TextComponent->OnVerticesDirty.Remove(this, &InputField::OnTextDirty);
}

// When the text component's look or size changes, another part of the text fits into it.
void InputField::OnTextDirty() {
    m_IsLayoutStale = true;
    UpdateLabel();
}

void InputField::UpdateLabel() {
    Text* const text = m_TextComponent.Get();
    // The setters below can make the text component report dirty vertices, which leads back here
    // through OnTextDirty. The flag ends that recursion.
    if (!text || m_IsShowing)
        return;
    const Restore showing(m_IsShowing, true);
    std::u16string shown = m_Units;
    const std::u16string composition = m_IsFocused ? Utf16::FromUtf8(Keyboard::Composition()) : std::u16string();
    m_CompositionLength = static_cast<int>(composition.size());
    if (m_CompositionLength > 0) {  // shown in place of the selection, which it will replace
        const auto [start, end] = std::minmax(m_Anchor, m_CaretPosition);
        // With "cd" selected in "abcde", the composition "xy" shows "abxye". m_Units keeps "abcde"
        // until the composition is inserted.
        shown.replace(start, end - start, composition);
    }
    // One * per UTF-16 unit, not per character, so positions in the shown text keep matching those
    // in m_Units.
    if (m_Password)
        shown.assign(shown.size(), u'*');

    // What players type is no markup, and the field itself decides what fits.
    text->SetRichText(false);
    text->SetBestFit(false);
    text->SetSideways(IsMultiLine() ? HorizontalOverflow::Wrap : HorizontalOverflow::Overflow);
    text->SetDownwards(VerticalOverflow::Overflow);
    const Vector2 size = text->GetRectTransform().Size();
    // When only the caret has moved, the layout stays as it is.
    if (m_IsLayoutStale || shown != m_LaidOut)
        m_Layout.Generate(Utf16::ToUtf8(shown), text->SettingsFor(size));
    m_LaidOut = shown;
    // Without focus the part is chosen as if the caret were at 0, which scrolls back to the
    // beginning.
    const int caret = m_IsFocused ? ShownCaret() : 0;
    // The layout is in pixels, the rectangle in units: 50 units at 2 pixels per unit give 100
    // pixels of room.
    if (IsMultiLine())
        ChooseLines(shown, caret, size.y * text->PixelsPerUnit());
    else
        ChooseUnits(shown, caret, size.x * text->PixelsPerUnit());
    text->SetText(Utf16::ToUtf8(std::u16string_view(shown).substr(m_PartStart, m_PartEnd - m_PartStart)));
    // Cleared after SetText, because a nested OnTextDirty may have set it although the layout is
    // fresh.
    m_IsLayoutStale = false;
    // Tests the shown text, so a composition hides the placeholder before anything is inserted.
    if (m_Placeholder)
        m_Placeholder->SetEnabled(shown.empty());
    ShowCaret();
}

// The caret's place in the shown text: behind the composition of the input method, if there is one.
int InputField::ShownCaret() const {
    // With 2 to 4 selected and a composition of 3 units, the caret is shown at 5.
    return m_CompositionLength > 0 ? std::min(m_Anchor, m_CaretPosition) + m_CompositionLength : m_CaretPosition;
}

// Chooses the lines to show: those that were shown before, moved just so far that the caret is in view and no room is wasted.
void InputField::ChooseLines(const std::u16string& shown, int caret, float height) {
    const std::vector<TextGenerator::Line>& lines = m_Layout.Lines();
    // Heights grow upwards, so Top is the larger value. The half pixel keeps rounding from pushing
    // out a line that just fits.
    const auto fits = [&](int first, int last) { return lines[first].Top - lines[last].Bottom <= height + 0.5f; };

    const int last = static_cast<int>(lines.size()) - 1, line = LineOf(caret);
    int first = std::min(LineOf(m_PartStart), line);
    while (first < line && !fits(first, line))
        ++first;
    // Scrolls up when all lines to the last one fit with room to spare, as after erasing lines at
    // the end.
    while (first > 0 && fits(first - 1, last))
        --first;
    int end = first;
    while (end < last && fits(first, end + 1))
        ++end;
    m_PartStart = lines[first].Start;
    m_PartEnd = end < last ? lines[end + 1].Start : static_cast<int>(shown.size());
    // A line break at the end would begin one more line.
    if (end < last && m_PartEnd > m_PartStart && shown[m_PartEnd - 1] == '\n')
        --m_PartEnd;
}

// Like ChooseLines, but for the characters of a single line.
void InputField::ChooseUnits(const std::u16string& shown, int caret, float width) {
    const int length = static_cast<int>(shown.size());
    const std::vector<float>& carets = m_Layout.CaretPositions();
    const auto fits = [&](int start, int end) { return carets[end] - carets[start] <= width + 0.5f; };

    int start = std::min(m_PartStart, caret);
    // With carets 10 pixels apart, room for 30, the caret at 7 and a part that began at 2, the
    // part now begins at 4.
    while (start < caret && !fits(start, caret))
        ++start;
    // Fills free room on the right after erasing: if the text now ends at 5 and the part began at
    // 4, it begins at 2.
    while (start > 0 && fits(start - 1, length))
        --start;
    int end = std::max(start, caret);
    while (end < length && fits(start, end + 1))
        ++end;
    while (start > 0 && start < caret && carets[start + 1] == carets[start])  // a combining mark whose letter isn't in view
        ++start;
    // This and the next step keep a surrogate pair from being cut at either end of the part, which
    // could not be converted to UTF-8 as a character.
    if (start < length && Utf16::IsSecondHalf(shown[start]))
        ++start;
    if (end < length && end > start && Utf16::IsSecondHalf(shown[end]))
        --end;
    m_PartStart = start;
    m_PartEnd = end;
}

// Returns a layout whose positions count from m_PartStart. If the whole text is shown, that is
// m_Layout, as m_PartStart is 0 then; else the part is laid out anew. Callers must have checked
// that there is a text component.
const TextGenerator& InputField::ShownPart() {
    if (m_PartEnd - m_PartStart == static_cast<int>(m_LaidOut.size()))
        return m_Layout;
    m_Part.Generate(m_TextComponent->GetText(), m_TextComponent->SettingsFor(m_TextComponent->GetRectTransform().Size()));
    return m_Part;
}

// Finds the line first, then the nearest caret place in it. Without a text component or a point on
// its plane, the caret stays where it is.
int InputField::PositionAt(const PointerEvent& event) {
    if (!m_TextComponent)
        return m_CaretPosition;
    const auto point = m_TextComponent->GetRectTransform().ScreenToLocalPoint(event.Position, event.PressCamera.Get());
    if (!point)
        return m_CaretPosition;
    const Vector2 pixel = *point * m_TextComponent->PixelsPerUnit();
    const TextGenerator& part = ShownPart();
    int line = 0;
    // A point above the text ends up in the first line, one below it in the last.
    while (line + 1 < part.LineCount() && pixel.y < part.Lines()[line].Bottom)
        ++line;
    const int start = part.Lines()[line].Start;
    // Stops one short of the next line's start, so a press far to the right stays in its line:
    // with lines starting at 0 and 6, the first one offers 0 to 5.
    const int end = line + 1 < part.LineCount() ? part.Lines()[line + 1].Start - 1 : part.VisibleCount();
    int nearest = start;
    for (int i = start; i <= end; ++i)
        if (!Utf16::IsInside(m_LaidOut, m_PartStart + i) &&
            std::abs(part.CaretPositions()[i] - pixel.x) < std::abs(part.CaretPositions()[nearest] - pixel.x))
            nearest = i;
    return FromShown(m_PartStart + nearest);
}

// Converts a position in the shown text to one in m_Units, which doesn't contain the composition of the input method yet.
int InputField::FromShown(int position) const {
    const auto [start, end] = std::minmax(m_Anchor, m_CaretPosition);
    if (m_CompositionLength == 0 || position <= start)
        return position;
    // With 2 to 4 selected and a composition of 3 units, shown position 6 becomes 5. Position 3,
    // inside the composition, becomes 2, the start of the selection.
    return std::max(position - m_CompositionLength + end - start, start);
}

// Caret

void InputField::ShowCaret() {
    if (!m_IsFocused) {
        if (m_Caret)
            m_Caret->SetEnabled(false);
        return;
    }
    RectTransform& text = m_TextComponent->GetRectTransform();
    // Made when the field is first focused, then only switched on and off.
    if (!m_Caret) {
        SceneObject* const object = SceneObject::Create("Caret");
        object->SetParent(&text.GetSceneObject(), false);
        object->SetLayer(text.GetSceneObject().Layer());
        m_Caret = object->AddComponent<InputCaret>();
        // Presses have to reach the field, not the caret that lies over its text.
        m_Caret->SetRaycastTarget(false);
    }
    RectTransform& rect = m_Caret->GetRectTransform();
    // Covers the text's rectangle exactly and shares its pivot, so both have the same local
    // coordinates and DrawCaret can use the layout's positions as they are.
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetPivot(text.Pivot());
    rect.SetAnchoredPosition({});
    rect.SetSizeDelta({});
    m_Caret->SetEnabled(true);
    m_Caret->Follow(*this);
}

void InputField::DrawCaret(VertexBuffer& mesh) {
    if (!m_TextComponent || !m_IsFocused)
        return;
    const TextGenerator& part = ShownPart();
    const float scale = m_TextComponent->PixelsPerUnit();
    const auto add = [&mesh, scale](float left, float bottom, float right, float top, const Color& color) {
        Vertex corners[4];
        const Vector2 places[] = {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
        for (int i = 0; i < 4; ++i) {
            corners[i].Position = places[i] / scale;
            corners[i].Color = color;
        }
        mesh.AddQuad(corners);
    };
    const std::vector<float>& carets = part.CaretPositions();
    // A composition is shown in place of the selection, so there is only a caret to draw then.
    const bool showsSelection = HasSelection() && m_CompositionLength == 0;
    // Cuts off what lies outside of the part: if it shows 10 to 20, a selection from 5 to 15
    // becomes 0 to 5.
    const auto inPart = [&](int position) { return Math::Clamp(position - m_PartStart, 0, part.VisibleCount()); };
    const int start = inPart(showsSelection ? std::min(m_Anchor, m_CaretPosition) : ShownCaret());
    const int end = inPart(showsSelection ? std::max(m_Anchor, m_CaretPosition) : ShownCaret());
    const float edge = m_TextComponent->GetRectTransform().GetRect().Right() * scale;
    for (int i = 0; i < part.LineCount(); ++i) {
        const TextGenerator::Line& line = part.Lines()[i];
        const bool isLast = i + 1 == part.LineCount();
        // One more than the count for the last line, so that a caret behind the last character
        // still belongs to it.
        const int next = isLast ? part.VisibleCount() + 1 : part.Lines()[i + 1].Start;
        if (!showsSelection) {
            // Exactly one line matches, since each ends where the next starts. The caret is a
            // whole number of pixels wide, at least one: 2 at a scale of 1, and 3 at a scale of 2.
            if (start >= line.Start && start < next)
                add(carets[start] - 1, line.Bottom, carets[start] - 1 + std::max(1.0f, std::round(1.5f * scale)), line.Top,
                    m_TextComponent->GetColor());
        } else if (start < next && end > line.Start) {
            // Where the selection goes on in the next line, it reaches up to the right edge.
            add(carets[std::max(start, line.Start)], line.Bottom, end < next ? carets[end] : edge, line.Top, m_SelectionColor);
        }
    }
}

// Reading takes the stored text as it is, without the filter in Append and without calling
// listeners. m_StoredText is only brought up to date before writing; in between, m_Units is the
// text.
void InputField::TakeStoredText() { m_Units = Utf16::FromUtf8(m_StoredText); }
void InputField::StoreText() { m_StoredText = GetText(); }

namespace {
const Class<InputLineType> s_LineTypeClass("InputLineType");
const Class<InputContent> s_ContentClass("InputContent");
}  // namespace

const Class<InputField> InputField::s_Class("InputField", [](Builder<InputField>& c) {
    c.Base<Selectable>();
    c.Field("Text", &InputField::m_StoredText, &InputField::GetText, &InputField::SetText);
    // Shows the part of the text that fits. The field sets its RichText, BestFit, Sideways and Downwards.
    c.Field("TextComponent", &InputField::m_TextComponent, &InputField::SetTextComponent);
    c.Field("Placeholder", &InputField::m_Placeholder, &InputField::SetPlaceholder);
    c.Field("LineType", &InputField::m_LineType, &InputField::SetLineType);
    c.Saved("Content", &InputField::m_Content);
    c.Field("Password", &InputField::m_Password, &InputField::SetPassword);
    c.Field("ReadOnly", &InputField::m_ReadOnly, &InputField::SetReadOnly);
    c.Field("CharacterLimit", &InputField::m_CharacterLimit, &InputField::SetCharacterLimit);
    c.Saved("SelectionColor", &InputField::m_SelectionColor);
    c.Field("OnValueChanged", &InputField::OnValueChanged);
    c.Field("OnEndEdit", &InputField::OnEndEdit);
    c.AfterRead<&InputField::TakeStoredText>();
    c.BeforeWrite<&InputField::StoreText>();
    c.Property("IsFocused", &InputField::IsFocused);
    c.Property("CaretPosition", &InputField::CaretPosition, &InputField::SetCaretPosition);
    c.Function("Activate", &InputField::Activate);
    c.Function("Deactivate", &InputField::Deactivate);
});
