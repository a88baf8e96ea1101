/*
 * Runs the sample game inside the test's own process, so tests can call its classes and scripts
 * directly. The constructor packs the game, starts a server, and opens the launcher scene with
 * that server's address in place; Enter then logs in through the panel's own handler, and
 * AwaitLauncher waits for the game to come back so that Enter can be called again. Count measures
 * what the process holds, for comparing two moments of rest.
 */
#include "tests/sample/RunningGame.h"

#include "client/login/LoginManager.h"
#include "client/login/screens/UI_Login_Panel_Update.h"
#include "client/role/RoleController.h"
#include "client/scripting/LuaManager.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/platform/PlatformService.h"
#include "tests/pack/PackedContent.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>
#include <utility>

Rest Count(const Rest& before) {
    Rest rest;
    // With no threads in the earlier Rest, one measurement is enough. Otherwise threads and files
    // get up to 200 * 50 ms = 10 s to fall back to the earlier numbers plus their allowance; after
    // that the last values are returned as they are.
    for (int tries = before.Threads ? 200 : 1; tries > 0; --tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        rest.Threads = std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
        rest.Files = std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
        if (rest.Threads <= before.Threads + PackReaders && rest.Files <= before.Files + KeptConnections)
            break;
    }
    // Read before the lists below grow, so their own memory isn't counted.
    rest.Memory = mallinfo2().uordblks;
    for (const Pack* const pack : Pack::All())
        rest.Packs.push_back(pack->Name());
    for (Component* const node : SceneObject::FindComponents(Class<Transform>::Info()))
        if (node->Name() != "Sound")  // pooled: as many as were once heard together
            rest.Objects.push_back(node->Name());
    std::ranges::sort(rest.Objects);
    for (std::uint32_t i = 0; i < ObjectTable::SlotCount; ++i) {
        const Object* const object = ObjectTable::Slots[i].Id ? ObjectTable::Slots[i].Target : nullptr;
        const bool isSceneObject = dynamic_cast<const SceneObject*>(object);
        rest.AllObjects += isSceneObject;
        rest.Assets += object && !isSceneObject && !dynamic_cast<const Component*>(object);
    }
    return rest;
}

RunningGame::RunningGame() {
    EXPECT_TRUE(mkdtemp(Folder.data()));
    EXPECT_TRUE(PackSampleGame(Folder));
    Server.emplace(std::vector<std::string>{"--game", "0", "--key", "dewdrops", Folder + "/server", "meadow/assets=" + Folder});
    // The address exists only once the server runs, and the file has to name it before the
    // launcher scene starts.
    Files::Write(Folder + "/extra.json", R"({"FileServerUrl": ")" + Server->Address() + R"(/"})");
    PlatformService::ReachAccountsAt(Server->Address() + "/accounts");
    Folders::SetPackaged(Folder);
    EXPECT_TRUE(Resources::Open(Folder));
    Scenes::Replace("Scenes_Launcher");
}

RunningGame::~RunningGame() {
    // Some tests end in the middle of the game, or have destroyed its managers.
    if (LuaManager* const scripts = LuaManager::Instance())
        scripts->Close();
    Pack::DropReads();
    Files::DeleteFolder(Folder);
}

void RunningGame::Enter() {
    RunUntil([] { return SceneObject::Find("ui_login_panel") && SDKManager::loginSDKCBInfo; });
    Loop.Run();
    SceneObject::Find("ui_login_panel")->GetComponent<UI_Login_Panel_Update>()->OnServerLoginButtonClick();
    // The exchange clears IsNew, so later calls skip the role and wait for the buttons straight
    // away.
    if (std::exchange(IsNew, false)) {
        RunUntil(IsOpen("UI_NewRole_Panel"));
        RoleController::Instance().CreateRole("Ada", 1);
    }
    RunUntil(IsOpen("UI_Buttons_Panel"));
}

void RunningGame::AwaitLauncher() {
    RunUntil([] { return Scenes::IsLoaded("Scenes_Launcher"); });
    Loop.Run(3);  // the platform has answered to the logout by then
}

// Call it while a LuaManager exists, as after Enter: the instance isn't checked for null.
void RunningGame::Script(const std::string& text) { LuaManager::Instance()->DoString(text); }
