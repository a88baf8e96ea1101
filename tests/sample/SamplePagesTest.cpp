#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "tests/Folders.h"
#include "tests/Logged.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/RunningGame.h"

#include <gmock/gmock.h>

#include <sstream>

using testing::Contains;
using testing::ContainsRegex;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Uses the sample game's pages as a player does. A script logs what the lists of the bag, the mail and the chat show, entry by
// entry, and the panel of each control that gets the keyboard focus.
class SamplePages : public testing::Test {
protected:
    SamplePages() {
        Files::Write(Game.Content() + "/log.lua", R"(
            local Bag, Chat, Mail, Talk = require 'Pages/Bag', require 'Pages/Chat', require 'Pages/Mail', require 'Neighbors/Talk'
            local function log(class, fill, say)
                local original = class[fill]
                class[fill] = function(self, row, ...)
                    print(say(self, ...))
                    return original(self, row, ...)
                end
            end
            log(Bag, 'FillCell', function(self, index)
                return ('Find %d in line %d of the view: %d'):format(index, math.floor(index / 7) - self.list.GetCurrentScrollPerLineIndex, self.finds[index + 1])
            end)
            log(Mail, 'FillRow', function(self, template, index) return template .. ' ' .. index end)
            StartCoroutine(function()
                local known
                while true do
                    local selected = EventSystem.Current and EventSystem.Current.Selected
                    if selected and selected ~= known then print('Keys are on ' .. selected:GetComponentInParent(VantorFramework.LuaBehaviour).Name) end
                    known = selected
                    Yield()
                end
            end)
            log(Chat, 'FillLine', function(self, index) return 'Line ' .. self.first + index .. ': ' .. Talk.lines[self.first + index + 1].text end)
        )");
    }

    std::string Play(int frames, const std::string& trace, const std::string& player, const std::map<int, std::string>& pictures = {}) {
        return Game.Play(frames, InstalledGame::EnterAsNew(90) + trace, player,
                         " --script " + Game.Content() + "/log.lua" + InstalledGame::PicturesOf("pages", pictures));
    }

    // Returns the rest of all lines that begin like this and were logged from the frame `from` until before the frame `to`.
    static std::vector<std::string> Logged(const std::string& log, const std::string& beginning, int from, int to) {
        std::vector<std::string> found;
        std::istringstream lines(log);
        for (std::string line; std::getline(lines, line);)
            if (const std::size_t at = line.find("\tinfo\t" + beginning); at != line.npos)
                if (const int frame = std::stoi(line); frame >= from && frame < to)
                    found.push_back(line.substr(at + 6 + beginning.size()));
        return found;
    }
    // Returns the pixels of the page alone, without the place behind it, where something may move.
    std::vector<Color32> PageOf(const char* picture) const {
        const Picture all = Picture::Decode(Files::ReadBytes(BuildFolder + "/pages/" + picture + ".png"));
        std::vector<Color32> page;
        for (int y = 40; y < 710; ++y)
            page.insert(page.end(), all.Pixels.begin() + y * all.Width + 40, all.Pixels.begin() + y * all.Width + 1290);
        return page;
    }

    InstalledGame Game;
};

}  // namespace

TEST_F(SamplePages, ShowThousandsOfThingsLettersAndATalk) {
    const auto tap = InstalledGame::Tap;
    const auto drag = InstalledGame::Drag;
    const auto closeAt = [&](int frame) { return tap(frame, 1254, 670); };

    const std::string trace =
        // The bag, to its end and back
        tap(190, 1234, 88) + drag(210, {{842, 550}, {842, 300}, {842, 60}}) + drag(230, {{842, 100}, {842, 400}, {842, 740}}) +
        closeAt(250)
        // The mail: opens a group of letters with a finger that trembles, then a letter, takes its gifts, and looks into the bag
        + tap(270, 1092, 88) + drag(288, {{250, 555}, {262, 550}, {243, 566}}) + tap(300, 250, 455) + tap(310, 1100, 140) +
        tap(350, 1137, 668) +
        closeAt(385)
        // The chat: writes to Pip with two emoji, of which one is erased, and then taps on that name in this line
        + tap(405, 950, 88) + tap(426, 175, 120) + InstalledGame::Type(430, "good morning ") + tap(432, 952, 355) + tap(434, 1044, 355) +
        tap(436, 1250, 570) + InstalledGame::Key(438, "Backspace") + tap(441, 1098, 465) +
        tap(480, 586, 198)
        // Scrolls to older lines
        + drag(500, {{480, 590}, {480, 460}, {480, 330}, {480, 200}}) + drag(512, {{480, 590}, {480, 460}, {480, 330}, {480, 200}}) +
        drag(524, {{480, 590}, {480, 460}, {480, 330}, {480, 200}})
        // Writes a line that is so long that the emoji doesn't fit in
        + tap(581, 1200, 565) + InstalledGame::Type(583, std::string(54, 'x')) + tap(586, 952, 355) + tap(590, 1098, 465) +
        closeAt(600)
        // Opens the chat again. Meanwhile, the next letter has come
        + tap(770, 950, 88);
    const std::string log =
        Play(800, trace, "one",
             {{208, "bag"}, {226, "end"}, {308, "letter"}, {380, "gifts"}, {478, "chat"}, {580, "older"}, {745, "post"}, {798, "then"}});
    ExpectNoError(log);

    // The bag only fills cells in view.
    const auto finds = Logged(log, "Find ", 0, 250);
    EXPECT_THAT(finds, Each(ContainsRegex("^[0-9]+ in line [0-6] of the view: ")));
    EXPECT_LT(finds.size(), 400u);
    EXPECT_THAT(Logged(log, "Find ", 190, 210), Contains(HasSubstr("0 in line 0 of the view: 2400")));
    EXPECT_THAT(Logged(log, "Find ", 210, 230), Contains(HasSubstr("2399 in line")));
    EXPECT_THAT(Logged(log, "Find ", 230, 250), Contains("0 in line 0 of the view: 2400"));

    EXPECT_THAT(Logged(log, "Letter ", 0, 300), ElementsAre("0", "1"));
    EXPECT_THAT(Logged(log, "Find ", 350, 385), testing::IsSupersetOf({"0 in line 0 of the view: 2427", "3 in line 0 of the view: 2400"}));

    EXPECT_LT(Logged(log, "Line ", 405, 425).size(), 9u);
    EXPECT_THAT(Logged(log, "Line ", 425, 480), ElementsAre("60: Pip good morning [hi]", "61: Piu piu! [hi]"));
    EXPECT_THAT(Logged(log, "Pip listens", 0, 800), testing::SizeIs(2));
    EXPECT_THAT(Logged(log, "Line ", 512, 600), Contains(testing::StartsWith("25: ")));
    EXPECT_THAT(Logged(log, "Line ", 590, 600), Contains("62: Pip " + std::string(54, 'x')));
    EXPECT_THAT(log, ContainsRegex("\n7[0-9]*\tinfo\t[^\t]* has written."));

    // Another player with the same seed gets the same log. At the first player's next start, the chat is the same.
    EXPECT_EQ(Play(800, trace, "two"), log) << "whether or not anybody looks";
    Play(230, tap(190, 950, 88), "one", {{228, "again"}});
    EXPECT_TRUE(PageOf("again") == PageOf("then"));
    EXPECT_FALSE(PageOf("again") == PageOf("older"));

    // The gifts of a letter can be taken only once, also when the game ends just after that, and the player tries again.
    const std::string take =
        tap(190, 1092, 88) + drag(208, {{250, 555}, {262, 550}, {243, 566}}) + tap(220, 250, 455) + tap(230, 1100, 140);
    Play(245, take, "hasty");
    EXPECT_THAT(Logged(Play(330, take + closeAt(270) + tap(290, 1234, 88), "hasty"), "Find ", 290, 330),
                testing::IsSupersetOf({"0 in line 0 of the view: 2427", "3 in line 0 of the view: 2400"}));

    // If the phone's battery runs out, only half of the history may be stored. Then the talk begins anew.
    const std::string history = Game.Content() + "/../two/chatcache/Player 1002/Meadow/Meadow.txt";
    ASSERT_TRUE(Files::Exists(history));
    Files::Write(history, Files::ReadText(history).substr(0, 100));
    const std::string anew = Play(230, tap(190, 950, 88), "two");
    ExpectNoError(anew);
    EXPECT_THAT(Logged(anew, "Line ", 190, 230), Contains("59: Piu piu! [hi]"));
}

// A line can't cover the screen with large letters or hide a forbidden word behind invisible characters, and an empty one isn't sent.
// But all that a quick player writes arrives: each line begins in the frame in which the previous one is sent.
TEST_F(SamplePages, SendOnlyWhatOthersMayRead) {
    const auto say = [](int frame, const std::string& text) {
        return InstalledGame::Type(frame, text) + InstalledGame::Key(frame + 3, "KeypadEnter");
    };
    const std::string log =
        Play(260,
             InstalledGame::Tap(190, 950, 88) + InstalledGame::Tap(212, 175, 120) + say(216, "<<<<<<<<<<<<size=250>hi") +
                 say(219, "\u200B \u3000\u034F\u3164") + say(222, "st\u200Ei\u034Fnker"),
             "one", {{258, "sent"}});
    ExpectNoError(log);
    EXPECT_THAT(Logged(log, "Line ", 216, 260),
                ElementsAre("60: Pip size=250>hi", "61: **\u200E*\u034F****", "62: Piu piu! [hi]", "63: Piu piu! [hi]"));
}

TEST_F(SamplePages, AreLeafedThroughToWhatIsOnToday) {
    const auto tap = InstalledGame::Tap;
    const auto drag = InstalledGame::Drag;
    const auto up = [](int frame) { return InstalledGame::Key(frame, "Up"); };
    // After a short drag, the page springs back to the same event. A long drag leads to the next event, and so does the
    // arrow. The last tap opens what the event is about. The keyboard focus stays on the page.
    const std::string trace =
        tap(190, 808, 88) + drag(215, {{900, 400}, {800, 400}, {700, 400}}) + drag(240, {{1100, 400}, {700, 400}, {300, 400}}) +
        tap(265, 1219, 375) + up(270) + up(273) + up(276) + tap(290, 965, 220);
    const std::string log = Play(320, trace, "one", {{212, "pond"}, {238, "still"}, {263, "song"}, {288, "letters"}});
    ExpectNoError(log);
    EXPECT_TRUE(PageOf("still") == PageOf("pond"));
    EXPECT_FALSE(PageOf("song") == PageOf("pond"));
    EXPECT_FALSE(PageOf("letters") == PageOf("song"));
    EXPECT_THAT(Logged(log, "Sender ", 290, 320), Contains("0"));
    const auto screens = Logged(log, "Keys are on ", 192, 290);
    EXPECT_GT(screens.size(), 1u);
    EXPECT_THAT(screens, Each("Today"));
    EXPECT_THAT(Logged(log, "Keys are on ", 270, 290), Not(IsEmpty())) << "although the arrow that had them is gone";
}

// A script lets the chat fail, hides the interface while the bag closes, and destroys the light "Sun". The other pages
// and ways still work.
TEST_F(SamplePages, GoOnWhateverAScriptDoes) {
    const std::string script = Game.Content() + "/log.lua";
    Files::Write(script, Files::ReadText(script) + R"(
        require('Pages/Chat').Show = function() error('Nobody talks.') end
        EventManager.Listen('OnPlace', function(place) print('Place ' .. place) end)
        StartCoroutine(function()
            while Clock.FrameCount < 236 do Yield() end
            UITools.HideAllUI(true)
            while Clock.FrameCount < 250 do Yield() end
            UITools.HideAllUI(false)
            Object.Destroy(SceneObject.Find('Sun'))
        end))");
    const auto tap = InstalledGame::Tap;
    const std::string log = Play(
        330, tap(190, 950, 88) + tap(212, 1234, 88) + tap(234, 1254, 670) + tap(255, 1092, 88) + tap(275, 1254, 670) + tap(290, 180, 680),
        "one");
    EXPECT_THAT(log, HasSubstr("Nobody talks."));
    EXPECT_THAT(Logged(log, "Find ", 212, 234), Not(IsEmpty())) << "the bag has opened";
    EXPECT_THAT(Logged(log, "Sender ", 255, 275), Not(IsEmpty())) << "so has the mail";
    EXPECT_THAT(Logged(log, "Place ", 290, 330), ElementsAre("2"));
}

namespace {
class SamplePagesWithin : public RunningGame {};
}  // namespace

// A phone is unfolded, or a window resized.
TEST_F(SamplePagesWithin, StayOpenWhenTheScreenGetsAnotherShape) {
    const Logged errors(Log::Level::Error);
    Enter();
    const auto widthOf = [](const char* page) {
        SceneObject* const object = SceneObject::Find(page);
        return object ? RectTransform::OfOrMake(*object).Size().x : 0;
    };
    Script("require('Pages/Chat').OpenFor(SceneObject.Find 'Things/Chat')");
    Loop.Run(20);
    // The player is writing a line, which isn't lost when the screen gets another shape.
    const auto draft = [] { return SceneObject::Find("Chat/Page/Field")->GetComponent<InputField>()->GetText(); };
    Script("SceneObject.Find('Chat/Page/Field'):GetComponent(InputField):Activate()");
    Loop.Run(2);
    InputFeed::Text("Hel");
    InputFeed::Composition("lo");
    Loop.Run(2);
    Screen::Resize(1000, 1000);
    Loop.Run(30);
    EXPECT_EQ(widthOf("Chat/Page"), 1056);
    InputFeed::Text("!");
    Loop.Run();
    EXPECT_EQ(draft(), "Hello!");
    Script("SceneObject.Find('Chat/Page/Field'):GetComponent(InputField):Deactivate()");
    Screen::Resize(1334, 750);
    Loop.Run(30);
    EXPECT_EQ(widthOf("Chat/Page"), 1294);
    InputFeed::Text("?");
    Loop.Run();
    EXPECT_EQ(draft(), "Hello!") << "nobody is writing";
    Script("SceneObject.Find('Chat/Page/Close'):GetComponent(Button).OnClick:Raise()");
    Loop.Run(2);
    Screen::Resize(1000, 1000);
    Loop.Run(30);
    EXPECT_EQ(widthOf("Chat/Page"), 0) << "it was about to go";

    // One page lies on another. When the screen gets another shape, only the lower one opens again.
    Script("SceneObject.Find('Things/Book'):GetComponent(Button).OnClick:Raise()");
    Loop.Run(20);
    Script("SceneObject.Find('Book/Page/List'):GetComponent(UIWarpContent).content:Child(2):GetComponent(Toggle).IsOn = true");
    const auto shown = [] { return SceneObject::Find("Book/Page/Name")->GetComponent<InputField>()->GetText(); };
    const std::string chosen = shown();
    Script("SceneObject.Find('Book/Page/Closer'):GetComponent(Button).OnClick:Raise()");
    Loop.Run(20);
    ASSERT_GT(widthOf("Closeup/Page"), 0);
    Screen::Resize(1334, 750);
    Loop.Run(30);
    EXPECT_EQ(widthOf("Book/Page"), 1294);
    EXPECT_EQ(widthOf("Closeup/Page"), 0);
    EXPECT_EQ(shown(), chosen);
    Script("SceneObject.Find('Book/Page/Close'):GetComponent(Button).OnClick:Raise()");
    Loop.Run(20);

    // The hint about one letter has opened the mail, but the player reads another letter now. When the screen gets another shape, this
    // other one stays open.
    Script(R"(
        local Mail, letters = require 'Pages/Mail', require('Neighbors/Post').LettersFrom(3)
        local show = Mail.Show
        function Mail:Show()
            Shown = self
            return show(self)
        end
        Mail.OpenFor(SceneObject.Find 'Things/Mail', nil, letters[1])
        Second = letters[2]
    )");
    Loop.Run(20);
    Script("Shown:Open(Second)");
    const auto letter = [] { return SceneObject::Find("Mail/Page/Table/Letter/Words")->GetComponent<Text>()->GetText(); };
    const std::string read = letter();
    Screen::Resize(1000, 1000);
    Loop.Run(30);
    EXPECT_EQ(letter(), read);
    EXPECT_THAT(errors.Lines, IsEmpty());
}

TEST_F(SamplePagesWithin, WordOfALetterLeadsToIt) {
    Enter();
    Loop.Run(10);
    Script("require('Neighbors/Post').Deliver()");
    Loop.Run(10);
    const Vector2 words{1018, 598};
    InputFeed::FingerDown(0, words);
    Loop.Run();
    InputFeed::FingerUp(0);
    RunUntil(IsOpen("Mail/Page/Table/Letter/Gifts/Take"));
}

// Each find is in the bag or in a letter, and only once.
TEST_F(SamplePagesWithin, NothingIsLostWithLettersThatNobodyOpens) {
    Enter();
    Loop.Run(10);
    Script(R"(
        local Finds, Post = require 'Neighbors/Finds', require 'Neighbors/Post'
        local first = Post.LettersFrom(1)
        for _ = 1, 200 do Post.Deliver() end
        Post.Take(first[#first])  -- as if the player still read this letter, which has been thrown away meanwhile
        local places, last, letters = {}, 0, 0
        local function add(finds)
            for _, find in ipairs(finds) do places[find], last = (places[find] or 0) + 1, math.max(last, find) end
        end
        add(Finds.InBag())
        for kind = 1, 3 do
            for _, letter in ipairs(Post.LettersFrom(kind)) do
                letters = letters + 1
                if not letter.isTaken then add(letter.gifts) end
            end
        end
        for find = 1, last do assert(places[find] == 1, ('Find %d is in %d places.'):format(find, places[find] or 0)) end
        assert(letters == 100, letters)
    )");
}

// The screen gets another shape while a second page begins to cover the book. The second page closes, and the book opens again.
TEST_F(SamplePagesWithin, CloseWithWhatStandsOnThemWhenTheScreenGetsAnotherShape) {
    const Logged errors(Log::Level::Error);
    Enter();
    Loop.Run(60);
    const auto press = [this](const char* name, int frames) {
        if (auto* const button = SceneObject::Find(name)->GetComponent<Button>(); button->CanBeUsed())
            button->Click();
        Loop.Run(frames);
    };
    press("Things/Book", 20);
    press("Book/Page/Closer", 2);
    Screen::Resize(1000, 1000);
    Loop.Run(3);
    press("Book/Page/Closer", 30);
    Screen::Resize(1334, 750);
    Loop.Run(30);
    EXPECT_FALSE(IsOpen("Closeup/Page")());
    press("Book/Page/Close", 20);
    EXPECT_FALSE(IsOpen("Book/Page")());
    EXPECT_THAT(errors.Lines, IsEmpty());
}

TEST_F(SamplePagesWithin, OpenOneAtATimeAtHome) {
    const Logged errors(Log::Level::Error);
    Enter();
    Loop.Run(60);
    Script("for _, thing in ipairs {'Table', 'Chest', 'Table'} do EventManager.OnGlobalEvent('OnThing', thing) end");  // several fingers
    Loop.Run(30);
    EXPECT_TRUE(IsOpen("Mail/Page")());
    EXPECT_FALSE(IsOpen("Bag/Page")());
    EXPECT_THAT(errors.Lines, IsEmpty());
}

// While a page loads, the waiting overlay blocks all touches. It has to disappear also when the screen gets another shape meanwhile.
TEST_F(SamplePagesWithin, CanBeUsedWhenTheScreenGetsAnotherShapeWhileTheyLoad) {
    Enter();
    Loop.Run(60);
    for (const char* const button : {"Things/Book", "Things/Today", "Things/Chat", "Things/Mail", "Things/Bag"}) {
        SceneObject::Find(button)->GetComponent<Button>()->Click();
        Loop.Run();
        Screen::Resize(Screen::Width() == 1000 ? 1334 : 1000, 1000);
        Loop.Run(30);
        EXPECT_FALSE(IsOpen("UI_NetConnecting_Panel")()) << button;
        InputFeed::Key({.Key = KeyCode::Escape});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = KeyCode::Escape});
        Loop.Run(20);
    }
}

// The back key closes one page after another. Only when none is open, it asks whether to leave the game.
TEST_F(SamplePagesWithin, TheBackKeyMayBePressedInAHurry) {
    Enter();
    Loop.Run(60);  // until the first monsters are there
    const auto goBack = [this](int frames) {
        InputFeed::Key({.Key = KeyCode::Escape});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = KeyCode::Escape});
        Loop.Run(frames);
    };
    const auto press = [this](const char* button, int frames) {
        Script(std::string("SceneObject.Find('") + button + "'):GetComponent(Button).OnClick:Raise()");
        Loop.Run(frames);
    };
    press("Things/Book", 20);
    press("Book/Page/Closer", 20);
    for (const int frames : {1, 20})
        goBack(frames);
    EXPECT_FALSE(IsOpen("Closeup/Page")());
    EXPECT_TRUE(IsOpen("Book/Page")());
    EXPECT_FALSE(IsOpen("UI_MessageBox_Local")());
    goBack(20);
    press("Things/Chat", 3);
    goBack(20);
    EXPECT_FALSE(IsOpen("Chat/Page")());
    EXPECT_FALSE(IsOpen("UI_MessageBox_Local")());
    // The back key also leads through a story to its end.
    Script("require('Story/Dialogue').Tell {4}");
    RunUntil(IsOpen("UI_Dialogue_Panel"));
    while (IsOpen("UI_Dialogue_Panel")()) {
        goBack(2);
        EXPECT_FALSE(IsOpen("UI_MessageBox_Local")());
    }
    goBack(2);
    EXPECT_TRUE(IsOpen("UI_MessageBox_Local")());
}
