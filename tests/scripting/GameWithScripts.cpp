/*
 * Starts the game with a test's own Lua scripts in its packs and lets the test see what it asks
 * and prints. The constructor packs the scripts, Begin starts the client, and the destructor
 * closes its Lua state.
 */
#include "tests/scripting/GameWithScripts.h"

#include "client/assets/ResourceManager.h"
#include "client/framework/AppFacade.h"
#include "client/scripting/LuaManager.h"
#include "engine/base/Files.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/Folders.h"
#include "tests/boot/StartScreens.h"

#include <utility>

namespace {

// A script replaces an entry of `files` with the same path.
std::map<std::string, std::string> WithBridge(const std::map<std::string, std::string>& scripts, std::map<std::string, std::string> files) {
    for (const auto& [path, text] : scripts)
        files["lua/" + path] = text;
    // try_emplace adds an empty script only where the test gave none.
    for (const char* path : {"Main.lua", "PreLoad.lua", "Base/Game_C.lua", "Base/EventManager.lua"})
        files.try_emplace(std::string("lua/") + path, "");
    for (const std::string folder : {"Bridge", "VantorEngine"})
        for (const std::string& file : Files::List(SourceFolder + "/engine/script/lua/" + folder))
            files["lua/" + folder + file.substr(file.rfind('/'))] = Files::ReadText(file);
    return files;
}

}  // namespace

GameWithScripts::GameWithScripts(const std::map<std::string, std::string>& scripts, std::map<std::string, std::string> files)
    : GameWithPacks(WithBridge(scripts, std::move(files))) {
    State = nullptr;  // the game makes its own
}

GameWithScripts::~GameWithScripts() { LuaManager::Instance()->Close(); }

void GameWithScripts::Begin() {
    ResourceManager::GetInst()->SetResourceLoadOk(true);
    AppFacade::Instance().StartUp();
    Loop.Run(2);
}

void GameWithScripts::AddMessageBox() {
    constexpr const char* Box = "resources/UIPrefab/UI_MessageBox_Local.lua";
    // The box must be written before Pack, and the result opened again, for the running game to
    // find it.
    Content.Write(Box, StartScreens().at(Box));
    EXPECT_TRUE(Content.Pack()) << Content.Messages;
    EXPECT_TRUE(Resources::Open(Content.Out()));
}

std::string GameWithScripts::Asked() {
    const SceneObject* const question = SceneObject::Find("Question");
    // Gives "" while no question is shown.
    return question ? question->GetComponent<Text>()->GetText() : "";
}

std::vector<std::string> GameWithScripts::Printed() {
    std::vector<std::string> texts;
    // Takes the entries and empties the log, so each call returns just what is new; "> hi" becomes
    // "hi".
    for (const Log::Entry& entry : std::exchange(Logged, {}))
        if (entry.Kind == Log::Level::Info && entry.Text.starts_with("> "))
            texts.push_back(entry.Text.substr(2));
    return texts;
}
