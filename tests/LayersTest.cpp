#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>
#include <sstream>
#include <utility>

// The folders of engine/, from the lowest layer to the highest. A folder includes headers only from its own line and the lines above.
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

// The folders of client/, also from the lowest layer to the highest.
static constexpr std::string_view Floors = R"(
shaders
looks
words
diagrams
demos
config framework
net
publisher
assets
scripting
anim
audio
ui
tools
role
sdk
login
camera
actors
battle
scenes
story
boot
omni.cpp
)";

// Includes of a higher layer that are allowed: scripts look in the lower class for functions that need the higher one.
static const std::set<std::pair<std::string, std::string>> NamedForScripts = {
    {"client/assets/ResourceManager.cpp", "client/actors/ActorSpawner.h"},
    {"client/assets/ResourceManager.cpp", "client/actors/VantorActorCtrl.h"},
    {"client/scripting/Util.cpp", "client/ui/panels/PanelManager.h"},
};

static std::map<std::string, int> LayersByFolder(std::string_view layers) {
    std::map<std::string, int> layerOf;
    int layer = 0;
    for (const std::string& line : Split(layers, '\n')) {
        ++layer;
        for (const std::string& folder : Split(line, ' '))
            layerOf[folder] = layer;
    }
    return layerOf;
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
    std::map<std::string, int> layerOf = LayersByFolder(Layers);
    ForEachInclude("engine", [&](const std::string& path, const std::string& included) {
        const std::string folder = Split(path, '/')[1];
        EXPECT_TRUE(layerOf.contains(folder)) << path << ": where does this folder stand?";
        EXPECT_TRUE(included.starts_with("engine/")) << path << ": " << included;
        EXPECT_LE(layerOf[Split(included, '/')[1]], layerOf[folder]) << path << ": " << included;
    });
}

TEST(Client, EachFolderStandsOnlyOnThoseBelowIt) {
    std::map<std::string, int> floorOf = LayersByFolder(Floors);
    ForEachInclude("client", [&](const std::string& path, const std::string& included) {
        if (!included.starts_with("client/") || NamedForScripts.contains({path, included}))
            return;
        const std::string folder = Split(path, '/')[1];
        EXPECT_TRUE(floorOf.contains(folder)) << path << ": where does this folder stand?";
        EXPECT_LE(floorOf[Split(included, '/')[1]], floorOf[folder]) << path << ": " << included;
    });
}
