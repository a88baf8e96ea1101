/*
 * Runs the game's own battle rules in Lua on a table of single moves, and compares whom each one
 * hits and for how much damage. Mismatches are gathered as text, so one run reports all wrong
 * cases, and an empty result means that the rules hold.
 */
#include "engine/base/Files.h"
#include "tests/Folders.h"
#include "tests/script/ScriptFixture.h"

using FightRules = ScriptFixture;

TEST_F(FightRules, SayWhomAMoveHitsAndHowHard) {
    const std::string rules = Files::ReadText(SourceFolder + "/content/lua/Battle/Fight.lua");
    // Wrapping the rules in a function keeps their locals apart and turns what the file returns
    // into `Fight`. Fighters are made anew for each case, so no damage carries over. Roll is
    // replaced to take chance out: a roll of up to 8 decides on a critical hit, which 1 grants,
    // and others give 10 unless `luck` is set. Life stops at 0: a hit of 80 takes 60 to 0 and must
    // be told as a fall, while 20 leaves 40 and must not.
    EXPECT_EQ(Run("local Fight = (function() " + rules + " end)()" + R"(
        -- A fighter on place `from` uses a skill on the enemy on place `at`. `does` has the damage at each place.
        -- Enemies begin with a life of 60.
        local cases = {
            {'Strike', from = 1, at = 1, does = '20 at 1'},
            {'Strike', from = 2, at = 1, does = '16 at 1'},  -- weaker from the back row
            {'Strike', from = 1, at = 2, does = '16 at 2'},  -- and against the back row
            {'Strike', from = 6, at = 2, does = '12 at 2'},
            {'Shot', from = 6, at = 2, does = '17 at 2'},  -- a shot isn't weaker
            {'GreatBlow', from = 2, at = 1, does = '13 at 1, 13 at 2, 13 at 3'},
            {'GreatBlow', from = 2, at = 1, fallen = 2, does = '13 at 1, 13 at 3'},
            {'Strike', from = 1, at = 1, luck = 1, does = '18 at 1'},
            {'Strike', from = 1, at = 1, luck = 21, does = '22 at 1'},
            {'Strike', from = 1, at = 1, isCritical = true, does = '30 at 1'},
            {'Strike', from = 1, at = 1, level = 6, does = '30 at 1'},
            {'Strike', from = 1, at = 1, level = 31, does = '80 at 1'},
        }
        local wrong = {}
        for _, case in ipairs(cases) do
            local mine, theirs = {{skills = {}, level = case.level or 1, place = case.from}}, {}
            for place = 1, 3 do theirs[place] = {skills = {}, level = 1, place = place} end
            local fight = Fight.New(1, mine, theirs, 0)
            if case.fallen then theirs[case.fallen].life = 0 end
            function fight:Roll(most) return most == 8 and (case.isCritical and 1 or 8) or case.luck or 10 end
            local does = {}
            for i, hit in ipairs(fight:Act(mine[1], case[1], theirs[case.at]).hits) do
                does[i] = hit.damage .. ' at ' .. hit.at.place
                local life = math.max(60 - hit.damage, 0)
                if hit.at.life ~= life or hit.falls ~= (life == 0) or hit.isCritical ~= (case.isCritical or false) then
                    does[i] = does[i] .. ', but not as it is told'
                end
            end
            does = table.concat(does, ', ')
            if does ~= case.does then table.insert(wrong, ('%s from %d: %s, not %s'):format(case[1], case.from, does, case.does)) end
        end
        return table.concat(wrong, '\n')
    )"),
              "");
}
