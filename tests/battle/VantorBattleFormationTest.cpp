/*
 * Runs script chunks against a battle formation that keeps its size, force and places between
 * calls, so the order of the chunks matters. Run hands back the result, or the error message, as
 * text.
 */
#include "tests/script/ScriptFixture.h"

using testing::HasSubstr;

namespace {

class Formation : public ScriptFixture {
protected:
    Formation() {
        Run("F = VantorBattleFormation "
            "function ids(list) local all = {} for i = 0, list.Count - 1 do all[i + 1] = list[i] end return table.concat(all, ' ') end");
    }
};

}  // namespace

TEST_F(Formation, NumbersItsPlacesRowByRow) {
    const struct {
        // An empty size keeps that of the row above, so rows can't be reordered: after the two
        // refused sizes, the grid must still be 2 by 3, where place 6 shares a row with 4 and 5.
        const char* Size;
        const char* Ask;
        const char* Ids;
    } cases[] = {
        {"", "F.GetSameRowIds(1)", "1 2"},
        {"", "F.GetSameRowIds(4)", "3 4"},
        {"", "F.GetSameColIds(2)", "2 4"},
        {"F.SetFormationSize(2, 3, 5.5)", "F.GetSameRowIds(5)", "4 5 6"},
        {"", "F.GetSameColIds(5)", "2 5"},
        {"pcall(F.SetFormationSize, 0, 3, 1) pcall(F.SetFormationSize, 2, -1, 1)", "F.GetSameRowIds(6)", "4 5 6"},
        {"F.SetFormationSize(3, 2, 5.5)", "F.GetSameColIds(3)", "1 3 5"},
    };
    for (const auto& [size, ask, ids] : cases)
        EXPECT_EQ(Run(std::string(size) + " return ids(" + ask + ")"), ids) << size << ask;
    // The second call refills the list that `first` refers to, so whoever needs the ids longer
    // must copy them.
    EXPECT_EQ(Run("local first = F.GetSameRowIds(1) F.GetSameRowIds(3) return ids(first)"), "3 4") << "a list that is used again";
    EXPECT_EQ(Run("F.SetPlayerForce(2) return F.PlayerForce .. ' ' .. F.DefaultDis"), "2 5.5");
    EXPECT_THAT(Run("F.SetFormationSize(0, 1, 1)"), HasSubstr("rows and columns"));
}

TEST_F(Formation, KnowsThePlacesBetween) {
    // The second call for the same place must replace the nines, or the centre wouldn't be (1, 0,
    // 2), halfway between (0, 0, 0) and (2, 0, 4).
    Run("F.SetFormationPos(1, 1, 9, 9, 9) F.SetFormationPos(1, 1, 0, 0, 0) F.SetFormationPos(1, 2, 2, 0, 4)");
    EXPECT_EQ(Run("return F.GetFormationCenterPos(1) == Vector3(1, 0, 2) and F.GetRowCenter(1, 2) == Vector3(1, 0, 2) and "
                  "F.GetColumnFrontPos(1, 2) == Vector3.Zero and F.GetFormationCenterPos(7) == Vector3.Zero"),
              "True");
    for (const char* const unknown : {"F.GetRowCenter(7, 1)", "F.GetRowCenter(1, 3)", "F.GetColumnFrontPos(1, 4)"})
        EXPECT_NE(Run(unknown), "") << unknown;
}
