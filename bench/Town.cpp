/*
 * Measures whole frames of the sample game's town, with and without one part of its load. Each
 * measurement enters the town anew through the client's own start-up, adds players, and runs
 * frames until the scene has settled before the timing begins. One pair shows what the controllers
 * of standing players and pets cost, the other what a trail of arrows costs. Everything is
 * destroyed after the timed loop, since the next measurement builds its own town in the same
 * process.
 */
#include "bench/Measure.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/pools/PoolModule.h"
#include "client/boot/GameManager.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/AppFacade.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/scenes/hub/GameTownSceneControl.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "client/scripting/LuaManager.h"
#include "client/story/TutorialNav.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/app/MainLoop.h"
#include "engine/device/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Class.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <stdexcept>
#include <string>

namespace {

constexpr int Count = 100;

// Starts those parts of the client that the sample game's town needs, and enters the town.
GameTownSceneControl& EnterTown() {
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    // Both are static, so the game is packed once per program run, and later measurements reuse
    // the folder. A failure is remembered too, and then each call throws below.
    static const std::string folder = Folders::Persistent() + "/town";
    static const bool isPacked = PackSampleGame(folder);
    // Other measurements may have opened the same packs.
    PanelManager::Clear();
    // The pools and the resource manager are emptied before the packs are unloaded, and the new
    // folder is set before it is opened.
    PoolModule::Instance().Clear(true);
    ResourceManager::Reset();
    Pack::UnloadAll(true);
    Folders::SetPackaged(folder);
    if (!isPacked || !Resources::Open(folder))
        throw std::runtime_error("the sample game can't be packed");
    // This comes first because the manifest that the asset module gets further down is taken from
    // ResourceUpdateModule.
    SceneObject::Create("ResourceUpdate")->AddComponent<ResourceUpdateModule>();
    for (int i = 0; i < 5; ++i)
        MainLoop::RunFrame();  // ResourceUpdateModule opens the login scene
    SceneObject::Create("GameManager");
    AppFacade::Instance().AddManager<LuaManager>("LuaManager");
    AppFacade::Instance().AddManager<SceneSchedulerNative>("SceneScheduler");
    AppFacade::Instance().AddManager<GameManager>("GameManager");
    AssetBundleModule::Initialize();
    AssetBundleModule::GetInst()->SetManifest(ResourceUpdateModule::GetMainBundleManifest());
    BundleLoadManager& packs = *BundleLoadManager::GetInst();
    // The preload is a routine, which moves on as frames run. The scene change below waits until
    // it has ended.
    const RoutineHandle start = packs.StartRoutine(packs.PreloadOnStart());
    while (!start.HasEnded())
        MainLoop::RunFrame();
    SceneSchedulerNative::SetNeedLoading(false, false);
    SceneSchedulerNative::AddScene(1, "Town");
    SceneSchedulerNative::SetMainScene(1, "Town");
    // The scene must be added and set as the main scene of place 1 before this call. The change
    // takes several frames, and the instance returned at the end belongs to the scene it opens.
    SceneSchedulerNative::Goto(1, {}, {}, {}, 0);
    while (SceneSchedulerNative::IsBusy())
        MainLoop::RunFrame();
    return *GameTownSceneControl::GetInst();
}

// 100 players stand in the town, each with a name and a pet that follows. Their controllers are enabled or disabled.
void StandAround(benchmark::State& state, bool hasControllers) {
    GameTownSceneControl& town = EnterTown();
    for (int i = 0; i < Count; ++i) {
        // Ten rows of ten, 1.3 apart: number 37 stands in column 7 and row 3, at x = 9.1 - 6 = 3.1
        // and z = 3.9 - 16 = -12.1.
        const Vector3 place(static_cast<float>(i % 10) * 1.3f - 6, 0, static_cast<float>(i / 10) * 1.3f - 16);
        town.CreateOtherPlayer("Traveller", 100, i, "Traveller " + std::to_string(i), place, false, false, 0);
        town.CreatePet("PetSproutling", 100, i, place, false);
    }
    for (int i = 0; i < 300; ++i)
        MainLoop::RunFrame();  // until all models are there
    // Disabled after the models have loaded, so both variants hold the same objects and differ
    // just in what runs. The cast below is valid as long as the listed classes derive from
    // Behaviour.
    if (!hasControllers)
        for (const ClassInfo* const kind : {&Class<PlayerMoveController>::Info(), &Class<NavMeshAgent>::Info()})
            for (Component* const controller : SceneObject::FindComponents(*kind))
                static_cast<Behaviour*>(controller)->SetEnabled(false);
    for (auto _ : state)
        MainLoop::RunFrame();
    Passes::DestroyEverything();
}

const Ratio s_Town(
    "100 players and pets who stand in a town, to them without controllers", 1.2, [](benchmark::State& state) { StandAround(state, true); },
    [](benchmark::State& state) { StandAround(state, false); });

// The player stands at home, with or without a trail of arrows that leads to the harbour.
void StandOnWay(benchmark::State& state, bool hasTrail) {
    GameTownSceneControl& town = EnterTown();
    town.CreateOwnPlayer("Traveller", 100, 1, "Traveller", town.GetSceneObjPos(SceneObjEnum::PF_Born).second, false, false, 0);
    // Lets the player and the scene settle, so that their start isn't timed.
    for (int i = 0; i < 300; ++i)
        MainLoop::RunFrame();
    if (hasTrail) {
        // The distance is set before the target, so it holds from the trail's first frame on.
        TutorialNav::Instance()->Distance = 0.7f;
        TutorialNav::Instance()->SetTarget("TrailArrow", "PF_Island");
        for (int i = 0; i < 60; ++i)
            MainLoop::RunFrame();
        // Guards the measurement: with a short trail the ratio would look good without meaning
        // anything. If no pool of that name exists, at() throws as well.
        if (PoolModule::Instance().GetPools().at("TrailArrow")->GetActiveCount() < 50)
            throw std::runtime_error("the trail has less than 50 arrows");
    }
    for (auto _ : state)
        MainLoop::RunFrame();
    Passes::DestroyEverything();
}

// Both sides run the same steps up to the trail, so the ratio shows the cost of the arrows and the
// navigation that leads them.
const Ratio s_Trail(
    "A frame in which the player stands before a trail of 50 arrows, to one without", 1.1,
    [](benchmark::State& state) { StandOnWay(state, true); }, [](benchmark::State& state) { StandOnWay(state, false); });

}  // namespace
