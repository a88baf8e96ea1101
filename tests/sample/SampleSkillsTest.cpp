/*
 * Plays a fight in the installed game by a script, then judges it by the game's log and by
 * pictures taken at fixed frames. The script and the list of pictures share one timetable, so
 * whoever changes a frame number in one has to look at the other.
 */
#include "engine/base/Files.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

// A script shows a great blow and an evolution directly, without a player who plays cards. The pictures in build/skills are worth a look.
TEST(SampleSkills, AGreatBlowComesOutOfTheDarkAndTheVictorEvolves) {
    InstalledGame game;
    const std::string script = game.Content() + "/skills.lua";
    // The outer coroutine waits for the login panel and goes to the battlefield; the inner one
    // shows the blow from frame 150 and the evolution from frame 270. waitFor goes on at once if
    // its frame has passed, so loading beyond frame 150 would shift the blow against the pictures.
    Files::Write(script, R"(
        require 'Battle/Battle'
        local Fight, Places, Stage = require 'Battle/Fight', require 'Places/Places', require 'Battle/Stage'
        local function side(kind, tint)
            local all = {}
            for i = 1, 3 do
                local traits = {name = kind .. ' ' .. i, mood = 0.5, size = 0.5, tint = tint}
                all[i] = {kind = kind, evolves = 'Bloomling', level = 1, place = 2 * i - 1, skills = {'GreatBlow'}, traits = traits}
            end
            return all
        end
        local how = {mine = side('Sproutling', {1, 1, 1}), theirs = side('Pebblet', {1, 1, 1})}
        local fight = Fight.New(1, how.mine, how.theirs)
        local hero = fight.fighters[2]
        local function waitFor(frame) Yield(function() return Clock.FrameCount >= frame end) end

        StartCoroutine(function()
            while not SceneObject.Find 'ui_login_panel' do Yield() end
            LoginManager.Instance:CloseLogin()
            Places.LeaveLogin()
            Places.Go(Places.Battlefield, function() Stage.Prepare(how) end, function()
                StartCoroutine(function()
                    Stage.Enter(fight.fighters)
                    Stage.ShowBars(fight.fighters)
                    waitFor(150)
                    Stage.Show(fight:Act(hero, 'GreatBlow', fight.fighters[4]))
                    print('The blow is over at ' .. Clock.TimeScale)
                    waitFor(270)
                    Stage.Rest()
                    Stage.Evolve(hero)
                    print(Stage.ActorOf(hero).SceneObject.Name .. ' is there.')
                    Stage.Stop()
                    Stage.Clear()
                end)
            end)
        end)
    )");
    // 149 and 269 are the last frames before the script's next step. No check below reads "blow"
    // and "evolved".
    const std::string log = game.Play(
        420, "", "fighter",
        " --script " + script +
            InstalledGame::PicturesOf(
                "skills",
                {{149, "before"}, {168, "strength"}, {178, "leap"}, {190, "blow"}, {269, "after"}, {335, "light"}, {375, "evolved"}}));
    // The 1 is printed after Stage.Show has returned, so time runs at its normal speed again by
    // then. The second line shows that the hero, a Sproutling, now has a Bloomling as its actor.
    ExpectInOrder(log, {"The blow is over at 1", "Bloomling(Clone) is there."});
    ExpectNoError(log);

    const Area all{0, 0, 1334, 750};
    const auto see = [](const char* name) { return Sight(BuildFolder + "/skills/" + name + ".png"); };
    // A picture has 1334 * 750 = 1,000,500 pixels, so about 70% have to be black, which leaves
    // room for fighters that stay lit.
    const auto isDark = [&](const char* name) { return see(name).CountLike(all, {0, 0, 0, 255}) > 700000; };
    EXPECT_FALSE(isDark("before"));
    EXPECT_TRUE(isDark("strength"));
    EXPECT_GT(see("strength").Sproutlings(all), 500) << "bright all the same";
    EXPECT_TRUE(isDark("leap"));
    EXPECT_GT(see("leap").Pebblets(all), 500);
    EXPECT_FALSE(isDark("after"));
    EXPECT_TRUE(isDark("light"));
    EXPECT_GT(see("light").CountLike(all, {255, 250, 230, 255}), 1000);
}
