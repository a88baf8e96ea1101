/*
 * Measures what the game's managers add to a frame, by drawing the same meadow with and without
 * them. Play opens the packed game, sets up a main camera and the user interface, starts the
 * managers if asked to, and then loads the scene. Some frames run unmeasured before the loop, and
 * everything is destroyed after it, so that the next run starts anew.
 */
#include "bench/Measure.h"

#include "client/boot/StartUpCommand.h"
#include "client/framework/messages/Message.h"
#include "client/ui/panels/UIManager.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <stdexcept>

namespace {

void OpenSampleGame() {
    // Both statics are set on the first call, so the game is packed once for the process, while
    // the packs are closed and opened again on each call. If isPacked is false, every later call
    // throws, too.
    static const std::string folder = Folders::Persistent() + "/meadow";
    static const bool isPacked = PackSampleGame(folder);
    Pack::UnloadAll(true);  // other measurements may have opened the same packs
    if (!isPacked || !Resources::Open(folder))
        throw std::runtime_error("the sample game can't be packed");
    for (const std::string& file : Files::List(folder + "/Android"))
        if (file.ends_with(".vantor3d"))
            Pack::Open(file);
}

// Runs frames that draw the meadow, with or without the game's managers.
void Play(benchmark::State& state, bool hasManagers) {
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    OpenSampleGame();
    auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
    eye->SetMain(true);
    eye->GetTransform().SetPosition({0, 0, -10});
    UIManager::GetInst();  // both measurements have the user interface
    if (hasManagers) {
        SceneObject::Create("GameManager");
        StartUpCommand().Execute(Message("StartUp"));
    }
    Scenes::LoadAdditive("Meadow");
    // Has to come after StartUpCommand, or the managers' choice would replace it.
    RenderSettings::SampleCount = 4;  // the same in both: managers choose it by the device
    const Keep<Texture2D> picture = new Texture2D(1, 1);
    const auto runFrame = [&] {
        MainLoop::RunFrame();
        picture->ReadPixels({0, 0, 1, 1}, 0, 0);
    };
    // At 60 frames a second this is one second of game time, which keeps the work of the first
    // frames out of the result.
    for (int frame = 0; frame < 60; ++frame)
        runFrame();
    for (auto _ : state)
        runFrame();
    Passes::DestroyEverything();
}

const PictureRatio s_Frame(
    "A frame of the meadow with all managers and idle modules, to one without them", 1.05,
    [](benchmark::State& state) { Play(state, true); }, [](benchmark::State& state) { Play(state, false); });

}  // namespace
