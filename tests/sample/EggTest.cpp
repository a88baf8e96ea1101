/*
 * Runs an Egg in quarter-second frames: it hatches just once, in frame 5, and its nest is gone
 * afterwards.
 */
#include "client/sample/Egg.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

TEST(Egg, HatchesOnceItWasWarmForASecond) {
    FrameLoop loop(0.25);
    const Ref<SceneObject> nest = SceneObject::Create("Nest");
    nest->AddComponent<Egg>()->Hatched.Add([](Egg*) { See("hatches"); });
    loop.Run(10);
    EXPECT_THAT(Seen(), testing::ElementsAre("5 hatches"));
    EXPECT_FALSE(nest);
}
