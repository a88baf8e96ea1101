#include "engine/base/Files.h"
#include "tests/Folders.h"

#include <gmock/gmock.h>

#include <filesystem>

// TryPacks.lua has a list of all scenes, since scripts can't list files.
TEST(TryPacks, TriesAllScenesOfTheSampleGame) {
    const std::string start = Files::ReadText(SourceFolder + "/tools/TryPacks.lua");
    for (const auto& scene : std::filesystem::directory_iterator(SourceFolder + "/content/scenes"))
        EXPECT_THAT(start, testing::HasSubstr("\"" + scene.path().stem().string() + "\""));
}
