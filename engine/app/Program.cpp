/*
 * Carries one run from parsed options to an exit status. Run has all classes described, then
 * either writes the lists that were asked for and ends, or applies the options, opens the content,
 * asks for the first scene and runs frames. Apply passes the options on to settings shared by the
 * whole engine, so it comes before the window, the content and the scene. The status is 1 if the
 * content can't be opened or an exception gets this far, otherwise 0.
 */
#include "engine/app/Program.h"

#include "engine/app/FrameWatch.h"
#include "engine/app/MainLoop.h"
#include "engine/app/MemberList.h"
#include "engine/app/Options.h"
#include "engine/audio/AudioOutput.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/MainThread.h"
#include "engine/device/OpenAddress.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/SortingLayerOrder.h"
#include "engine/draw/SortingLayers.h"
#include "engine/frame/Clock.h"
#include "engine/frame/WallClock.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/ClassList.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "engine/platform/PlatformService.h"
#include "engine/script/ScriptState.h"
#include "engine/script/TableOrder.h"
#include "engine/web/WebRequest.h"

#include <chrono>
#include <exception>
#include <optional>
#include <random>

namespace {

void Apply(const Options& options) {
    Folders::SetPersistent(options.Data.empty() ? Folders::OfUser() : options.Data);
    // Has to stay before SetData: the default content is sought in the data folder as it was
    // before --install replaced it.
    Folders::SetPackaged(options.Content.empty() ? Folders::Data() + "/content" : options.Content);
    if (!options.Install.empty())
        Folders::SetData(options.Install);
    if (!options.Directory.empty())
        Folders::SetWorkingDirectory(options.Directory);
    if (options.Device)
        Device::SetProfile(*options.Device);
    SetBrowserAvailable(!options.Headless);
    // Seed is optional, so 0 is a seed like any other; only without one does each run draw its
    // own.
    Random::Seed(options.Seed ? *options.Seed : std::random_device{}());
    if (options.Seed)
        TableOrder::KeepTheSame();
    Clock::SetFixedFrameTime(options.FrameTime);
    if (!options.Date.empty())
        WallClock::StartAt(options.Date);
    if (!options.Accounts.empty())
        PlatformService::ReachAccountsAt(options.Accounts);
    WebRequest::Detours = options.Detours;
    SetBrowserDetours(options.Detours);
    if (options.Input)
        Input::Play(*options.Input);
    Files::AllowChanges(Folders::Persistent());
    for (const auto& [frame, file] : options.Pictures) {
        // A picture may lie outside the persistent folder, so its file is allowed separately.
        Files::AllowChanges(file);
        Rendering::SavePictureOf(frame, file);
    }
}

void RunScript(const std::string& file) {
    if (ScriptState* const state = ScriptState::Current())
        state->DoString(Files::ReadText(file), "@" + file);
}

void RunFrames(const Options& options) {
    // Two flags, because posting isn't running: the first keeps the script from being posted
    // twice, the second tells whether it ran before the game ended.
    bool isScriptDue = !options.Script.empty(), hasScriptRun = !isScriptDue;
    FrameWatch watch(std::chrono::seconds(10));
    // Paused rounds don't raise the frame count, so --frames counts only frames that the game
    // really ran.
    while (!MainLoop::HasEnded() && (options.Frames == 0 || Clock::FrameCount() < options.Frames)) {
        watch.Begin();
        MainLoop::RunFrame();
        if (isScriptDue && ScriptState::Current()) {
            isScriptDue = false;
            // Runs inside the next RunFrame, between frames. It captures locals of this function
            // by reference, so it must not be called after RunFrames returns.
            MainThread::Post([&] {
                hasScriptRun = true;
                RunScript(options.Script);
            });
        }
    }
    if (!hasScriptRun)
        Log::Warning(options.Script + " has not run: the game ended before its own scripts had begun.");
    // Needed when the frame limit ended the loop. After a quit, RunFrame has already called
    // Shutdown, which must not happen twice.
    if (!MainLoop::HasEnded())
        MainLoop::Shutdown();
}

}  // namespace

// The try covers the whole body, so locals such as the window are already destroyed when the
// handler logs the error.
int Program::Run(const Options& options, std::string_view firstScene) try {
    MainLoop::Start();
    if (!options.Classes.empty())
        ClassList::WriteFile(options.Classes);
    if (!options.Members.empty())
        MemberList::WriteFile(options.Members);
    if (!options.Classes.empty() || !options.Members.empty())
        return 0;
    Apply(options);
    App::QuitOnSignals();
    // Declared out here to stay open until Run returns; it remains empty with --headless.
    std::optional<GameWindow> window;
    if (!options.Headless) {
        window.emplace("Omni");
        AudioOutput::Allow();
    }
    if (!Resources::Open(Folders::Packaged())) {
        Log::Error("There is no packed content in " + Folders::Packaged() + ". omni-pack makes it.");
        return 1;
    }
    // The asset may be missing; the layer names are then left as they are.
    if (const auto* const order = Resources::Load<SortingLayerOrder>("SortingLayers"))
        SortingLayers::SetNames(order->Names());
    Scenes::Replace(firstScene);
    RunFrames(options);
    return 0;
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return 1;
}
