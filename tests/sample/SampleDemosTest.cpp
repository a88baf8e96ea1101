/*
 * Plays whole runs of the installed game in which a Lua script opens demo scenes, and judges them
 * by the log and, in two of the tests, by saved pictures. Each test writes its script into the
 * game's content folder and passes it to game.Play with a trace of input and the frames to
 * photograph. Taps and pictures are set to fixed frames, so a longer wait in a script means moving
 * them too.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/picture/Picture.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

namespace {

int CountPixels(const Picture& picture, bool (*isMeant)(const Color32&)) {
    return static_cast<int>(std::ranges::count_if(picture.Pixels, isMeant));
}
bool IsCyan(const Color32& c) { return c.r < 60 && c.g > 200 && c.b > 200; }

}  // namespace

// Opens seven demo scenes in one run, each for 80 frames, and takes an early and a late picture of each. A second run
// with the same seed has to log and show the same.
TEST(SampleDemos, ShowTheSameWithTheSameSeed) {
    InstalledGame game;
    // One string feeds both lists: Split gives the names to the C++ side, and gmatch '%a+' takes
    // them apart again in Lua. So demos[i] is the scene that the script opens as number i, as long
    // as the names consist of letters.
    const std::string names = "Cells Wanderers Path Orbits Story Fountain Road";
    const std::vector<std::string> demos = Split(names, ' ');
    const std::string script = game.Content() + "/demos.lua", folder = BuildFolder + "/demos/";
    Files::Write(script, R"(
        StartCoroutine(function()
            while not SceneObject.Find 'ui_login_panel' do Yield() end
            for name in (')" +
                             names + R"('):gmatch '%a+' do
                require('Places/Demos').Open('Demo' .. name)
                for frame = 1, 80 do Yield() end
                print('Time goes at ' .. Clock.TimeScale)
            end
        end)
    )");
    constexpr int First = 70, Each = 80;
    const auto file = [&](const std::string& player, std::size_t demo, const char* when) {
        return folder + player + "/" + demos[demo] + when + ".png";
    };
    const auto play = [&](const std::string& player) {
        std::map<int, std::string> pictures;
        // Scene i is reckoned to begin at frame 70 + 80 * i. For Orbits, with i = 3, that is 310:
        // its pictures are taken at 330 and 385, and the tap at 350 falls between them. The run
        // ends at 70 + 80 * 7 = 630, after the last picture at 625.
        for (std::size_t i = 0; i < demos.size(); ++i)
            for (const auto& [after, when] : {std::pair(20, " early"), {75, " late"}})
                pictures[First + static_cast<int>(i) * Each + after] = demos[i] + when;
        // Taps the slider of DemoOrbits, which makes time slower.
        return game.Play(First + Each * static_cast<int>(demos.size()), InstalledGame::Tap(First + 3 * Each + 40, 560, 60), player,
                         " --script " + script + InstalledGame::PicturesOf("demos/" + player, pictures));
    };
    const std::string log = play("one");
    std::vector<std::string> lines;
    // The newline makes the match strict, as 1.5 wouldn't fit. Story comes right after Orbits and
    // has to print 1 again, so the slow time must not leak into the next scene.
    for (const std::string& demo : demos) {
        lines.push_back("Demo" + demo + " is open.");
        lines.push_back(std::string("Time goes at ") + (demo == "Orbits" ? "0." : "1\n"));
    }
    ExpectInOrder(log, lines);

    EXPECT_EQ(play("two"), log);
    for (std::size_t i = 0; i < demos.size(); ++i) {
        for (const char* when : {" early", " late"})
            EXPECT_TRUE(Files::ReadBytes(file("one", i, when)) == Files::ReadBytes(file("two", i, when))) << demos[i] << when;
        const Picture early = Picture::Decode(Files::ReadBytes(file("one", i, " early"))),
                      late = Picture::Decode(Files::ReadBytes(file("one", i, " late")));
        EXPECT_EQ(early.Pixels == late.Pixels, demos[i] == "Cells") << demos[i] << ": only the first one stands still";
        EXPECT_EQ(CountPixels(late, IsCyan) > 3000, i < 2) << demos[i];
    }
}

TEST(SampleDemos, HaveAWayBackToTheMeadow) {
    InstalledGame game;
    const std::string script = game.Content() + "/demo.lua";
    Files::Write(script,
                 "StartCoroutine(function() Yield(function() return LoginManager.Instance:IsInGame() end) "
                 "WaitForSeconds(2) require('Places/Demos').Open 'DemoOrbits' end)");
    const std::string log = game.Play(330, InstalledGame::EnterAsNew(90) + InstalledGame::Tap(260, 186, 681), "one",
                                      " --script " + script + InstalledGame::PicturesOf("demos/way", {{250, "there"}, {328, "back"}}));
    ExpectInOrder(log, {"DemoOrbits is open."});

    const Sight there(BuildFolder + "/demos/way/there.png"), back(BuildFolder + "/demos/way/back.png");
    const Area things{602, 24, 696, 174}, monsters{200, 150, 934, 250};
    const Color32 paper{255, 250, 240, 255};
    // Looks at the right part of things: both end at x = 1298, as 930 + 368 = 602 + 696. The zeros
    // get their meaning from the second picture, where paper and monsters do turn up in these
    // areas.
    EXPECT_EQ(there.CountLike({930, 24, 368, 174}, paper), 0) << "room for what the scene itself has";
    EXPECT_EQ(there.Sproutlings(monsters), 0);
    EXPECT_GT(back.CountLike(things, paper), 10000);
    EXPECT_GT(back.Sproutlings(monsters), 100);
}

// Fingers that tremble drag the picture of a monster to another place on the field, scroll the player's cards, drag a card onto the third
// enemy, and click a card. None of the monsters can evolve.
TEST(SampleDemos, ATestBattleHearsFingersThatTremble) {
    InstalledGame game;
    const std::string script = game.Content() + "/demo.lua";
    // Both replacements are made before DemoBattle opens. Targets are counted through both sides,
    // the player's first: with two monsters of his own, target 5 is logged as enemy 3. In decode,
    // one nil clears both fields, since Lua fills up missing values with nil.
    Files::Write(script, R"(
        local Fight = require 'Battle/Fight'
        local play = Fight.Play
        function Fight:Play(card, target)
            print(self.sides[1][1].traits.name .. ' stands on place ' .. self.sides[1][1].place .. '.')
            print('A card is played on enemy ' .. target - #self.sides[1] .. ' of ' .. #self.sides[2] .. ', from a hand of ' .. #self.hand .. '.')
            return play(self, card, target)
        end
        local json = require 'cjson'
        local decode = json.decode
        function json.decode(text)
            local table = decode(text)
            if table.Sproutling then table.Sproutling.evolves, table.Pebblet.evolves = nil end
            return table
        end
        require('Places/Demos').Open 'DemoBattle'
    )");
    // The scroll begins sideways, 40 across and 12 up, and the card's drag begins upward, 4 across
    // and 22 up. The last drag strays at most 4 across and 7 up from its start, and still has to
    // count as a click.
    const std::string log = game.Play(
        460,
        InstalledGame::Drag(180, {{346, 88}, {349, 110}, {342, 200}, {333, 252}, {330, 256}}) + InstalledGame::Tap(200, 930, 88) +
            InstalledGame::Drag(240, {{700, 100}, {660, 112}, {560, 107}, {480, 118}, {380, 111}}) +
            InstalledGame::Drag(270, {{450, 100}, {446, 122}, {560, 190}, {750, 260}, {891, 331}, {895, 335}}) +
            InstalledGame::Drag(430, {{440, 100}, {444, 107}, {437, 98}}),
        "one",
        " --script " + script +
            InstalledGame::PicturesOf(
                "demos/battle", {{184, "placed"}, {245, "scrolled"}, {274, "dragged"}, {275, "aimed"}, {459, "played"}}));
    ExpectInOrder(
        log, {"Sproutling stands on place 6.", "A card is played on enemy 3 of 4, from a hand of 8.", "A card is played on enemy "});
}
