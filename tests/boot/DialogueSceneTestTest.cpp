/*
 * Plays a developer who tries characters one by one in the dialogue test scene, taken from the
 * unit table or, in TamerMode, from the tamer table. A Lua function takes the place of
 * CustomPlayStage and notes what it is given.
 */
#include "client/boot/DialogueSceneTest.h"

#include "client/boot/GameManager.h"
#include "tests/scripting/DeveloperButtons.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class DeveloperTriesCharacters : public DeveloperButtons {
protected:
    DeveloperTriesCharacters()
        : DeveloperButtons({{"lua/Config/normal/Unit.json", R"({"id": [1, 50, 101, 102, 20000]})"},
                            {"lua/Config/normal/Tamer.json", R"({"id": [7, 101]})"}}) {
        // `heard` gets the second to sixth arguments, while `last` keeps all of them for a closer
        // look.
        Run("GL_DialogueCtrl = {CustomPlayStage = function(...) heard = heard .. table.concat({select(2, ...)}, ' ', 1, 5) last = {...} end}");
        Scene = SceneObject::Create("Test")->AddComponent<DialogueSceneTest>();
        Loop.Run();
        EXPECT_EQ(Heard(), "") << "the scripts have not started";
        Scene->DialogueID = 3;
        GameManager::initialize = true;
    }
    DialogueSceneTest* Scene;
};

}  // namespace

TEST_F(DeveloperTriesCharacters, OneAfterTheOther) {
    Loop.Run(2);
    EXPECT_EQ(Heard(), "101 0 0 100 0") << "by itself, and once";
    EXPECT_EQ(
        Run("return #last .. ' ' .. last[1] .. ' ' .. last[7].x .. ' ' .. last[10].z .. ' ' .. last[12]"), "12 3 1200 2.6500000953674 1");
    // Of the units, 50 is too low and 20000 too high, so stepping stays between 101 and 102.
    const std::string first = "101 0 0 100 0", second = "102 0 0 100 0";
    EXPECT_EQ(Next(), second);
    EXPECT_EQ(Next(), second) << "the next one's number is too high";
    EXPECT_EQ(Previous(), first);
    EXPECT_EQ(Previous(), first) << "the number before is too low";
    EXPECT_EQ(Show(), first);
    // No unit has a number in this range, so 0 is sent for the character.
    Scene->ActorIDMin = Scene->ActorIDMax = 0;
    EXPECT_EQ(Show(), "0 0 0 100 0");
    EXPECT_THAT(Errors(), IsEmpty());
}

// In this mode the number goes into the sixth argument and the second stays 0. The two tamers have
// the indexes 0 and 1, so there is none after 101: 0 is sent, and the indexes 2 and 3 are logged
// as out of range.
TEST_F(DeveloperTriesCharacters, OfTheOtherTable) {
    Scene->TamerMode = true;
    Loop.Run(2);
    EXPECT_EQ(Heard(), "0 0 0 100 101");
    EXPECT_EQ(Next(), "0 0 0 100 0");
    EXPECT_THAT(Errors(), ElementsAre("LoadTamerCofig Error:_index 2 out of range(2)!", "LoadTamerCofig Error:_index 3 out of range(2)!"));
}
