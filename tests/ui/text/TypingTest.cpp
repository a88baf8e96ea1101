// Typing in a chat field with emoji: ReInputField together with CaretPosRecorder and UICharLimit, as on a real screen.
#include "client/ui/text/ReInputField.h"

#include "client/ui/panels/UIManager.h"
#include "client/ui/text/CaretPosRecorder.h"
#include "engine/base/Utf16.h"
#include "engine/events/EventSystem.h"
#include "engine/input/Clipboard.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>
#include <random>

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr const char* Screen = R"(
    return Object "Chat" {
        RectTransform {SizeDelta = {300, 40}},
        ReInputField {TextComponent = "Line"}, CaretPosRecorder, UICharLimit {CharLimit = 0},
        Object "Line" {RectTransform {SizeDelta = {280, 100}}, Text {FontSize = 20}},
    }
)";

// Copies the screen within the load callback, so the script globals field, caret and limit exist
// only after FinishLoads. The fixture reads them after one more frame. Heard collects what
// OnValueChanged passes on.
class Typing : public GameWithPacks {
protected:
    Typing() : GameWithPacks({{"screens/Chat.lua", Screen}}) {
        Run(R"(
            Heard, Ended = {}, {}
            VantorFramework.ResourceManager.LoadPrefabAsync('Chat', function(template)
                chat = SceneObject.Copy(template)
                chat.Transform:SetParent(SceneObject.Find('UICanvas').Transform, false)
                field, caret, limit = chat:GetComponent(ReInputField), chat:GetComponent(CaretPosRecorder), chat:GetComponent(UICharLimit)
                field.OnValueChanged:Add(function(text) Heard[#Heard + 1] = text end)
                field.OnEndEdit:Add(function(text) Ended[#Ended + 1] = text end)
            end)
        )");
        FinishLoads();
        Loop.Run();
        Field = State->Globals().Get<ReInputField*>("field");
        Caret = State->Globals().Get<CaretPosRecorder*>("caret");
    }

    void Edit(std::string_view text, int place) { Edit(text, place, place); }
    // Anchor and focus count UTF-16 units. Setting the text may itself call listeners, so Heard is
    // emptied last and then holds only what the test causes.
    void Edit(std::string_view text, int anchor, int focus) {
        Field->SetText(text);
        Field->Activate();
        Field->Select(anchor, focus);
        Run("Heard = {}");
    }
    void Press(KeyCode key, KeyEvent with = {}) {
        with.Key = key;
        InputFeed::Key(with);
        Loop.Run();
    }
    std::string Heard() { return Run("local heard = table.concat(Heard, ';') Heard = {} return heard"); }

    Ref<ReInputField> Field;
    Ref<CaretPosRecorder> Caret;
    const KeyEvent Control{.Control = true};
};

}  // namespace

TEST_F(Typing, BackspaceErasesAnEmojiAsOne) {
    // The recorder can move the caret out of an emoji. Without it, the key finds the caret at the
    // very place given in the case.
    Destroy(Caret.Get());
    struct Case {
        const char* Text;
        int Anchor, Focus;
        const char* After;
        int CaretAfter;
    };
    // Behind "ab[12]", one key removes four units and leaves the caret at 2. Within brackets it
    // depends on the place: "[abc]" goes as a whole at 3 but loses only its c at 4, and "[abcd]"
    // loses only its b at 3. A surrogate pair goes as one, which leads from 3 to 1.
    for (const Case& c : {
             Case{"ab[12]", 6, 6, "ab", 2},
             {"a[a long one]b", 13, 13, "ab", 1},
             {"x]", 2, 2, "x", 1},
             {"[12]", 2, 2, "", 0},
             {"[abc]", 3, 3, "", 0},
             {"[abc]", 4, 4, "[ab]", 3},
             {"[abcd]", 3, 3, "[acd]", 2},
             {"[ab]", 1, 1, "", 0},
             {"[]x", 3, 3, "[]", 2},
             {"ab[12]", 1, 6, "a", 1},
             {"abc", 3, 3, "ab", 2},
             {"a\xF0\xA0\x80\x80", 3, 3, "a", 1},
             {"\xF0\xA0\x80\x80[1]", 5, 5, "\xF0\xA0\x80\x80", 2},
         }) {
        SCOPED_TRACE(testing::Message() << c.Text << " " << c.Anchor << "-" << c.Focus);
        Edit(c.Text, c.Anchor, c.Focus);
        Press(KeyCode::Backspace);
        EXPECT_EQ(Field->GetText(), c.After);
        EXPECT_EQ(Field->CaretPosition(), c.CaretAfter);
        EXPECT_FALSE(Field->HasSelection());
        // The emoji must go in a single change, or scripts would hear of texts with only a part of
        // it.
        EXPECT_EQ(Run("return #Heard"), "1");
    }
    Edit("[12]", 0);
    Press(KeyCode::Backspace);
    Field->SetReadOnly(true);
    // Code may still set the text of a read-only field, but the key must not change it. The sum
    // below equals the text only if nothing was heard.
    Edit("[12]", 4);
    Press(KeyCode::Backspace);
    EXPECT_EQ(Field->GetText() + Heard(), "[12]");
}

TEST_F(Typing, UpLeadsToTheLineAboveOrFromTheEndToTheStart) {
    // Places 0 to 3 lie in the first line, 4 to 7 in the second. From 6, two units into its line,
    // Up leads to 2, but from the very end, 7, to 0. Where there is no further line, Up goes to
    // the start and Down to the end.
    Field->SetLineType(InputLineType::MultiLineNewLine);
    for (const auto& [place, key, after] :
         {std::tuple{6, KeyCode::Up, 2}, {7, KeyCode::Up, 0}, {1, KeyCode::Up, 0}, {2, KeyCode::Down, 6}, {6, KeyCode::Down, 7}}) {
        Edit("abc\ndef", place);
        Press(key);
        EXPECT_EQ(Field->CaretPosition(), after) << place;
    }
}

TEST_F(Typing, TheCaretStaysOutOfEmoji) {
    struct Case {
        const char* Text;
        int Place, After;
    };
    // The emoji in "x[ab]y" reaches from 1 to 5. From 2 the caret goes back to 1, from 4 on to 5,
    // and from the middle, 3, also to 5. The cases that begin with a bracket show places that stay
    // as they are.
    for (const Case& c :
         {Case{"x[ab]y", 3, 5},
          {"x[ab]y", 2, 1},
          {"x[ab]y", 4, 5},
          {"x[ab]y", 1, 1},
          {"x[ab]y", 5, 5},
          {"[abcd]", 3, 3},
          {"[ab]", 1, 1},
          {"[abcdefgh]", 5, 5},
          {"", 0, 0}}) {
        Edit(c.Text, c.Place);
        Loop.Run();
        EXPECT_EQ(Field->CaretPosition(), c.After) << c.Text << " " << c.Place;
        EXPECT_EQ(Caret->caretPosition, c.After) << c.Text << " " << c.Place;
    }
    Edit("x[ab]y", 0, 3);
    Loop.Run();
    EXPECT_EQ(Field->Anchor(), 0) << "what is selected stays so";
    EXPECT_EQ(Field->CaretPosition(), 5);

    // The edges here are 0, 4, 8 and 9. Three steps to the left from 9 lead to 8, 4 and 0, three
    // to the right to 4, 8 and 9.
    Edit("[ab][hi]y", 9);
    std::string places;
    for (const KeyCode key : {KeyCode::Left, KeyCode::Left, KeyCode::Left, KeyCode::Right, KeyCode::Right, KeyCode::Right}) {
        Press(key);
        places += ToText(Field->CaretPosition());
    }
    EXPECT_EQ(places, "840489") << "arrow keys lead past it";
}

TEST_F(Typing, EmojiComeToWhereTheCaretWas) {
    // Place 6 is just before the exclamation mark, because the character ahead of it takes two
    // units. The field is inactive during the insertions, so the recorded position decides. It
    // moves along with each emoji: 6 + 4 + 4 = 14.
    Edit("Hi 火\xF0\xA0\x80\x80!", 6);
    Loop.Run();
    Field->Deactivate();
    const char* const insert = "field.Text = caret:GetEmojiString(field.Text, '[hi]')";
    Run(insert);
    Loop.Run();
    Run(insert);
    Loop.Run();
    EXPECT_EQ(Field->GetText(), "Hi 火\xF0\xA0\x80\x80[hi][hi]!");
    EXPECT_EQ(Field->CaretPosition(), 14);

    // The player touches an emoji while an input method composes a character. The touch ends the input, and the emoji
    // comes behind that character.
    Edit("안!", 1);
    Loop.Run();
    InputFeed::Composition("녕");
    Loop.Run();
    // No frame runs between the end of the input and the insertion, so the recorder must know of
    // the composed character at once.
    Field->Deactivate();
    Run(insert);
    EXPECT_EQ(Field->GetText(), "안녕[hi]!");
    Caret->caretPosition = 14;

    // A script has made the text shorter than the recorded position of the caret: the emoji comes at its end.
    Run("field.Text = 'Hi'");
    EXPECT_EQ(Run("return caret:GetEmojiString(field.Text, '[hi]')"), "Hi[hi]");
    // A position behind the end is only bounded during the insertion and stays 14 after a frame,
    // whereas an empty text sets it to 0. Scripts may also store odd numbers: 1.9 counts as 1 and
    // -3 as 0.
    Loop.Run();
    EXPECT_EQ(Caret->caretPosition, 14);
    Run("field.Text = ''");
    Loop.Run();
    EXPECT_EQ(Run("return caret.caretPosition .. caret:GetEmojiString('', '[hi]')"), "0[hi]");
    EXPECT_EQ(Run("caret.caretPosition = 1.9 return caret:GetEmojiString('abc', '-')"), "a-bc");
    EXPECT_EQ(Run("caret.caretPosition = -3 return caret:GetEmojiString('abc', '-')"), "-abc");
}

TEST_F(Typing, ScriptsSayWhichCharactersStay) {
    Edit("", 0);
    InputFeed::Text("a");
    Loop.Run();
    EXPECT_EQ(Field->GetText(), "a") << "nobody says anything";
    // The second result, 'more', has to be ignored. Characters are checked one by one: the
    // function gets "a<", then its own answer "a", since the correction is a change as well, and
    // at last "ab".
    Run("Asked = {} Str = {DeleteInvalidChar = function(text) Asked[#Asked + 1] = text return (text:gsub('[<>]', '')), 'more' end}");
    InputFeed::Text("<b");
    Loop.Run();
    EXPECT_EQ(Field->GetText(), "ab");
    EXPECT_EQ(Run("return table.concat(Asked, ';')"), "a<;a;ab");
    Edit("ab", 1);
    InputFeed::Text("<<x");
    Loop.Run();
    EXPECT_EQ(Field->GetText(), "axb") << "the caret stays where it was";

    // A listener that is added after CaretPosRecorder's own ends up with the corrected text.
    Run("first, last = '', '' field.OnValueChanged:Add(function(text) last = text end)");
    InputFeed::Text("<y");
    Loop.Run();
    EXPECT_EQ(Run("return last == field.Text and last"), Field->GetText());

    // No result, nil and an error all leave the typed text as it is. Errors is read after the loop
    // to empty the list for the checks that follow.
    for (const char* answer : {"return", "return nil", "error('no')"}) {
        Run(std::string("Str.DeleteInvalidChar = function() ") + answer + " end");
        Edit("abc", 3);
        InputFeed::Text("d");
        Loop.Run();
        EXPECT_EQ(Field->GetText(), "abcd") << answer;
    }
    Errors();
    // A script that changes every text mustn't cause an endless loop.
    Run("Str.DeleteInvalidChar = function(text) return text .. 'x' end");
    InputFeed::Text("e");
    Loop.Run();
    EXPECT_THAT(Field->GetText(), HasSubstr("abcdexx"));
    EXPECT_THAT(Errors(), IsEmpty());

    // A script that destroys a part of the field.
    for (const char* gone : {"CaretPosRecorder", "ReInputField"}) {
        // The function destroys a component of the copy while a change of its text is being
        // handled, and still returns another text. Its caller must notice this before it goes on
        // with the answer.
        Run("copy = SceneObject.Copy(chat)");
        Loop.Run();
        Run(std::string("Str.DeleteInvalidChar = function(text) copy:GetComponent(") + gone +
            "):DestroyNow() return text .. 'x' end"
            " copy:GetComponent(ReInputField).Text = 'new'");
        Loop.Run();
        EXPECT_THAT(Errors(), IsEmpty()) << gone;
    }
}

TEST_F(Typing, TheFinalTextKeepsToTheLimit) {
    struct Case {
        int Limit;
        const char *Text, *After;
    };
    // The limit counts UTF-16 units, but the cut must not split a surrogate pair. With limit 3,
    // two digits and a pair make 4 units, so the whole pair goes and 2 units remain. Zero and
    // negative limits cut nothing.
    for (const Case& c :
         {Case{5, "1234567", "12345"},
          {5, "12345", "12345"},
          {0, "123456", "123456"},
          {-1, "123456", "123456"},
          {3, "12\xF0\xA0\x80\x80", "12"},
          {4, "12\xF0\xA0\x80\x80", "12\xF0\xA0\x80\x80"}}) {
        // Calling OnEnabled once more must not lead to a second change when the edit ends; Heard
        // is counted below.
        Run("limit.CharLimit = " + std::to_string(c.Limit) + " limit.Enabled = false limit.Enabled = true limit:OnEnabled()");
        Edit(c.Text, 0);
        Field->Deactivate();
        EXPECT_EQ(Field->GetText(), c.After);
        EXPECT_EQ(Run("return #Heard"), std::string(c.Text) == c.After ? "0" : "1");
    }
    // SetCharLimit raises the field's own limit if it is lower but does not reduce it: 5 and 0
    // become 10, while 20 stays.
    for (const auto& [before, after] : {std::pair{5, 10}, {20, 20}, {0, 10}}) {
        Field->SetCharacterLimit(before);
        Run("limit:SetCharLimit(10)");
        EXPECT_EQ(Field->CharacterLimit(), after);
        EXPECT_EQ(Run("return limit.CharLimit"), "10");
    }
    // A limit without a field.
    EXPECT_EQ(Run("local alone = SceneObject.New('Alone'):AddComponent(UICharLimit) alone:SetCharLimit(3) return alone.CharLimit"), "3");
}

// Whatever players do, scripts never get one half of a surrogate pair, and the final text keeps to the limit.
TEST_F(Typing, BearsAnythingThatPlayersDo) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const auto below = [&](std::size_t count) { return static_cast<int>(random() % count); };
    static const std::array<std::string, 12> pieces{
        "a", "[", "]", "[hi]", "[longer]", "<b>", "\n", "火", "\xF0\xA0\x80\x80", "\xF0\xA0\x80\x80", "\xF0\x9F\x98\x80", "two words, "};
    constexpr std::array keys{
        KeyCode::Backspace, KeyCode::Backspace, KeyCode::Delete, KeyCode::Left, KeyCode::Right, KeyCode::Up,     KeyCode::Down,
        KeyCode::Home,      KeyCode::End,       KeyCode::A,      KeyCode::X,    KeyCode::V,     KeyCode::Escape, KeyCode::Return};
    constexpr int Limit = 20;
    // The field itself takes 3 units more than the final limit, so a text can grow to 23 during an
    // edit and must be cut to 20 when it ends.
    Run("Str = {DeleteInvalidChar = function(text) return (text:gsub('[<>]', '')) end} limit:SetCharLimit(" + std::to_string(Limit) + ")");
    Field->SetCharacterLimit(Limit + 3);

    int longest = 0;
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 10'000); step > 0; --step) {
        const std::string& piece = pieces[below(pieces.size())];
        switch (below(10)) {
        case 0: Field->SetLineType(static_cast<InputLineType>(below(3))); break;
        case 1: Run("field.Text = caret:GetEmojiString(field.Text, '" + std::string(below(2) ? "[hi]" : "\xF0\xA0\x80\x80") + "')"); break;
        // These places go up to 24, behind the end of even the longest text, so the field has to
        // cope with them.
        case 2: Field->Select(below(Limit + 5), below(Limit + 5)); break;
        case 3: Clipboard::SetText(piece + pieces[below(pieces.size())]); break;
        case 4: below(8) ? Field->Activate() : Field->Deactivate(); break;
        case 5:
        case 6: Press(keys[below(keys.size())], {.Shift = below(4) == 0, .Control = below(3) == 0}); break;
        default: InputFeed::Text(piece); Loop.Run();
        }
        const std::string text = Field->GetText();
        const int length = static_cast<int>(Utf16::Length(text));
        longest = std::max(longest, length);
        ASSERT_LE(length, Limit + 3);
        // Half of a surrogate pair has no UTF-8 form and would show up as U+FFFD. The script below
        // looks for the same character by its bytes 239, 191 and 189.
        ASSERT_EQ(text.find("\uFFFD"), text.npos) << "half a character at step " << step;
        ASSERT_EQ(Run("for _, text in ipairs(Heard) do if text:find('\\239\\191\\189') then return text end end Heard = {}"), "") << step;
    }
    EXPECT_GT(longest, Limit);
    // The random steps may have left the field inactive. Activating it first gives Deactivate an
    // edit to end, which applies the limit.
    Field->Activate();
    Field->Deactivate();
    EXPECT_LE(static_cast<int>(Utf16::Length(Field->GetText())), Limit);
    EXPECT_THAT(Errors(), IsEmpty());
}
