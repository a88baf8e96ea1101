#include "engine/app/MainLoop.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "tests/Fuzz.h"
#include "tests/script/ScriptFixture.h"
#include "tests/script/ScriptStorm.h"

// Whatever values scripts pass to the program's functions, they get a result or an error, and the program goes on.

class ScriptFuzz : public ScriptFixture {};

// Environment variables: OMNI_FUZZ_ROUNDS=1000 makes more calls, OMNI_FUZZ_SEED=2 other ones, and OMNI_FUZZ_CLASSES="Text Image" leaves
// out the members of all other classes.
TEST_F(ScriptFuzz, RandomValuesGiveResultsOrErrors) {
    Clock::SetFixedFrameTime(1.0 / 60);
    Screen::SetResolution(160, 90);
    MainLoop::Start();

    const ScriptStorm storm(*State);
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 60); round > 0; --round) {
        ASSERT_NO_THROW(storm.Call(100)) << Run("return last");
        ASSERT_TRUE(State->IsOpen());
        MainLoop::RunFrame();
        if (round % 10 == 0) {
            const Keep<Texture2D> picture = new Texture2D(Screen::Width(), Screen::Height());
            picture->ReadPixels({0, 0, 1000, 1000}, 0, 0);
        }
        Logged.clear();
    }
    EXPECT_EQ(Run("return 1 + 1"), "2");
}
