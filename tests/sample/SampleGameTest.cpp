#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

// The sample game as ./play runs it: everything it is made of has a part in what it logs.
TEST(SampleGame, SaysTheSameInEveryRun) {
    InstalledGame game;
    // A player opens the monster book, chooses the second one, gives it another name, thinks of a third and drops it, and
    // closes the book.
    const std::string player = R"(
{"frame": 133, "touch": 0, "down": [148, 692], "up": true}
{"frame": 148, "touch": 0, "down": [250, 425], "up": true}
{"frame": 150, "touch": 0, "down": [647, 87], "up": true}
{"frame": 152, "key": "A", "with": ["Control"]}
{"frame": 153, "text": "Rosa 小红"}
{"frame": 155, "key": "Return"}
{"frame": 157, "touch": 0, "down": [647, 87], "up": true}
{"frame": 159, "text": "Rosalinde"}
{"frame": 161, "key": "Escape"}
{"frame": 163, "key": "Escape"}
)";
    const auto run = [&](const char* data) { return game.Play(185, player, data); };
    const std::string log = run("one");
    for (const char* line : {"Good morning! Day 1 begins.", "The meadow is there, with 6 eggs.",
                             "Pip, a Sproutling, has hatched. Piu piu!", "Boulder, a Pebblet, has hatched. Clonk!",
                             "A Pebblet is called \"Rosa 小红\" now."})
        EXPECT_THAT(log, testing::HasSubstr(std::string("\tinfo\t") + line));
    EXPECT_THAT(log, testing::Not(testing::ContainsRegex("\t(error|exception)\t")));
    EXPECT_EQ(run("two"), log);
    EXPECT_THAT(run("two"), testing::AllOf(testing::HasSubstr("Day 2 begins."), testing::HasSubstr("Rosa 小红, a Pebblet, has hatched.")));
}
