#include "engine/app/Program.h"

#include "engine/app/Options.h"
#include "engine/base/Random.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/draw/Rendering.h"
#include "engine/frame/Clock.h"
#include "engine/frame/MainLoop.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/object/ClassList.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"

#include <exception>
#include <random>

namespace {

void Apply(const Options& options) {
    Folders::SetPersistent(options.Data.empty() ? Folders::OfUser() : options.Data);
    Folders::SetPackaged(options.Content.empty() ? Folders::Data() + "/content" : options.Content);
    if (options.Device)
        Device::SetProfile(*options.Device);
    SetBrowserAvailable(!options.Headless);
    Random::Seed(options.Seed ? *options.Seed : std::random_device{}());
    Clock::SetFixedFrameTime(options.FrameTime);
    if (!options.Date.empty())
        WallClock::StartAt(options.Date);
    for (const auto& [frame, file] : options.Pictures)
        Rendering::SavePictureOf(frame, file);
}

void RunFrames(int count) {
    while (!MainLoop::HasEnded() && (count == 0 || Clock::FrameCount() < count))
        MainLoop::RunFrame();
    if (!MainLoop::HasEnded())
        MainLoop::Shutdown();
}

}  // namespace

int Program::Run(const Options& options) try {
    MainLoop::Start();
    if (!options.Classes.empty()) {
        ClassList::WriteFile(options.Classes);
        return 0;
    }
    Apply(options);
    App::QuitOnSignals();
    if (Resources::Open(Folders::Packaged()))
        Scenes::Replace(Resources::StartScene);
    else
        Log::Error("There is no packed content in " + Folders::Packaged() + ".");
    RunFrames(options.Frames);
    return 0;
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return 1;
}
