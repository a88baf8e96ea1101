/*
 * Drives an input field with fed keys, text, input method compositions and taps, and checks its
 * text, its selection and what it reports. The fixture collects the reports in Changes and Ends.
 * Most tests bring the field into a known state with Edit, feed input, run frames and compare.
 * Positions in the field count UTF-16 code units, while GetText returns UTF-8. The last test feeds
 * random input to the field and to a simple editor written here, and expects the same from both.
 */
#include "engine/controls/InputField.h"

#include "engine/base/Random.h"
#include "engine/base/Utf16.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/events/EventSystem.h"
#include "engine/input/Clipboard.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class InputField_ : public UiTest {
protected:
    InputField_() {
        Events = AddEvents();
        Field = AddField({0, 0}, {300, 40});
        // These listeners are added first, so they record a text before listeners that the tests
        // add can change it.
        Field->OnValueChanged.Add([this](const std::string& text) { Changes.push_back(text); });
        Field->OnEndEdit.Add([this](const std::string& text) { Ends.push_back(text); });
        Loop.Run();
    }

    // The text is 20 units narrower than the field. In the field of 300 units it starts at -140
    // from the middle, so a tap at -139 is just before the first letter shown.
    InputField* AddField(Vector2 position, Vector2 size) {
        Image* back = Add<Image>("field", position, size);
        Text* text = Add<Text>("text", {}, {size.x - 20, size.y - 8}, &back->GetRectTransform());
        text->SetFontSize(20);
        text->SetColor({0.1f, 0.1f, 0.1f});
        auto* field = back->GetSceneObject().AddComponent<InputField>();
        field->SetTextComponent(text);
        return field;
    }

    // The argument with brings the modifiers, and its key is overwritten. Press and release are
    // fed before the same frame.
    void Press(KeyCode key, KeyEvent with = {}) {
        with.Key = key;
        InputFeed::Key(with);
        with.Kind = KeyEvent::What::KeyUp;
        InputFeed::Key(with);
        Loop.Run();
    }
    void Type(std::string_view text) {
        InputFeed::Text(text);
        Loop.Run();
    }
    void Tap(Vector2 fromMiddle) {
        InputFeed::FingerDown(1, Middle + fromMiddle);
        InputFeed::FingerUp(1);
        Loop.Run();
        Loop.Run();
    }
    // Sets the text before the field is selected, so this is the text that Escape gives back. The
    // base class has to be named, because the field's own Select, which takes an anchor and a
    // caret, hides the other one. The caret position 1000 is clamped to the end of the text.
    // Changes is cleared last, since SetText reports, too. Ends is kept.
    void Edit(std::string_view text, int caret = -1) {
        Field->SetText(text);
        Field->Selectable::Select();
        Field->SetCaretPosition(caret < 0 ? 1000 : caret);
        Changes.clear();
    }

    FrameLoop Loop;
    EventSystem* Events;
    InputField* Field;
    std::vector<std::string> Changes, Ends;
    const KeyEvent Control{.Control = true}, Shift{.Shift = true}, ControlShift{.Shift = true, .Control = true};
};

}  // namespace

TEST_F(InputField_, TakesWhatIsTypedBetweenATapAndReturn) {
    Type("too early");
    Tap({0, 0});
    ASSERT_TRUE(Field->IsFocused());
    EXPECT_TRUE(Keyboard::TextArea());
    // The text comes in one piece, but the field reports it character by character, as the check
    // of Changes below shows.
    Type("你好 b");
    // A field of one line takes none of these control characters, not even the line break.
    Type("\t\n\x7F");
    Type("\xF0\x9F\x98\x80");  // an emoji, for which the font has no glyph
    EXPECT_EQ(Field->GetText(), "你好 b");
    EXPECT_THAT(Changes, ElementsAre("你", "你好", "你好 ", "你好 b"));
    EXPECT_THAT(Ends, IsEmpty());
    Press(KeyCode::Return);
    EXPECT_FALSE(Field->IsFocused());
    EXPECT_FALSE(Keyboard::TextArea());
    EXPECT_THAT(Ends, ElementsAre("你好 b"));
    Type("too late");
    EXPECT_EQ(Field->GetText(), "你好 b");

    // The field is still selected: Return begins editing again, and a tap elsewhere ends it.
    Press(KeyCode::Return);
    Type("!");
    Tap({0, 300});
    EXPECT_THAT(Ends, ElementsAre("你好 b", "你好 b!"));

    Field->Activate();  // without a tap, the field gets the keys, too
    Type("?");
    EXPECT_EQ(Field->GetText(), "你好 b!?");
}

TEST_F(InputField_, EscapeGivesTheOldTextBack) {
    Edit("old");
    Type("er");
    Press(KeyCode::Escape);
    EXPECT_EQ(Field->GetText(), "old");
    // Giving the old text back is a change like any other and is reported before the end of
    // editing.
    EXPECT_THAT(Changes, ElementsAre("olde", "older", "old"));
    EXPECT_THAT(Ends, ElementsAre("old"));
}

TEST_F(InputField_, TellsOfEachNewTextOnceAlsoFromInside) {
    Field->OnValueChanged.Add([this](const std::string& text) {
        if (text.size() > 3)
            Field->SetText(text.substr(0, 3));
    });
    // The outer call reports all six letters. The listener then sets three, which reports again,
    // and that text is short enough to end the recursion.
    Field->SetText("abcdef");
    EXPECT_THAT(Changes, ElementsAre("abcdef", "abc"));
    Field->SetText("abc");
    EXPECT_EQ(Changes.size(), 2u);
    EXPECT_THAT(Ends, IsEmpty());
}

TEST_F(InputField_, KeysEditAsInAnyEditor) {
    // Anchor is the end of the selection that stays in place, and Caret the one that moves. If
    // they are equal, nothing is selected.
    struct Case {
        const char* Text;
        int Anchor, Caret;
        KeyCode Key;
        KeyEvent With;
        const char* After;
        int AnchorAfter, CaretAfter;
    };
    // Without Shift, an arrow key only collapses a selection to the side it points to: from 1-3,
    // Left gives 1 and Right gives 3. With Control, arrows go to the starts of words, which are 0,
    // 4 and 8 in "one two three". The character of four bytes takes two code units, so one
    // Backspace goes from 3 to 1. Up and Down lead to the ends of the text, as there is one line.
    const Case cases[] = {
        {"abc", 3, 3, KeyCode::Backspace, {}, "ab", 2, 2},
        {"abc", 0, 0, KeyCode::Backspace, {}, "abc", 0, 0},
        {"abc", 0, 2, KeyCode::Backspace, {}, "c", 0, 0},
        {"a\xF0\xA0\x80\x80", 3, 3, KeyCode::Backspace, {}, "a", 1, 1},
        {"abc", 1, 1, KeyCode::Delete, {}, "ac", 1, 1},
        {"abc", 3, 3, KeyCode::Delete, {}, "abc", 3, 3},
        {"abc", 3, 1, KeyCode::Delete, {}, "a", 1, 1},
        {"abc", 2, 2, KeyCode::Left, {}, "abc", 1, 1},
        {"abc", 2, 2, KeyCode::Left, Shift, "abc", 2, 1},
        {"abc", 1, 3, KeyCode::Left, {}, "abc", 1, 1},
        {"abc", 1, 3, KeyCode::Right, {}, "abc", 3, 3},
        {"abc", 3, 3, KeyCode::Right, {}, "abc", 3, 3},
        {"one two three", 5, 5, KeyCode::Left, Control, "one two three", 4, 4},
        {"one two three", 4, 4, KeyCode::Left, Control, "one two three", 0, 0},
        {"one two three", 0, 0, KeyCode::Right, Control, "one two three", 4, 4},
        {"one two three", 9, 9, KeyCode::Right, ControlShift, "one two three", 9, 13},
        {"abc", 2, 2, KeyCode::Home, Shift, "abc", 2, 0},
        {"abc", 1, 1, KeyCode::End, {}, "abc", 3, 3},
        {"abc", 1, 1, KeyCode::Up, {}, "abc", 0, 0},
        {"abc", 1, 1, KeyCode::Down, {}, "abc", 3, 3},
        {"abc", 1, 1, KeyCode::A, Control, "abc", 0, 3},
        {"abc", 1, 1, KeyCode::A, ControlShift, "abc", 1, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.Text << " " << c.Anchor << "-" << c.Caret << ", key " << static_cast<int>(c.Key));
        // Sets everything anew, so no case depends on the one before.
        Edit(c.Text);
        Field->Select(c.Anchor, c.Caret);
        Press(c.Key, c.With);
        EXPECT_EQ(Field->GetText(), c.After);
        EXPECT_EQ(Field->Anchor(), c.AnchorAfter);
        EXPECT_EQ(Field->CaretPosition(), c.CaretAfter);
    }
}

TEST_F(InputField_, CopiesCutsAndPastes) {
    Edit("one two");
    Field->Select(4, 7);
    Press(KeyCode::C, Control);
    EXPECT_EQ(Clipboard::Text(), "two");
    // Copying has left the selection as it was, so the same word is now cut.
    Press(KeyCode::X, Control);
    EXPECT_EQ(Field->GetText(), "one ");
    Clipboard::SetText("a\r\nb\tc");
    // The line break and the tab are left out, and the letters around them are kept.
    Press(KeyCode::V, Control);
    EXPECT_EQ(Field->GetText(), "one abc");
    Field->SetPassword(true);
    Field->SelectAll();
    // A password must not get into the clipboard.
    Press(KeyCode::C, Control);
    EXPECT_EQ(Clipboard::Text(), "");
    EXPECT_EQ(Field->TextComponent()->GetText(), "*******");
}

TEST_F(InputField_, KeepsToItsLimits) {
    Field->SetCharacterLimit(5);
    Edit("1234567");
    EXPECT_EQ(Field->GetText(), "12345");
    Type("6");
    Field->Select(1, 3);
    // Without the two selected characters, three remain, so there is room for two of the six. The
    // caret stands behind them, at 3.
    Field->Insert(u"abcdef");
    EXPECT_EQ(Field->GetText(), "1ab45");
    EXPECT_EQ(Field->CaretPosition(), 3);
    // The last character takes two code units and would make six, so it is left out as a whole.
    Field->SetText("1234\xF0\xA0\x80\x80");
    EXPECT_EQ(Field->GetText(), "1234") << "no half of a character";

    Field->SetReadOnly(true);
    Changes.clear();
    Type("x");
    Press(KeyCode::Backspace);
    Press(KeyCode::Delete);
    Field->SelectAll();
    // In a field that is read-only, cutting still copies but erases nothing.
    Press(KeyCode::X, Control);
    EXPECT_THAT(Changes, IsEmpty());
    EXPECT_EQ(Clipboard::Text(), "1234");

    Field->SetReadOnly(false);
    // A limit of 0 means that there is none.
    Field->SetCharacterLimit(0);
    Field->SetContent(InputContent::Decimal);
    // Characters are checked one after the other against what is there already. The x, the second
    // point and the sign within the number are dropped, and the digits behind them are still
    // taken.
    Field->SetText("-1.x2.-3");
    EXPECT_EQ(Field->GetText(), "-1.23");
    Field->SetCaretPosition(0);
    Type("5.-");
    EXPECT_EQ(Field->GetText(), "-1.23") << "nothing before the sign";

    // A character that the field refuses doesn't replace the selection.
    Field->SelectAll();
    Type("x");
    Press(KeyCode::Tab);
    EXPECT_EQ(Field->GetText(), "-1.23");
    EXPECT_TRUE(Field->HasSelection());
    Type("7");
    EXPECT_EQ(Field->GetText(), "7");
}

TEST_F(InputField_, StepsBetweenTheLinesOfAnArea) {
    // The helpers work on Field, so they now use this area. It reports the end of editing to the
    // same list, but its changes are not recorded.
    Field = AddField({0, 200}, {200, 120});
    Field->SetLineType(InputLineType::MultiLineNewLine);
    Field->OnEndEdit.Add([this](const std::string& text) { Ends.push_back(text); });
    Edit("first line\nab");
    // With this line type, Return begins a new line instead of ending editing.
    Press(KeyCode::Return);
    Type("third");
    EXPECT_EQ(Field->GetText(), "first line\nab\nthird");
    EXPECT_THAT(Ends, IsEmpty());
    // The lines start at 0, 11 and 14, and the text ends at 19. From there, Up finds a shorter
    // line and stops at its end, 13.
    Press(KeyCode::Up);
    EXPECT_EQ(Field->CaretPosition(), 13) << "the line is shorter";
    Press(KeyCode::Up);
    EXPECT_EQ(Field->CaretPosition(), 4) << "behind as much text, whose letters are narrower";
    // There is no line above the first one, so the caret goes to the start of the text.
    Press(KeyCode::Up);
    EXPECT_EQ(Field->CaretPosition(), 0);
    Press(KeyCode::Down);
    EXPECT_EQ(Field->CaretPosition(), 11);
    Press(KeyCode::End);
    Press(KeyCode::Down);
    EXPECT_EQ(Field->CaretPosition(), 19);
}

TEST_F(InputField_, ShowsThePartWithTheCaret) {
    const std::string text = "The quick brown fox jumps over the lazy dog";
    Edit(text);
    Loop.Run();
    // The text is wider than the field and the caret is at its end, so the part shown is the end
    // of the text.
    const std::string end = Field->TextComponent()->GetText();
    EXPECT_LT(end.size(), text.size());
    EXPECT_TRUE(text.ends_with(end)) << end;
    Press(KeyCode::Home);
    const std::string start = Field->TextComponent()->GetText();
    EXPECT_TRUE(text.starts_with(start)) << start;
    EXPECT_GT(start.size(), 20u);
    // After a tap, the caret's position counts from the start of the whole text, not of the part that is shown.
    Press(KeyCode::End);
    Tap({-139, 0});
    // The first letter shown has this many letters before it that are hidden. All are ASCII, so
    // bytes and code units are the same here.
    EXPECT_EQ(Field->CaretPosition(), static_cast<int>(text.size() - end.size()));
    Field->TextComponent()->GetRectTransform().SetSizeDelta({600, 30});
    // The new width counts at once, without a frame in between.
    EXPECT_EQ(Field->TextComponent()->GetText(), text);

    // The field shows markup as plain text.
    Field->SetText("<b>x</b>");
    Loop.Run();
    // Eight characters have nine places for a caret. The next check shows that the first tag takes
    // up width, which it would not do if it were read as markup.
    EXPECT_EQ(Field->TextComponent()->Generator().CaretPositions().size(), 9u);
    EXPECT_GT(Field->TextComponent()->Generator().CaretPositions()[3], Field->TextComponent()->Generator().CaretPositions()[0]);
}

TEST_F(InputField_, TheCaretNeverStandsInsideACharacter) {
    Edit("ab\xF0\xA0\x80\x80", 0);
    Tap({100, 0});  // behind the end of the text
    // The two letters take a code unit each and the last character takes two, which makes 4.
    EXPECT_EQ(Field->CaretPosition(), 4);
    Type("c");
    EXPECT_EQ(Field->GetText(),
              "ab\xF0\xA0\x80\x80"
              "c");
    // Position 3 is between the two halves of the character, so the caret goes back to its start.
    Field->SetCaretPosition(3);
    EXPECT_EQ(Field->CaretPosition(), 2);
    // The halves of a character may come one by one, as they form a character together. The second
    // lower half has no partner and is dropped.
    Field->Insert(u'\xD840');
    Field->Insert(u'\xDC00');
    Field->Insert(u'\xDC00');
    EXPECT_EQ(Field->GetText(),
              "ab\xF0\xA0\x80\x80\xF0\xA0\x80\x80"
              "c");
}

TEST_F(InputField_, ATremblingTapSelectsNothing) {
    Edit("monster");
    // The finger moves by 8 units, which still counts as a tap, and then by 40, which is a drag
    // and selects. A frame runs after each step, so that press, move and release are handled
    // separately.
    for (const auto& [way, selects] : {std::pair{8.0f, false}, {40.0f, true}}) {
        InputFeed::FingerDown(1, Middle - Vector2{120, 0});
        Loop.Run();
        InputFeed::FingerMove(1, Middle - Vector2{120 - way, 0});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run();
        EXPECT_EQ(Field->HasSelection(), selects);
    }
}

TEST_F(InputField_, ShowsWhatTheInputMethodHasSoFar) {
    Edit("ab", 1);
    InputFeed::Composition("nihao");
    Loop.Run();
    Loop.Run();
    // The composition is shown at the caret, between the two letters, but is not part of the text
    // until the input method hands it over.
    EXPECT_EQ(Field->TextComponent()->GetText(), "anihaob");
    EXPECT_EQ(Field->GetText(), "ab");
    // The finished text takes the place of the composition, and the caret moves from 1 to 3.
    Type("你好");
    Loop.Run();
    EXPECT_EQ(Field->TextComponent()->GetText(), "a你好b");
    EXPECT_EQ(Field->CaretPosition(), 3);

    // What is being composed takes the place of the selection, and is hidden in a password field.
    Field->SelectAll();
    InputFeed::Composition("wo");
    Loop.Run();
    EXPECT_EQ(Field->TextComponent()->GetText(), "wo");
    EXPECT_EQ(Field->GetText(), "a你好b");
    Field->SetPassword(true);
    EXPECT_EQ(Field->TextComponent()->GetText(), "**");
    InputFeed::Composition("");
    Loop.Run();
    // The selection was replaced only in what is shown. The text still has its four characters, so
    // there are four stars.
    EXPECT_EQ(Field->TextComponent()->GetText(), "****");
}

TEST_F(InputField_, KeepsWhatTheInputMethodHasWhenItIsLeft) {
    const auto compose = [this] {
        // Leaves the field first, so that an edit from the round before is over. What this and the
        // new text report is cleared at the end.
        Events->Select(nullptr);
        Edit("민");
        InputFeed::Composition("지");
        Loop.Run(2);
        Changes.clear();
        Ends.clear();
    };
    compose();
    // A tap elsewhere takes the composition into the text, reports it, and then ends editing.
    Tap({0, 200});
    EXPECT_THAT(Changes, ElementsAre("민지"));
    EXPECT_THAT(Ends, ElementsAre("민지"));
    EXPECT_EQ(Field->TextComponent()->GetText(), "민지");
    EXPECT_EQ(Keyboard::Composition(), "");

    compose();
    // A tap in the field itself also keeps the composition, but editing goes on at the new place
    // of the caret.
    Tap({-139, 0});  // before the first letter
    Type("a");
    EXPECT_THAT(Changes, ElementsAre("민지", "a민지"));
    EXPECT_THAT(Ends, IsEmpty());

    compose();
    // Escape drops the composition. The text has not changed since editing began, so only the end
    // is reported.
    Press(KeyCode::Escape);
    EXPECT_THAT(Changes, IsEmpty());
    EXPECT_THAT(Ends, ElementsAre("민"));

    // When a listener ends editing itself, the new text and the end are still reported only once.
    compose();
    // Added after compose, whose call of SetText would otherwise run it. Deactivate is then called
    // while the tap is already ending the edit.
    Field->OnValueChanged.Add([this](const std::string&) { Field->Deactivate(); });
    Tap({0, 200});
    EXPECT_THAT(Changes, ElementsAre("민지"));
    EXPECT_THAT(Ends, ElementsAre("민지"));
}

TEST_F(InputField_, ACopyHasTheTextAndATextComponentOfItsOwn) {
    Edit("monster");
    // The text component is a child of the field and is copied with it. The copy has to refer to
    // that child and not to the one of the original.
    auto* copy = SceneObject::Copy(&Field->GetSceneObject(), Root)->GetComponent<InputField>();
    EXPECT_EQ(copy->GetText(), "monster");
    copy->SetText("another");
    EXPECT_EQ(copy->TextComponent()->GetText(), "another");
    EXPECT_EQ(Field->TextComponent()->GetText(), "monster");
}

TEST_F(InputField_, MayBeDestroyedOrSwitchedOffByItsListeners) {
    Edit("");
    Field->OnValueChanged.Add([this](const std::string& text) {
        if (text == "xy")
            Field->GetSceneObject().SetActive(false);
    });
    // The field is switched off after the second letter. The third one must not reach it, and the
    // edit ends with what was there.
    Type("xyz");
    EXPECT_EQ(Field->GetText(), "xy");
    EXPECT_THAT(Ends, ElementsAre("xy"));
    Loop.Run();

    Field->GetSceneObject().SetActive(true);
    Edit("");
    // Unlike the plain pointer Field, this reference can tell that the object is gone.
    const Ref<InputField> field = Field;
    // The first letter destroys the field while it is still reporting and has two more letters to
    // take. Nothing may touch the field after that, and later typing has to find no field.
    Field->OnValueChanged = [this](const std::string&) { DestroyNow(&Field->GetSceneObject()); };
    Type("abc");
    EXPECT_FALSE(field);
    Type("more");
}

TEST_F(InputField_, ShowsWhatIsSelectedAndWhereTheNextLetterGoes) {
    Eye->SetBackground({0.3f, 0.4f, 0.5f});
    Field->SetText("Grumpy wizards 你好");
    // Draws a frame and returns the pixels of the field's own area, 300 x 40 around the middle.
    const auto look = [&] {
        Loop.Run();
        Rendering::DrawFrame();
        auto* const picture = new Texture2D(300, 40);
        picture->ReadPixels({Middle.x - 150, Middle.y - 20, 300, 40}, 0, 0);
        return picture;
    };
    // Compares the middle row only, which crosses the caret and the background of the selection.
    const auto changedColumns = [&](const Texture2D& a, const Texture2D& b) {
        int count = 0;
        for (int x = 0; x < a.Width(); ++x)
            count += a.GetPixel(x, a.Height() / 2) != b.GetPixel(x, b.Height() / 2);
        return count;
    };
    Field->Selectable::Select();
    Field->SetCaretPosition(0);
    const Texture2D* const atStart = look();
    Field->SetCaretPosition(8);
    // Only the old and the new place of the caret may differ: at least one column each, and no
    // more than a few.
    EXPECT_THAT(changedColumns(*atStart, *look()), testing::AllOf(testing::Ge(2), testing::Le(8)));
    Field->Select(0, 14);
    // The first 14 characters are the two English words, whose background changes over much more
    // than the width of a caret.
    EXPECT_GT(changedColumns(*atStart, *look()), 60);
}

namespace {

// A simple text editor to compare the field with. Its positions count whole characters.
struct Editor {
    std::u32string Text, Copied;
    std::size_t Anchor = 0, Caret = 0;
    // Counted in code units like the field's limit, though all positions here count characters.
    static constexpr std::size_t Limit = 30;  // UTF-16 code units
    static constexpr std::u32string_view Separators = U" .,";

    // Each character above 0xFFFF takes two code units and is counted once more: two letters and
    // one such character make 4.
    static std::size_t Units(std::u32string_view text) {
        return text.size() + static_cast<std::size_t>(std::ranges::count_if(text, [](char32_t c) { return c > 0xFFFF; }));
    }
    std::size_t Start() const { return std::min(Anchor, Caret); }
    std::size_t End() const { return std::max(Anchor, Caret); }

    // Takes characters as long as they fit with what is left on both sides of the selection, and
    // stops at the first that doesn't. With 29 units there, a character of two units followed by a
    // letter adds nothing, although the letter alone would fit.
    void Insert(std::u32string_view added) {
        std::u32string text = Text.substr(0, Start());
        const std::u32string behind = Text.substr(End());
        for (const char32_t character : added) {
            if (Units(text + character + behind) > Limit)
                break;
            text += character;
        }
        // If nothing fits, the selection stays.
        if (text.size() == Start())
            return;
        Anchor = Caret = text.size();
        Text = text + behind;
    }
    void Erase() {
        const std::size_t start = Start();
        Text.erase(start, End() - start);
        Anchor = Caret = start;
    }
    void Press(KeyCode key, const KeyEvent& with) {
        // An arrow key without Shift only collapses a selection, and doesn't go a step further.
        const bool hasSelection = Anchor != Caret, jumps = hasSelection && !with.Shift;
        std::size_t to = Caret;
        switch (key) {
        // Without a selection, the anchor first moves back by one character, so that Erase has
        // something to remove. At the start of the text nothing happens. Delete does the same with
        // the caret, forwards.
        case KeyCode::Backspace: Anchor -= !hasSelection && Anchor > 0; return Erase();
        case KeyCode::Delete: Caret += !hasSelection && Caret < Text.size(); return Erase();
        case KeyCode::Left:
            to = jumps ? Start() : Caret > 0 ? Caret - 1 : 0;
            // The search begins two characters back, so that a separator just before the caret is
            // skipped. In "one two", 5 leads to 4, and 4 leads to 0: nothing is found there, and
            // npos + 1 is 0.
            if (!jumps && with.Control)
                to = Caret < 2 ? 0 : Text.find_last_of(Separators, Caret - 2) + 1;
            break;
        case KeyCode::Right:
            to = jumps ? End() : std::min(Caret + 1, Text.size());
            // Goes behind the next separator: in "one two", 0 leads to 4. If there is none, the
            // minimum makes it the end of the text. In an empty text, Text.size() - 1 wraps
            // around, and adding 1 gives 0 again.
            if (!jumps && with.Control)
                to = std::min(Text.find_first_of(Separators, Caret + 1), Text.size() - 1) + 1;
            break;
        case KeyCode::Home:
        case KeyCode::Up: to = 0; break;
        case KeyCode::End:
        case KeyCode::Down: to = Text.size(); break;
        case KeyCode::X:
        // Without a selection, this empties Copied, so that a later paste adds nothing. The field
        // has to treat the clipboard in the same way.
        case KeyCode::C: Copied = Text.substr(Start(), End() - Start()); return key == KeyCode::X ? Erase() : void();
        case KeyCode::V: return Insert(Copied);
        default: return;
        }
        Caret = to;
        // With Shift the anchor stays, which makes or changes a selection.
        if (!with.Shift)
            Anchor = to;
    }
};

std::string Utf8(std::u32string_view text) {
    std::string utf8;
    for (const char32_t character : text)
        Utf16::AppendCharacter(utf8, character);
    return utf8;
}

}  // namespace

// After random keys, letters, characters of two UTF-16 code units and taps, the field has the text, anchor and caret of the Editor above.
TEST_F(InputField_, EditsAsOneExpectsWhateverIsTyped) {
    // The same seed gives the same input again, so a failure can be repeated. Both settings can be
    // changed to try other or longer runs.
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 4000);
    constexpr KeyCode keys[] = {KeyCode::Backspace, KeyCode::Delete, KeyCode::Left, KeyCode::Right, KeyCode::Home, KeyCode::End,
                                KeyCode::Up,        KeyCode::Down,   KeyCode::X,    KeyCode::C,     KeyCode::V,    KeyCode::Tab};
    // Has separators for the jumps by word and two characters that take two code units each.
    constexpr std::u32string_view letters = U"ab ., 你好\U00010400\U00010428";
    Field->SetCharacterLimit(Editor::Limit);
    Edit("");
    // The editor starts with nothing copied, so the clipboard has to be cleared as well.
    Clipboard::SetText("");
    Editor editor;
    for (int round = 1; round <= rounds; ++round) {
        std::string did;
        if (Random::Integer(0, 10) == 0) {
            // Only the field knows which character is below a finger, so the test takes over its caret and anchor. They are never
            // inside a character.
            InputFeed::FingerDown(1, Middle + Vector2{Random::Float(-150, 150), 0});
            if (Random::Integer(0, 2) == 0)
                InputFeed::FingerMove(1, Middle + Vector2{Random::Float(-150, 150), 0});
            InputFeed::FingerUp(1);
            Loop.Run(2);
            std::size_t* const ends[] = {&editor.Anchor, &editor.Caret};
            const int places[] = {Field->Anchor(), Field->CaretPosition()};
            // Turns the field's code units into characters by counting up until the text before
            // the position has enough units. With a letter, a character of two units and another
            // letter, position 3 becomes 2.
            for (int i = 0; i < 2; ++i)
                for (*ends[i] = 0; Editor::Units(std::u32string_view(editor.Text).substr(0, *ends[i])) < std::size_t(places[i]);)
                    ++*ends[i];
            did = "tap";
        }
        // Up to three inputs are fed before one frame, so the field also has to handle them in the
        // right order.
        for (int i = Random::Integer(0, 4); i > 0; --i) {
            if (Random::Integer(0, 2) == 0) {
                const char32_t letter = letters[Random::Integer(0, static_cast<int>(letters.size()))];
                InputFeed::Text(Utf8({&letter, 1}));
                editor.Insert({&letter, 1});
                did += " " + Utf8({&letter, 1});
                continue;
            }
            const KeyCode key = keys[Random::Integer(0, static_cast<int>(std::size(keys)))];
            // X, C and V always come with Control and without Shift, since the editor knows them
            // only as commands. The other keys get both at random.
            const bool isLetter = key >= KeyCode::A && key <= KeyCode::Z;
            const KeyEvent with{
                .Key = key, .Shift = !isLetter && Random::Integer(0, 2) == 0, .Control = isLetter || Random::Integer(0, 3) == 0};
            InputFeed::Key(with);
            editor.Press(key, with);
            did += " key " + std::to_string(static_cast<int>(key)) + (with.Shift ? "+" : "") + (with.Control ? "^" : "");
        }
        Loop.Run();
        // If a check fails, the message tells the round and what was fed in it.
        SCOPED_TRACE(testing::Message() << "round " << round << ":" << did);
        const auto unitsTo = [&editor](std::size_t end) { return Editor::Units(std::u32string_view(editor.Text).substr(0, end)); };
        ASSERT_EQ(Field->GetText(), Utf8(editor.Text));
        ASSERT_EQ(Field->Anchor(), unitsTo(editor.Anchor));
        ASSERT_EQ(Field->CaretPosition(), unitsTo(editor.Caret));
        // The field may show just a part of its text, but that part has to be in one piece.
        ASSERT_NE(Field->GetText().find(Field->TextComponent()->GetText()), std::string::npos);
    }
}
