#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

// Two new players with the same input get the same log. When one of them starts the game again, it remembers the day
// and the name that was given to a monster.
TEST(SampleGame, SaysTheSameInEveryRun) {
    InstalledGame game;
    // The player opens the monster book, chooses the second monster, gives it another name, types a third name but
    // cancels that with Escape, and closes the book.
    using Game = InstalledGame;
    const std::string player =
        Game::EnterAsNew(90) + Game::Tap(185, 666, 88) + Game::Tap(200, 250, 425) + Game::Tap(202, 647, 565) +
        "{\"frame\": 204, \"key\": \"A\", \"with\": [\"Control\"]}\n" + Game::Type(205, "Rosa 小红") + Game::Key(207, "Return") +
        Game::Tap(209, 647, 565) + Game::Type(211, "Rosalinde") + Game::Key(213, "Escape") + Game::Key(215, "Escape");
    const auto run = [&](const char* data) { return game.Play(237, player, data); };
    const std::string log = run("one");
    for (const char* line : {"Good morning! Day 1 begins.", "The meadow is there, with 6 eggs.", "Pip, a Sproutling, has hatched. Piu piu!",
                             "Boulder, a Pebblet, has hatched. Clonk!", "A Pebblet is called \"Rosa 小红\" now."})
        EXPECT_THAT(log, testing::HasSubstr(std::string("\tinfo\t") + line));
    ExpectNoError(log);
    EXPECT_EQ(run("two"), log);
    EXPECT_THAT(run("two"), testing::AllOf(testing::HasSubstr("Day 2 begins."), testing::HasSubstr("Rosa 小红, a Pebblet, has hatched.")));
}
