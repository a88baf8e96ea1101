#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <algorithm>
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

// The ground floor of client/, with all that is in these folders; net/ alone. Everything else there may use what it likes.
static constexpr std::string_view GroundFloor[] = {
    "client/config/",
    "client/diagrams/",
    "client/looks/",
    "client/net/messages/",
    "client/shaders/",
    "client/words/",
    "client/framework/AppConst.",
    "client/framework/Client.",
    "client/framework/DebugLog.",
};

static bool IsOnGroundFloor(std::string_view path) {
    const bool isTransport = path.substr(0, path.rfind('/')) == "client/net";
    return isTransport || std::ranges::any_of(GroundFloor, [&](std::string_view place) { return path.starts_with(place); });
}

// Calls back with the path of each source file below the folder, and each file of ours that it includes.
template <class F> static void ForEachInclude(std::string_view folder, const F& see) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder + "/" + std::string(folder))) {
        const std::string path = entry.path().lexically_relative(SourceFolder);
        if (!path.ends_with(".h") && !path.ends_with(".cpp"))
            continue;
        std::istringstream lines(Files::ReadText(entry.path()));
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with("#include \""))
                see(path, line.substr(10, line.rfind('"') - 10));
    }
}

TEST(Engine, EachFolderStandsOnlyOnThoseBelowIt) {
    std::map<std::string, int> layerOf;
    int layer = 0;
    for (const std::string& line : Split(Layers, '\n')) {
        ++layer;
        for (const std::string& folder : Split(line, ' '))
            layerOf[folder] = layer;
    }
    ForEachInclude("engine", [&](const std::string& path, const std::string& included) {
        const std::string folder = Split(path, '/')[1];
        EXPECT_TRUE(layerOf.contains(folder)) << path << ": where does this folder stand?";
        EXPECT_TRUE(included.starts_with("engine/")) << path << ": " << included;
        EXPECT_LE(layerOf[Split(included, '/')[1]], layerOf[folder]) << path << ": " << included;
    });
}

TEST(Client, ItsGroundFloorStandsOnTheEngineAlone) {
    ForEachInclude("client", [](const std::string& path, const std::string& included) {
        if (IsOnGroundFloor(path))
            EXPECT_TRUE(included.starts_with("engine/") || IsOnGroundFloor(included)) << path << ": " << included;
    });
}
