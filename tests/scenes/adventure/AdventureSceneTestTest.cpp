#include "client/scenes/adventure/AdventureSceneTest.h"

#include "client/framework/GameManager.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::IsEmpty;

namespace {

class DeveloperTriesAnAdventure : public GameWithPacks {
protected:
    // The order of the ids matters, since Previous and Next go through this list. The metatable
    // answers to whatever name is asked for, so an unexpected call shows up in the text too.
    // select('#', ...) also counts arguments that are nil, which is why "nil" can be read in the
    // results.
    explicit DeveloperTriesAnAdventure(const std::string& units = "[50, 120, 90, 130]")
        : GameWithPacks({{"lua/Config/normal/Unit.json", "{\"id\": " + units + "}"}}) {
        Run(R"(
            heard = ''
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
    std::string Heard() { return Run("local now = heard heard = '' return now"); }
    // Of a button, from the top left.
    std::string Tap(float x, float y) {
        // Input counts y from the bottom, so the height is turned round here.
        InputFeed::FingerDown(1, {x, static_cast<float>(Screen::Height()) - y});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run(2);
        return Heard();
    }
    std::string Show() { return Tap(200, 100); }
    std::string Previous() { return Tap(200, 200); }
    std::string Next() { return Tap(400, 200); }

    AdventureSceneTest* Scene;
};

}  // namespace

TEST_F(DeveloperTriesAnAdventure, WithOneUnitAfterTheOther) {
    Loop.Run(2);
    EXPECT_EQ(Show(), "") << "the scripts have not started";
    GameManager::initialize = true;
    Loop.Run(2);
    EXPECT_EQ(Heard(), "AdventureEnter nil 0 111; ") << "by itself, and once";

    // Unit 50 comes first but its number is too low, so 120 is shown. Next then passes over 90 to
    // 130.
    EXPECT_EQ(Show(), "DebugLoadNode 120 true; ");
    EXPECT_EQ(Next(), "DebugLoadNode 130 true; ") << "the one between has too low a number";
    EXPECT_EQ(Previous(), "DebugLoadNode 130 true; ") << "and from there it goes forward again";
    EXPECT_EQ(Next(), "DebugLoadNode 130 true; ") << "it is the last one";
    Scene->BossShow = true;
    EXPECT_EQ(Show(), "DebugShowBossShow 130 0 true; ");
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
