/*
 * Starts the game three times for the same player and compares the program files after each run.
 * The second run must leave them as they were, and the third, after every file has been damaged,
 * must restore them byte for byte.
 */
#include "engine/base/Files.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"

#include <gtest/gtest.h>

#include <map>

// Compiled shader programs are kept in files for the next start. Whatever has damaged these files, the game looks the
// same, and writes them anew.
TEST(SamplePrograms, AreKeptAndAnyDamageCostsOnlyTheirUse) {
    InstalledGame game;
    const std::string folder = Files::FolderOf(game.Content()) + "/one/programs";
    const auto play = [&](const char* name) {
        const std::string log = game.Play(75, "", "one", InstalledGame::PicturesOf("programs", {{75, name}}));
        ExpectNoError(log);
        std::map<std::string, std::string> files;
        for (const std::string& file : Files::List(folder))
            files[file] = Files::ReadBytes(file);
        return files;
    };
    const auto picture = [](const char* name) { return Files::ReadBytes(BuildFolder + "/programs/" + name + ".png"); };

    const auto kept = play("first");
    // With three files, the flipped bit, the cut and the swap each occur; emptying needs a fourth.
    ASSERT_GE(kept.size(), 3u);
    EXPECT_TRUE(play("kept") == kept);

    int kind = 0;
    for (const auto& [file, bytes] : kept) {
        std::string damaged = bytes;
        switch (kind++ % 4) {
        case 0: damaged[damaged.size() / 2] ^= 1; break;
        case 1: damaged.resize(damaged.size() / 2); break;
        // The map is sorted by path, so the third file gets the first one's undamaged bytes.
        case 2: damaged = kept.begin()->second; break;  // another program's
        case 3: damaged.clear(); break;
        }
        Files::Write(file, damaged);
    }
    EXPECT_TRUE(play("mended") == kept);
    EXPECT_TRUE(picture("mended") == picture("kept"));
}
