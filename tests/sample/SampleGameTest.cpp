#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

// The sample game as ./play runs it: everything it is made of has a part in what it logs.
TEST(SampleGame, SaysTheSameInEveryRun) {
    InstalledGame game;
    // A player opens the monster book, chooses the second one, gives it another name, thinks of a third and drops it, and
    // closes the book.
    const std::string player = InstalledGame::EnterAsNew(90) + R"(
{"frame": 185, "touch": 0, "down": [666, 88], "up": true}
{"frame": 200, "touch": 0, "down": [250, 425], "up": true}
{"frame": 202, "touch": 0, "down": [647, 87], "up": true}
{"frame": 204, "key": "A", "with": ["Control"]}
{"frame": 205, "text": "Rosa 小红"}
{"frame": 207, "key": "Return"}
{"frame": 209, "touch": 0, "down": [647, 87], "up": true}
{"frame": 211, "text": "Rosalinde"}
{"frame": 213, "key": "Escape"}
{"frame": 215, "key": "Escape"}
)";
    const auto run = [&](const char* data) { return game.Play(237, player, data); };
    const std::string log = run("one");
    for (const char* line : {"Good morning! Day 1 begins.", "The meadow is there, with 6 eggs.",
                             "Pip, a Sproutling, has hatched. Piu piu!", "Boulder, a Pebblet, has hatched. Clonk!",
                             "A Pebblet is called \"Rosa 小红\" now."})
        EXPECT_THAT(log, testing::HasSubstr(std::string("\tinfo\t") + line));
    EXPECT_THAT(log, testing::Not(testing::ContainsRegex("\t(error|exception)\t")));
    EXPECT_EQ(run("two"), log);
    EXPECT_THAT(run("two"), testing::AllOf(testing::HasSubstr("Day 2 begins."), testing::HasSubstr("Rosa 小红, a Pebblet, has hatched.")));
}
