/*
 * Feeds one input trace to an installed game and checks the run by its log and its pictures. The
 * log must hold seven events in order, and the frame numbers that start their lines give the
 * timing. A second run without pictures must log the same.
 */
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

// From the meadow to the pond and back. Then the player leaves the phone alone for so long that the game begins anew.
TEST(SamplePlaces, AreThereAgainAfterEachWayAndEachStart) {
    InstalledGame game;
    // A pause of 599 s is just short of ten minutes and must not end the day; the one of 601 s, at
    // frame 282, must.
    const std::string player = InstalledGame::EnterAsNew(90) + InstalledGame::Tap(182, 186, 680) + InstalledGame::Tap(242, 186, 680) + R"(
{"frame": 280, "pause": 599}
{"frame": 282, "pause": 601}
)" + InstalledGame::Enter(330);
    const std::string log =
        game.Play(372, player, "one",
                  InstalledGame::PicturesOf("places", {{132, "way"}, {144, "meadow"}, {222, "pond"}, {277, "back"}, {360, "anew"}}));
    std::size_t at = 0;
    std::vector<int> frames;
    for (const char* line :
         {"Good morning! Day 1 begins.", "The meadow is there, with 6 eggs.", "Pip, a Sproutling, has hatched.", "Good night!",
          "Good morning! Day 2 begins.", "The meadow is there, with 6 eggs.", "Pip, a Sproutling, has hatched."}) {
        // Starting one character past the last match keeps day 2 from matching day 1's equal
        // lines.
        at = log.find(std::string("\tinfo\t") + line, at);
        ASSERT_NE(at, log.npos) << line << "\n" << log;
        // On the log's first line rfind gives npos, and adding 1 wraps it to 0.
        frames.push_back(std::stoi(log.substr(log.rfind('\n', at) + 1)));
        ++at;
    }
    EXPECT_GE(frames[3], 282) << "ten minutes were not over before";
    for (const std::size_t arrival : {1u, 5u})
        EXPECT_EQ(frames[arrival + 1] - frames[arrival], 8) << "the first egg needs 0.4 s";
    ExpectNoError(log);

    // All that moves is small: pollen, and whoever has hatched.
    const auto see = [](const char* name) { return Sight(BuildFolder + "/places/" + name + ".png"); };
    const auto differ = [&](const char* one, const char* other) { return see(one).Difference(see(other)); };
    EXPECT_GT(differ("meadow", "way"), 0.2);
    EXPECT_GT(differ("meadow", "pond"), 0.8);
    EXPECT_LT(differ("meadow", "back"), 0.1);
    EXPECT_LT(differ("meadow", "anew"), 0.01);
    EXPECT_EQ(game.Play(372, player, "two"), log) << "whether or not anybody looks";
}
