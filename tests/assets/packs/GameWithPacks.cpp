/*
 * Sets up a small installed game around the files of a test and drives its packs. The constructor
 * packs the files, lets the update module run, adds the managers and then calls Start, which hands
 * over the manifest that the update module provides, so this order has to stay. The packs that are
 * open at that point become the baseline that OpenPacks later subtracts. Whatever waits for
 * loading does so by running frames of the shared Loop.
 */
#include "tests/assets/packs/GameWithPacks.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/UIConfig.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/AppFacade.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/scripting/LuaManager.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/boot/VersionedGame.h"

#include <algorithm>

namespace {

// merge adds only paths that files doesn't have yet, so a test's own file wins over one with the
// same path in the versioned game.
std::map<std::string, std::string> Together(std::map<std::string, std::string> files) {
    files.merge(VersionedGame("1.0.0"));
    return files;
}

std::vector<std::string> NamesOfAll() {
    std::vector<std::string> names;
    for (const Pack* const pack : Pack::All())
        names.push_back(pack->Name());
    return names;
}

}  // namespace

GameWithPacks::GameWithPacks(const std::map<std::string, std::string>& files, int memoryMegabytes) : Content(Together(files)) {
    DeviceProfile phone;
    phone.MemoryMegabytes = memoryMegabytes;
    Device::SetProfile(phone);
    Folders::SetPackaged(Content.Out());
    EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
    SceneObject::Create("ResourceUpdate")->AddComponent<ResourceUpdateModule>();
    Loop.Run(5);  // the module opens the login scene, which destroys other objects: so this has to come before those below
    SceneObject::Create("GameManager");
    AppFacade::Instance().AddManager<LuaManager>("LuaManager");
    AppFacade::Instance().AddManager<SceneSchedulerNative>("SceneScheduler");
    Start();
    m_StartPacks = NamesOfAll();
    // Reading the errors also empties the log, so a test begins without the messages of the
    // set-up.
    EXPECT_EQ(Errors(), std::vector<std::string>());
}

void GameWithPacks::Start() {
    AssetBundleModule::Initialize();
    Packs().SetManifest(ResourceUpdateModule::GetMainBundleManifest());
    BundleLoadManager& manager = *BundleLoadManager::GetInst();
    const RoutineHandle loads = manager.StartRoutine(manager.PreloadOnStart());
    RunUntil([&] { return loads.HasEnded(); });
    UIConfig::LoadUIConfig();
}

AssetBundleModule& GameWithPacks::Packs() { return *AssetBundleModule::GetInst(); }

void GameWithPacks::FinishLoads() {
    RunUntil([&] { return !Packs().IsLoadingAB(); });
}

void GameWithPacks::SetChangingScene(bool is) { AssetBundleModule::IsGCInThisLoading = is; }

void GameWithPacks::ChangeScene() {
    SetChangingScene(true);
    Packs().ReleaseDependenceOnChangeScene(Clock::FrameCount());
    Packs().CheckDelayRemoveAB();
    SetChangingScene(false);
}

void GameWithPacks::ChangeScenesForLong() {
    for (int i = 0; i < 5; ++i) {  // when a change closes a pack, the packs that it needed may stay open until the next change
        // 32 frames of half a second are 16 s, just more than the 15 s that released packs wait.
        Loop.Run(32);
        ChangeScene();
    }
}

// A name is cut at its first dot: paint.vantor3d.cn becomes paint, so two open variants give the
// same name twice.
std::vector<std::string> GameWithPacks::OpenPacks() const {
    std::vector<std::string> names;
    for (const std::string& name : NamesOfAll())
        if (std::ranges::find(m_StartPacks, name) == m_StartPacks.end())
            names.push_back(name.substr(0, name.find('.')));
    std::ranges::sort(names);
    return names;
}

// Clears the whole log, so warnings that came before the call are lost to later checks, too.
std::vector<std::string> GameWithPacks::Errors() {
    std::vector<std::string> errors;
    for (const Log::Entry& entry : Logged)
        if (entry.Kind >= Log::Level::Error)
            errors.push_back(entry.Text);
    Logged.clear();
    return errors;
}
