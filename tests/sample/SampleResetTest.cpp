#include "client/framework/AppFacade.h"
#include "client/framework/GameManager.h"
#include "client/net/login/LoginManager.h"
#include "client/role/RoleController.h"
#include "client/scripting/LuaManager.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/login/UI_Login_Panel_Update.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/platform/PlatformService.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace {

// What the game has when it is back at its launcher.
struct Rest {
    std::vector<std::string> Packs;
    std::vector<std::string> Objects;
    std::size_t Memory = 0;
    std::ptrdiff_t Threads = 0, Files = 0;  // sockets are among them
};

Rest Count() {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // threads of connections that have ended let go of theirs
    Rest rest;
    rest.Memory = mallinfo2().uordblks;
    rest.Threads = std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
    rest.Files = std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
    for (const Pack* const pack : Pack::All())
        rest.Packs.push_back(pack->Name());
    for (Component* const node : SceneObject::FindComponents(Class<Transform>::Info()))
        if (node->Name() != "Sound")  // as many as once were heard together
            rest.Objects.push_back(node->Name());
    std::ranges::sort(rest.Objects);
    return rest;
}

// The names of all sounds that can be heard.
std::vector<std::string> Playing() {
    std::vector<std::string> names;
    for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
        if (static_cast<AudioSource*>(source)->IsPlaying())
            names.push_back(static_cast<AudioSource*>(source)->Clip()->Name());
    return names;
}

}  // namespace

// The player comes back to the launcher again and again, with a panel, a timer, a sound, a load and a change of place under way
// each time.
// OMNI_FUZZ_ROUNDS=100 looks longer.
TEST(SampleReset, LeavesNothingBehind) {
    std::string folder = "/tmp/omni-reset-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    ASSERT_TRUE(PackSampleGame(folder));
    const ServerProcess server({"--game", "0", "--key", "dewdrops", folder + "/server", "meadow/assets=" + folder});
    Files::Write(folder + "/extra.json", R"({"FileServerUrl": ")" + server.Address() + R"(/"})");
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    Folders::SetPackaged(folder);
    FrameLoop loop(0.05);
    ASSERT_TRUE(Resources::Open(folder));
    Scenes::Replace("Scenes_Launcher");

    Logged errors(Log::Level::Error);
    const auto runUntil = [&](auto condition) {
        for (int frame = 0; frame < 400 && !condition(); ++frame)
            loop.Run();
        ASSERT_TRUE(condition());
    };
    const auto isOpen = [](const char* name) { return [name] { return SceneObject::Find(name) != nullptr; }; };
    Rest third;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 8);
    for (int round = 1; round <= rounds; ++round) {
        runUntil([] { return SceneObject::Find("ui_login_panel") && SDKManager::loginSDKCBInfo; });
        loop.Run();
        SceneObject::Find("ui_login_panel")->GetComponent<UI_Login_Panel_Update>()->OnServerLoginButtonClick();
        if (round == 1) {
            runUntil(isOpen("UI_NewRole_Panel"));
            RoleController::Instance().CreateRole("Ada", 1);
        }
        runUntil(isOpen("UI_Meadow_Panel"));
        loop.Run(round <= 3 ? 80 : round * 7 % 60);
        if (round <= 3)
            EXPECT_THAT(Playing(), testing::Contains("Morning")) << "in round " << round;
        AppFacade::Instance().GetManager<LuaManager>("LuaManager")->DoString(R"(
            StartCoroutine(function() while true do WaitForSeconds(0.1) end end)
            Audio.PlayAt(Vector3.Zero, Audio.Hatch)
            VantorFramework.PanelManager.CreatePanel('Book', function() end, nil)
            VantorFramework.ResourceManager.LoadPrefabAsync('Sproutling', function() end)
            UI_Waiting_Panel_Manager.GetInstance():ShowUI(FloatType.NORMALWAITTING)
            LuaHelper.RegesiterTimerCallBack(function() end)
            LuaHelper.RegisterNormalTimePoint(4)
            FingridForLua.AddClick('reset', function() end)
            LuaHelper.GetDownloadManager():HttpDownload(Client.FileServerUrl, 'group.json', function() end, 0)
            require('Places').Go(2)
        )");
        loop.Run(round % 4);
        if (round % 2)
            AppFacade::Instance().GetManager<GameManager>("GameManager")->SetTimeScale(0);
        // Whoever is still on the way into the game stays, whatever the platform says of the account.
        switch (LoginManager::Instance()->IsInGame() ? round % 3 : 0) {
        case 0: LoginManager::Instance()->JumpToCheckUpdate(); break;
        case 1: SDKManager::Instance().Logout(); break;
        case 2: SDKManager::isSwitchAcc = true; break;
        }
        runUntil([] { return Scenes::IsLoaded("Scenes_Launcher"); });
        loop.Run(3);  // the platform has answered to the logout by then
        if (round == 3)
            third = Count();
    }
    const Rest last = Count();
    EXPECT_THAT(errors.Lines, testing::Each(testing::HasSubstr("The scene Pond can't be loaded"))) << "its pack was closed on the way";
    EXPECT_EQ(last.Packs, third.Packs);
    EXPECT_EQ(last.Objects, third.Objects);
    EXPECT_LE(last.Threads, third.Threads);
    EXPECT_LE(last.Files, third.Files + 2) << "web requests keep a few connections for the next ones";
    EXPECT_LT(last.Memory, third.Memory + third.Memory / 50 + 1024u * static_cast<unsigned>(rounds));
    Files::DeleteFolder(folder);
}
