/*
 * Has the sample game tell its stories, and checks that the player can follow them, answer and
 * walk on afterwards. The first two tests play the installed game with a trace of input, frame by
 * frame, and judge it by its log, one of them also by pictures. The other tests run the game
 * inside the test itself: after Enter(), a Lua script begins a story, Press() clicks its buttons,
 * and the loop has to run for a while before a change can be seen.
 */
#include "client/ui/text/TextPic.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/device/Screen.h"
#include "engine/object/Class.h"
#include "engine/ui/CanvasGroup.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/RunningGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <algorithm>

using testing::HasSubstr;
using testing::Not;

namespace {

// A tap whose finger moves a little, as on a real phone.
std::string Tap(int frame, int x, int y) { return InstalledGame::Drag(frame, {{x, y}, {x + 3, y + 2}}); }

// Taps that lead to the town, and there to the old woman. After ToTheTown(160), a new player comes out of the door in
// frame 374. When the game starts again, this is about 120 frames sooner, without the camera's flight over the town.
std::string ToTheTown(int frame) { return InstalledGame::Tap(frame, 510, 567); }
std::string ToTheOldWoman(int frame) { return Tap(frame, 462, 330); }

// Two taps a second: each shows the whole line, leads on, or gives the first answer.
std::string Listen(int frame, int taps) {
    // Ten frames are half a second here, so Listen(432, 10) taps at frames 432, 442 and so on up
    // to 522.
    std::string trace;
    for (int i = 0; i < taps; ++i)
        trace += Tap(frame + i * 10, 1000, 385);
    return trace;
}

}  // namespace

// Both plays go by the name "one". That is also the folder of the player's data, so the second
// start finds there what the first one has left.
TEST(SampleStory, IsToldLetterByLetterAndRememberedByTheNextStart) {
    InstalledGame game;
    // Frame 420 lies before Listen's first tap at 432, while the line is still being written. By
    // frame 436, that tap has completed it. The checks below compare these two pictures; "answers"
    // is only taken.
    const std::map<int, std::string> pictures{{420, "half a line"}, {436, "a line"}, {462, "answers"}};
    const std::string first = game.Play(
        660, InstalledGame::EnterAsNew(90) + ToTheTown(160) + ToTheOldWoman(390) + Listen(432, 10) + Tap(560, 808, 85) + Tap(600, 667, 450),
        "one", InstalledGame::PicturesOf("story", pictures));
    // She has to talk twice in this play: the second talk comes after the trail, with the taps
    // that follow Listen's last one at 522.
    ExpectInOrder(first, {"Alma talks to the player.", "Story 1 was told.", "A trail leads to the harbour.", "Alma talks to the player."});
    EXPECT_THAT(first, Not(HasSubstr("Story 2")));
    const auto see = [](const std::string& name) { return Sight(BuildFolder + "/story/" + name + ".png"); };
    // These are the columns 80 to 979 and the rows 80 to 169, counted from the bottom left.
    constexpr Area Words{80, 80, 900, 90};
    constexpr Color32 Ink{84, 70, 58, 255};
    const int half = see("half a line").CountLike(Words, Ink), whole = see("a line").CountLike(Words, Ink);
    // The first check makes sure that some letters are there at all. The second wants clearly more
    // of them after the tap: if half the line has 51 pixels of ink, 51 * 3 / 2 is 76, and the
    // whole line needs at least 77.
    EXPECT_GT(half, 50);
    EXPECT_GT(whole, half * 3 / 2);

    game.IsRemembered = true;
    // This start is the shorter one, so she is tapped at frame 270 instead of 390, and everything
    // after it moves forward, too.
    const std::string second = game.Play(480, InstalledGame::Enter(90) + ToTheTown(160) + ToTheOldWoman(270) + Listen(300, 8), "one");
    ExpectInOrder(second, {"Alma talks to the player.", "Story 2 was told."});
}

// The scripts' callbacks for stories fail at random, or begin and end other stories. Afterwards, the player can still
// walk on, and hear a story to its end.
TEST(SampleStory, NeverLocksThePlayerIn) {
    InstalledGame game;
    // The same number goes into the script and into the length of the play below, so that more
    // rounds also get more time.
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 20);
    const std::string script = game.Content() + "/chance.lua";
    // Each of the three callbacks is wrapped, with a chance for mischief before and after the
    // game's own one. While any deeds are left, about three calls in ten do one; an error in the
    // first chance even keeps the game's own callback from running. A round allows 12 deeds during
    // its 8 presses. Then left = 0 stops them, and up to 40 more presses must lead out of whatever
    // story is open. Free means that the dialogue's panel is gone and the joystick's is there.
    Files::Write(script, "local Rounds = " + ToText(rounds) + " math.randomseed(" + ToText(FuzzSetting("OMNI_FUZZ_SEED", 1)) + ")" + R"(
        local Places = require 'Places/Places'
        require 'Story/Dialogue'
        local stories, left = LuaHelper.GetDialogueMgr(), 0
        local deeds = {
            function() error('by chance') end,
            function() stories:PlayStage(math.random(0, 5)) end,  -- there is no story 0 and no 5
            function() stories:OnReset() end,
        }
        local function chance()
            if left == 0 or math.random() > 0.3 then return end
            left = left - 1
            deeds[math.random(#deeds)]()
        end
        for _, name in ipairs {'OnStartCallBack', 'OnEndCallBack', 'OnCloseUICallBack'} do
            local own = GL_DialogueCtrl[name] or function() end
            GL_DialogueCtrl[name] = function(...)
                chance()
                own(...)
                chance()
            end
        end

        local function isFree()
            return not SceneObject.Find 'UI_Dialogue_Panel' and SceneObject.Find 'UI_Joystick_Panel' ~= nil
        end
        local function press()
            WaitForSeconds(0.3)
            local panel = SceneObject.Find 'UI_Dialogue_Panel'
            if not panel then return end
            local answer = panel.Transform:Find('Frame/' .. math.random(2)).SceneObject
            local pressed = answer.IsActiveInHierarchy and answer or panel.Transform:Find('Touch').SceneObject
            pressed:GetComponent(Button).OnClick:Raise()
        end
        EventManager.Listen('OnArrive', function(place)
            if place ~= Places.Town then return end
            StartCoroutine(function()
                WaitForSeconds(10)
                for _ = 1, Rounds do
                    left = 12
                    stories:PlayStage(math.random(2))
                    for _ = 1, 8 do press() end
                    left = 0
                    for _ = 1, 40 do
                        if not isFree() then press() end
                    end
                    if not isFree() then return print('The player is locked in.') end
                end
                SceneObject.Find('Things/Compass'):GetComponent(Button).OnClick:Raise()  -- ends the lesson that follows the first story
                print('The player is free.')
            end)
        end)
    )");
    // A round gets 60 frames, which are 3 seconds, and its first 8 presses take 2.4 of them. With
    // 20 rounds, end is 1574: the last taps go from 1614 to 1784, and the play stops at 1824.
    const int end = 374 + 60 * rounds;
    const std::string log = game.Play(end + 250, InstalledGame::EnterAsNew(90) + ToTheTown(160) + ToTheOldWoman(end) + Listen(end + 40, 18),
                                      "one", " --script " + script);
    const std::size_t free = log.find("The player is free.");
    // This has to stop the test, as substr() throws when it gets npos.
    ASSERT_NE(free, log.npos) << log;
    // Only the log after the rounds counts, since stories may also have been told during them.
    // Other lines may stand between the two texts, and the story may have any number of one digit.
    EXPECT_THAT(log.substr(free), testing::ContainsRegex("Alma talks to the player.(.|\n)*Story . was told."));
    // Without at least one such error, the rounds would not have shown that the player gets over a
    // failing callback.
    EXPECT_THAT(log, testing::ContainsRegex("by chance"));
}

namespace {

// Steps for stories in a game that runs within the test. Enter() has to come first, because the
// objects are looked up by name in the running game.
class SampleStoryScreen : public RunningGame {
protected:
    // The loop runs first, so that a button which the last step has called up can appear. It must
    // be there by then, as the result of Find() is used unchecked. The click goes straight to the
    // button, wherever it is drawn.
    void Press(const char* button) {
        Loop.Run(10);
        SceneObject::Find(button)->GetComponent<Button>()->Click();
    }
    // During a story, the panel with the game's buttons stays but takes no input. That is how
    // these tests see whether the player is held.
    static bool IsFree() { return SceneObject::Find("UI_Buttons_Panel")->Need<CanvasGroup>().IsInteractable(); }
    // The text includes the line breaks that the label's width has made necessary.
    static std::string Words() { return SceneObject::Find("Frame/Line")->Need<TextPic>().GetText(); }
};

}  // namespace

TEST_F(SampleStoryScreen, BreaksItsLinesAnewWhenThePhoneIsUnfolded) {
    Enter();
    Script("require('Story/Dialogue').Tell {1}");
    // The first press completes a line, the second leads on, and the third completes the question,
    // whose answers then appear.
    for (int i = 0; i < 3; ++i)
        Press("UI_Dialogue_Panel/Touch");
    // The screens are very wide, usual, square, and at last of the usual shape again with fewer
    // pixels. The first pair gives the type for the others in braces.
    for (const auto& [width, height] : {std::pair(2400, 1080), {1334, 750}, {1000, 1000}, {854, 480}}) {
        Screen::Resize(width, height);
        Loop.Run(3);
        auto& label = SceneObject::Find("Frame/Line")->Need<TextPic>();
        const std::string text = label.GetText();
        EXPECT_THAT(text, testing::EndsWith("warm."));
        const auto lines = 1 + std::ranges::count(text, '\n');
        // If the breaks were still those of another width, the label would have to wrap lines once
        // more. Text with one break counts as 2 lines; drawn as 3, it would be half as high again
        // per line, and go beyond the limit.
        EXPECT_LT(label.PreferredHeight() / static_cast<float>(lines), 50) << "each is as long as the frame is wide: " << text;
        EXPECT_TRUE(SceneObject::Find("Frame/1")) << "the answers stay";
    }
}

TEST_F(SampleStoryScreen, LetsThePlayerGoWhenOneOfItsPartsIsMissing) {
    Enter();
    // Destroys a part of the panel before the game's own callback gets to see it. The function
    // spoil is global and looked up at each call, so the loop below can replace it for the next
    // part while this wrapper stays.
    Script(R"(
        local create = VantorFramework.PanelManager.CreatePanel
        VantorFramework.PanelManager.CreatePanel = function(path, created, self)
            create(path, function(_, panel)
                if path == 'UI_Dialogue_Panel' then Object.DestroyNow(spoil(panel)) end
                created(self, panel)
            end, nil)
        end)");
    for (const char* const part :
         {"panel.Transform:Find('Cursor').SceneObject", "panel.Transform:Find('Frame').SceneObject",
          "panel:GetComponent(Motiva.uTweenAlpha)", "panel.Transform:Find('Frame/Line'):GetComponent(TextPic)",
          "panel.Transform:Find('Frame/Line'):GetComponent(DramaWordPlay)", "panel.Transform:Find('Frame/2/Caption').SceneObject"}) {
        // Begins to listen before the story does, and ends with this round, so each part has to
        // cause an error of its own.
        const Logged errors(Log::Level::Error);
        Script(std::string("spoil = function(panel) return ") + part + " end require('Story/Dialogue').Tell {1}");
        // The player is held as soon as the story is asked for. The game therefore has to let go
        // again when the panel turns out to be unusable.
        EXPECT_FALSE(IsFree()) << "the player listens";
        Loop.Run(10);
        EXPECT_TRUE(IsFree()) << part;
        EXPECT_FALSE(SceneObject::Find("UI_Dialogue_Panel"));
        EXPECT_FALSE(errors.Lines.empty()) << part;
    }
}

TEST_F(SampleStoryScreen, SaysALineAgainWhenItsAnswerLeadsThere) {
    Enter();
    Script(R"(
        local load = VantorFramework.ResourceManager.LoadConfig
        VantorFramework.ResourceManager.LoadConfig = function(name)
            return (load(name):gsub('"text":%s*111,%s*"to":%s*3', '"text": 111, "to": 2'))
        end
        require('Story/Dialogue').Tell {1})");
    for (int i = 0; i < 3; ++i)
        Press("UI_Dialogue_Panel/Touch");
    const std::string question = Words();
    // Twice, because the second round begins from a line that has itself been repeated. The
    // answers must vanish while the line is written anew, and come back once a press has completed
    // it.
    for (int i = 0; i < 2; ++i) {
        Press("Frame/2");
        Loop.Run(3);
        EXPECT_FALSE(SceneObject::Find("Frame/2")) << "it is still being written";
        Press("UI_Dialogue_Panel/Touch");
        EXPECT_EQ(Words(), question);
    }
    // The other answer still leads out of the story, so the repetition has an end.
    Press("Frame/1");
    Loop.Run(10);
    EXPECT_TRUE(IsFree());
}
