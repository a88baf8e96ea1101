/*
 * Checks callbacks that DelayTimeRemove runs after a delay: how requests replace each other, and
 * that time stands still for an inactive object. Scripts collect letters in `heard`, which Heard
 * returns and empties, so each check sees what came since the last one.
 */
#include "client/anim/DelayTimeRemove.h"

#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;

namespace {

class DelayTimeRemoveTest : public ScriptFixture {
protected:
    DelayTimeRemoveTest() {
        Object = SceneObject::Create("Glow");
        State->Globals().Set("timer", Object->AddComponent<DelayTimeRemove>());
        Run("heard = '' function note(name) return function() heard = heard .. name end end");
        Loop.Run();
    }
    std::string Heard() { return Run("local now = heard heard = '' return now"); }

    FrameLoop Loop{0.1};
    SceneObject* Object;
};

TEST_F(DelayTimeRemoveTest, ANewRequestTakesThePlaceOfTheOneWithItsNumber) {
    Run("timer:SetDelayCallBackById(0.5, note('a'), 1) timer:SetDelayCallBackById(0.5, note('b'), 2) timer:SetDelayCallBack(0.5, note('c'))");
    Loop.Run(3);
    // Takes the place of 'a', which is never heard, and counts from now: three frames have passed,
    // so 'd' comes in the ninth.
    Run("timer:SetDelayCallBackById(0.5, note('d'), 1)");
    Loop.Run(2);
    EXPECT_EQ(Heard(), "");
    Loop.Run();  // the sixth frame since the first requests: a timer of 0.5 s ends in the first frame after five of 0.1 s
    EXPECT_EQ(Heard(), "bc");
    Loop.Run(3);
    EXPECT_EQ(Heard(), "d");
    Run("timer.Func()");
    EXPECT_EQ(Heard(), "d");
    // Even a delay of 0 waits for the next frame, but a request made inside a callback still runs
    // in that same frame.
    Run("timer:SetDelayCallBackById(0, function() note('e')() timer:SetDelayCallBack(0, note('f')) end, 1)");
    EXPECT_EQ(Heard(), "");
    Loop.Run();
    EXPECT_EQ(Heard(), "ef");
}

TEST(DelayTimeRemove, WaitsOnlyWhileItIsActive) {
    FrameLoop loop(0.1);
    SceneObject* const glow = SceneObject::Create("Glow");
    glow->AddComponent<DelayTimeRemove>()->SetDelayCallBack(0.3f, [] { See("fades"); });
    glow->SetActive(false);
    loop.Run(10);
    glow->SetActive(true);
    loop.Run(10);
    // Ten frames pass while it is inactive and don't count. The 0.3 s then end in the first frame
    // after three of 0.1 s: 10 + 4 = 14.
    EXPECT_THAT(Seen(), testing::ElementsAre("14 fades"));
}

}  // namespace
