/*
 * Tests the level in two ways. Two tests play an installed game with input prepared in advance,
 * then judge it by the order of its log lines and by counting pixels of known colours in saved
 * pictures. The test between them drives a running game directly: it calls scripts, moves the
 * finger, runs the loop and looks at scene objects. In the played games, input and pictures are
 * tied together by frame numbers alone, so whoever moves a tap has to check the frames of
 * everything after it.
 */
#include "client/scenes/SceneSchedulerNative.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/RunningGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <regex>

// The player goes up to a monster, wins the fight, taps on the door to the cave, leaves the cave by joystick, and returns to
// the boat. As on a real phone, the finger moves a little in each tap.
TEST(SampleLevel, LeadsThroughAFightBackToWhereThePlayerStood) {
    InstalledGame game;
    const std::string script = game.Content() + "/level.lua";
    // The wrapper around Battle.Begin changes the fighters before it calls the original, so the
    // fight starts with one nearly dead monster. The listeners print only for Places.Level, which
    // keeps other places out of the log. A line such as "Leaves from -1.20, false, true" gives the
    // player's x and whether the dolls of nodes 1 and 2 exist.
    Files::Write(script, R"(
        -- The time for a card is over at once, so the first one is played by itself. It is enough to win.
        require('Battle/Countdown').IsOver = function() return true end
        local Battle = require 'Battle/Battle'
        local begin = Battle.Begin
        function Battle.Begin(how)
            for _, fighter in ipairs(how.mine) do fighter.skills = {'Strike'} end
            how.theirs = {how.theirs[1]}
            how.theirs[1].lives = 0.01
            begin(how)
        end
        local Places = require 'Places/Places'
        local function tell(when)
            return function(place)
                if place ~= Places.Level then return end
                local function isThere(number) return SceneObject.Find('Node_' .. number .. '_doll') ~= nil end
                print(('%s %.2f, %s, %s'):format(when, SceneObject.Find('OwnPlayer_doll').Transform.Position.x, isThere(1), isThere(2)))
            end
        end
        EventManager.Listen('OnLeave', tell 'Leaves from')
        StartCoroutine(function()
            Yield(function() return LoginManager.Instance:IsInGame() end)
            EventManager.Listen('OnArrive', tell 'Comes to')
            WaitForSeconds(2)
            Places.Go(Places.Level)
        end)
    )");
    const auto tap = [](int frame, int x, int y) { return InstalledGame::Drag(frame, {{x, y}, {x + 3, y + 2}}); };
    std::string player = InstalledGame::EnterAsNew(90);
    for (int i = 0; i < 4; ++i)
        player += tap(230 + 40 * i, 1100, i % 2 ? 430 : 230);  // by turns on the path and above it in the picture
    // These are frame numbers. The pictures and the length of the second game depend on them:
    // "after the fight" at 815 comes 15 frames after GoOn, and "door" at 906 comes 46 after Door.
    constexpr int Begin = 480, GoOn = 800, Door = 860, Cave = 980;
    player += tap(Begin, 866, 91) + tap(GoOn, 664, 80) + tap(Door, 1188, 415) + InstalledGame::Down(Cave, 180, 180) +
              InstalledGame::Move(Cave + 1, 181, 240) + InstalledGame::Up(Cave + 30);
    // Taps near the left edge at frames 1050, 1080 and so on up to 1230, because one tap doesn't
    // lead the whole way back.
    for (int frame = Cave + 70; frame < 1240; frame += 30)
        player += tap(frame, 60, 390);
    const std::string log = game.Play(
        1300, player, "one",
        " --script " + script +
            InstalledGame::PicturesOf("level", {{300, "woods"}, {815, "after the fight"}, {906, "door"}, {940, "cave"}, {1295, "back"}}));
    ExpectInOrder(log, {"Comes to 0.00, true, true", "The player meets monster 1.", "Leaves from", "The player has won.", "Comes to",
                        "The player is in the cave.", "The player is in the woods.", "Leaves from -1"});
    EXPECT_THAT(log, testing::ContainsRegex("Leaves from -1.*, false, true")) << "it has been beaten";
    std::smatch places;
    // In this regex, [^]* also crosses line ends, which a dot does not. The first group takes no
    // minus sign, so it can't match the last departure at -1. Both numbers are compared as text
    // with two decimals, so differences that vanish in rounding don't count.
    ASSERT_TRUE(std::regex_search(log, places, std::regex("Leaves from ([0-9.]+)[^]*Comes to ([0-9.]+), true, true\n[^]*in the cave")));
    EXPECT_EQ(places[1], places[2]);

    // A monster that has won leaves the player alone.
    const std::string weak = "for _, fighter in ipairs(how.mine) do fighter.lives = 0.01 end";
    // The text to replace has to match the script above exactly. Now the player's fighters are the
    // weak ones, and the monster keeps its lives.
    Files::Write(script, Replace(Files::ReadText(script), "how.theirs[1].lives = 0.01", weak));
    const std::string lost = game.Play(Door, player, "loser", " --script " + script);
    ExpectInOrder(lost, {"The player meets monster 1.", "The others have won.", "Comes to"});
    // The first and the last find are the same only if the line is logged no more than once.
    // ExpectInOrder has already asked for it.
    EXPECT_EQ(lost.find("The player meets"), lost.rfind("The player meets"));

    const auto see = [](const char* name) { return Sight(BuildFolder + "/level/" + name + ".png"); };
    const auto firs = [&](const char* name, const Area& area) { return see(name).CountLike(area, {65, 132, 96, 255}); };
    // An area is x, y, width and height: Right begins at 740 and ends at 740 + 594 = 1334. The
    // gaps of 10 pixels keep the edges of the halves out of the count.
    constexpr Area Whole{0, 0, 1334, 750}, Left{0, 0, 600, 750}, Crack{610, 0, 120, 750}, Right{740, 0, 594, 750};
    EXPECT_GT(firs("woods", Whole), 1000);
    EXPECT_EQ(firs("cave", Whole), 0);
    EXPECT_GT(firs("door", Left), 1000) << "the last picture, which opens like a door";
    EXPECT_EQ(firs("door", Crack), 0);
    EXPECT_GT(firs("door", Right), 1000);
    EXPECT_GT(see("back").Sproutlings(Whole), 100) << "the meadow";
}

// TEST_F takes its suite name from the fixture, so this empty class gives the test a name of its
// own.
class SampleWoods : public RunningGame {};

// The player taps on the person at the end of the way, first from the left and then from the right. Each time, the
// player walks up to this person, and is greeted.
TEST_F(SampleWoods, WhoTouchesSomebodyStandsWhereBothAreSeenAndHearsHim) {
    const auto isThere = [] { return !SceneSchedulerNative::IsBusy(); };
    Enter();
    RunUntil(isThere);
    Script("local Places = require 'Places/Places' Places.Go(Places.Level)");
    RunUntil(isThere);
    // Level is a global on purpose: the later Script calls in the loop use it again.
    Script(R"(
        Level = require('Places/Level').Controller()
        Level:SetOwnPlayerCustomPosRot(Vector3(30, 0, -1), Quaternion.Identity, false)  -- past the monster
    )");
    const Vector3 host = SceneObject::Find("Spots/Person 1")->GetTransform().Position();
    for (const int side : {-4, 4}) {
        Script("Level:LetOwnPlayerAutoGoTo(Vector3(" + ToText(host.x + side) + ", 0, -1), nil)");
        Loop.Run(240);
        // In the second round this also shows that the first greeting has gone, so the words found
        // below are new ones.
        EXPECT_FALSE(SceneObject::Find("Spots/Person 1/Words")) << side;
        // The point is computed anew in each round, because the camera may have moved with the
        // player. The loop runs between press and release so that the game sees the finger down.
        InputFeed::FingerDown(0, Vector2(Camera::Main()->WorldToScreenPoint(host + Vector3(0, 1, 0))));
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(60);
        EXPECT_TRUE(SceneObject::Find("Spots/Person 1/Words")) << side;
        EXPECT_LT(SceneObject::Find("OwnPlayer_doll")->GetTransform().Position().z, host.z - 1.5f) << side;
        Loop.Run(60);
    }
}

TEST(SampleLevel, ShowsOneMonsterAfterAnotherToDevelopers) {
    InstalledGame game;
    const std::string script = game.Content() + "/demo.lua";
    Files::Write(script, "require('Places/Demos').Open 'DemoAdventure'");
    // Each picture falls between two inputs: 235 is before the first tap, 270 and 310 follow one
    // tap each, and 385 lies between the two keys.
    const std::string log = game.Play(
        420,
        InstalledGame::Tap(240, 200, 650) + InstalledGame::Tap(280, 400, 550) + InstalledGame::Key(320, "Keypad5") +
            InstalledGame::Key(390, "Keypad2"),
        "one",
        " --script " + script + InstalledGame::PicturesOf("level/demo", {{235, "level"}, {270, "first"}, {310, "next"}, {385, "gone"}}));
    ExpectInOrder(log, {"DemoAdventure is open.", "The player is in the level.", "The player is in the cave."});
    const auto see = [](const char* name) { return Sight(BuildFolder + "/level/demo/" + name + ".png"); };
    constexpr Area Way{200, 100, 1134, 250};  // its stones are as grey as a Pebblet, so only differences count
    EXPECT_GT(see("first").Sproutlings(Way), see("level").Sproutlings(Way) + 200) << "beside the player's pet";
    // This count serves as the reference for both neighbours: if it is 900, "first" and "gone"
    // must each stay below 700.
    const int next = see("next").Pebblets(Way);
    EXPECT_GT(next, see("first").Pebblets(Way) + 200);
    EXPECT_LT(see("gone").Pebblets(Way), next - 200);
}
