/*
 * Plays a developer who steps through units in the adventure test scene with buttons and keys. A
 * Lua table stands in for the level controller and notes each call with its arguments in `heard`,
 * which the tests compare. Nothing is called until GameManager::initialize is set.
 */
#include "client/boot/AdventureSceneTest.h"

#include "client/boot/GameManager.h"
#include "tests/scripting/DeveloperButtons.h"

using testing::IsEmpty;

namespace {

class DeveloperTriesAnAdventure : public DeveloperButtons {
protected:
    DeveloperTriesAnAdventure() : DeveloperButtons({{"lua/Config/normal/Unit.json", R"({"id": [50, 120, 90, 130]})"}}) {
        // Any name looked up in the table gives a function that notes that name. Counting with
        // select('#') keeps nil arguments, so they appear as "nil".
        Run(R"(
            GL_AdventureLevelCtrl = setmetatable({}, {__index = function(_, name)
                return function(...)
                    heard = heard .. name
                    for i = 1, select('#', ...) do heard = heard .. ' ' .. tostring((select(i, ...))) end
                    heard = heard .. '; '
                end
            end})
        )");
        Scene = SceneObject::Create("Test")->AddComponent<AdventureSceneTest>();
    }
    AdventureSceneTest* Scene;
};

}  // namespace

// The order of the table counts, not that of the numbers: 50, 120, 90, 130. From 120, Next passes
// over 90 to 130.
TEST_F(DeveloperTriesAnAdventure, WithOneUnitAfterTheOther) {
    Loop.Run(2);
    EXPECT_EQ(Show(), "") << "the scripts have not started";
    GameManager::initialize = true;
    Loop.Run(2);
    EXPECT_EQ(Heard(), "AdventureEnter nil 0 111; ") << "by itself, and once";

    EXPECT_EQ(Show(), "DebugLoadNode 120 true; ");
    EXPECT_EQ(Next(), "DebugLoadNode 130 true; ") << "the one between has too low a number";
    EXPECT_EQ(Previous(), "DebugLoadNode 130 true; ") << "and from there it goes forward again";
    EXPECT_EQ(Next(), "DebugLoadNode 130 true; ") << "it is the last one";
    Scene->BossShow = true;
    EXPECT_EQ(Show(), "DebugShowBossShow 130 0 true; ");
    // 130 is now above the maximum, so the entry before it in the table, 90, is shown.
    Scene->ActorIDMax = 125;
    EXPECT_EQ(Show(), "DebugShowBossShow 90 0 true; ");
    Scene->ActorIDMin = 1000;
    EXPECT_EQ(Show(), "DebugShowBossShow 90 0 true; ") << "there is none, so the last one stays";

    for (const KeyCode key : {KeyCode::Keypad3, KeyCode::Keypad5, KeyCode::Keypad4})
        InputFeed::Key({.Key = key});
    Loop.Run();
    EXPECT_EQ(Heard(), "ChangeScene nil 3; Test; Test2; ");
    EXPECT_THAT(Errors(), IsEmpty());
}
