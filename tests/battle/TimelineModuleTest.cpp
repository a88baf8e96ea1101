#include "client/battle/TimelineModule.h"

#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(TimelineModule, CallsEverybodyInEachSecondStepWhateverTheyRegister) {
    TimelineModule module;
    std::uint64_t count = 0;
    const auto happenedIn = [&](int steps) {
        for (int i = 0; i < steps; ++i)
            module.OnScaledFixedUpdate(++count);
        return Happened();
    };
    std::function<void()> then;
    const Callback<void()> a([&] {
        See("a");
        if (then)
            std::exchange(then, nullptr)();
    });
    const Callback<void()> b([] { See("b"); }), c([] { See("c"); });
    module.RegisterUpdate(a);
    module.RegisterUpdate(nullptr);
    module.RegisterUpdate(b);
    module.RegisterUpdate(b);
    EXPECT_THAT(happenedIn(1), ElementsAre());
    EXPECT_THAT(happenedIn(2), ElementsAre("a", "b", "b"));
    module.UnRegisterUpdate(b);
    EXPECT_THAT(happenedIn(2), ElementsAre("a", "b"));

    // What changes during a tick counts from the next one on, also after an error.
    then = [&] {
        module.UnRegisterUpdate(b);
        module.RegisterUpdate(c);
        module.UnRegisterUpdate(a);
        module.RegisterUpdate(a);
        throw std::runtime_error("broken");
    };
    EXPECT_THAT(happenedIn(2), ElementsAre("a", "b"));
    EXPECT_THAT(happenedIn(2), ElementsAre("c", "a"));

    count += 100;  // the module has missed 100 steps: until it has caught up, each step brings a tick
    EXPECT_THAT(happenedIn(2), ElementsAre("c", "a", "c", "a"));

    // Scripts can get the module. A tick that they begin within a tick does nothing.
    then = [&] {
        module.UnRegisterUpdate(c);
        module.UnRegisterUpdate(a);
        module.OnScaledFixedUpdate(count + 2);
    };
    module.RegisterUpdate(b);
    EXPECT_THAT(happenedIn(1), ElementsAre("c", "a", "b"));
}
