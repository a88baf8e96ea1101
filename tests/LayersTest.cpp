#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <sstream>

// A folder of engine/ stands only on those in the lines above it. A line of several is one piece in several folders.
static constexpr std::string_view Layers = R"(
math
base
codec
log
picture
device
object frame script
draw
model
pack
text
ui
navigation
web
platform
audio
input
events
physics
controls
tween
app
)";

TEST(Engine, EachFolderStandsOnlyOnThoseBelowIt) {
    std::map<std::string, int> layerOf;
    int layer = 0;
    for (const std::string& line : Split(Layers, '\n')) {
        ++layer;
        for (const std::string& folder : Split(line, ' '))
            layerOf[folder] = layer;
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder + "/engine")) {
        const std::string path = entry.path().lexically_relative(SourceFolder);
        if (!path.ends_with(".h") && !path.ends_with(".cpp"))
            continue;
        const std::string folder = Split(path, '/')[1];
        EXPECT_TRUE(layerOf.contains(folder)) << path << ": where does this folder stand?";
        std::istringstream lines(Files::ReadText(entry.path()));
        for (std::string line; std::getline(lines, line);) {
            if (!line.starts_with("#include \""))
                continue;
            const std::vector<std::string> included = Split(line.substr(10), '/');
            EXPECT_EQ(included[0], "engine") << path << ": " << line;
            EXPECT_LE(layerOf[included[1]], layerOf[folder]) << path << ": " << line;
        }
    }
}
