#include "bench/Measure.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/web/WebRequest.h"
#include "tests/boot/VersionedGame.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <unistd.h>

namespace {

constexpr int Packs = 1000;
constexpr std::size_t AtOnce = 10;

std::map<std::string, std::string> GameOfManyPacks() {
    auto files = VersionedGame("1.0.2");
    for (int i = 0; i < Packs; ++i)
        files["crate" + ToText(i) + "/Label.txt"] = "Crate " + ToText(i);
    return files;
}

// An installed game, and a server that has a thousand small packs more.
class Device {
public:
    Device() {
        // With a fixed frame time, most of the time would be spent on agreeing with the server when each frame ends.
        Clock::SetFixedFrameTime(0);
        Clock::SetTargetFrameRate(1'000'000);
        MainLoop::Start();
        Folders::SetPackaged(m_Installed.Out());
    }
    ~Device() { Files::DeleteFolder(m_Storage); }

    // Installs the game with a new storage. That is in memory, since the time that a disk needs for a thousand new files varies too much.
    void Install() {
        if (const Ref packs = AssetBundleModule::GetInst())
            packs->AssetBundleModuleReset();
        if (m_Update) {
            m_Update->ReleaseModule();
            MainLoop::RunFrame();
        }
        Pack::UnloadAll(true);  // other measurements may have opened the same packs
        Files::DeleteFolder(m_Storage);  // in containers, /dev/shm is small
        if (!Resources::Open(m_Installed.Out()))
            throw std::runtime_error(m_Installed.Messages);
        Folders::SetPersistent(m_Storage + "/" + ToText(++m_Installations));
        ResourceManager::GetInst()->SetResourceLoadOk(false);
        m_Update = SceneObject::Create("ResourceUpdate")->AddComponent<ResourceUpdateModule>();
        for (int i = 0; i < 5; ++i)
            MainLoop::RunFrame();
        m_Update->SetUrl(m_Server.Address());
    }

    void Update() {
        m_Update->SetServerNew();
        m_Update->StartRoutine(BundleLoadManager::GetInst()->LoadResource());
        RunUntil([] { return ResourceManager::GetInst()->ResourceLoadOk(); });
    }
    void Download() {
        std::vector<std::shared_ptr<WebRequest>> requests;
        for (int next = 0; next < Packs || !requests.empty();) {
            while (next < Packs && requests.size() < AtOnce)
                requests.push_back(WebRequest::Get(m_Server.Address() + "/Android/crate" + ToText(next++) + ".vantor3d"));
            MainLoop::RunFrame();
            std::erase_if(requests, [](const auto& request) { return request->IsDone() && request->Error().empty(); });
        }
    }

private:
    template <class F> static void RunUntil(F condition) {
        while (!condition())
            MainLoop::RunFrame();
    }

    PackedContent m_Installed{VersionedGame("1.0.1")}, m_Published{GameOfManyPacks()};
    ServerProcess m_Server{{m_Published.Out()}};
    const std::string m_Storage = "/dev/shm/omni-bench-" + ToText(getpid());
    int m_Installations = 0;
    Ref<ResourceUpdateModule> m_Update;
};

Device& TheDevice() {
    static Device device;
    return device;
}

void UpdateGame(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        TheDevice().Install();
        state.ResumeTiming();
        TheDevice().Update();
    }
}

void DownloadFiles(benchmark::State& state) {
    for (auto _ : state)
        TheDevice().Download();
}

const ClockRatio s_Update("An update of 1,000 small packs, to bare requests for the same files", 1.5, UpdateGame, DownloadFiles);

}  // namespace
