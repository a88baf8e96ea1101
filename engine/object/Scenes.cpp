#include "engine/object/Scenes.h"

#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Lifecycle.h"

#include <algorithm>
#include <exception>
#include <utility>

namespace {

constexpr int MaxRounds = 1000;
constexpr std::size_t MaxMade = 10'000;

}  // namespace

// A requested load. It is due when `frames` frames have passed since.
class SceneLoad final : public Operation {
public:
    SceneLoad(std::string_view name, int frames) : Name(name), m_Asked(Clock::FrameCount()), m_Frames(frames) {}

    bool IsDue() const { return FramesSince() >= m_Frames; }
    bool IsDone() const override { return m_IsDone; }
    float Progress() const override {
        return m_IsDone ? 1.0f : 0.9f * static_cast<float>(std::min(FramesSince(), m_Frames)) / static_cast<float>(m_Frames);
    }
    void Report() { m_IsDone = true; }

    const std::string Name;
    std::unique_ptr<Scene> Built;        // only set between Build and Join; null if the scene's data is damaged
    std::shared_ptr<Operation> Reading;  // reads the scene's assets in the background; null when there is nothing to wait for

private:
    int FramesSince() const { return Clock::FrameCount() - m_Asked; }

    int m_Asked;
    int m_Frames;
    bool m_IsDone = false;
};

namespace {

using Loads = std::vector<std::shared_ptr<SceneLoad>>;

std::vector<std::unique_ptr<Scene>> s_Scenes;
Scene* s_Active = nullptr;
Scenes::Source* s_Source = nullptr;
std::vector<Scenes::LoadedListener> s_Listeners;
Loads s_Additive, s_Replacing, s_Finished;

std::shared_ptr<SceneLoad> Ask(std::string_view name, Loads& loads, int frames) {
    if (!Scenes::CanLoad(name)) {
        Log::Error("The scene " + std::string(name) + " can't be loaded: neither the build nor an open pack has it.");
        return nullptr;
    }
    loads.push_back(std::make_shared<SceneLoad>(name, frames));
    if (frames > 1)
        loads.back()->Reading = s_Source->ReadAhead(name);
    return loads.back();
}

}  // namespace

Scene& Scenes::Kept() {
    static Scene& kept = *[] {
        auto* scene = new Scene("");
        scene->m_IsLive = true;
        return scene;
    }();
    return kept;
}

const std::vector<std::unique_ptr<Scene>>& Scenes::Loaded() { return s_Scenes; }

Scene* Scenes::Find(std::string_view name) {
    for (const auto& scene : s_Scenes)
        if (scene->Name() == name)
            return scene.get();
    return nullptr;
}

bool Scenes::IsLoaded(std::string_view name) { return Find(name) != nullptr; }

bool Scenes::CanLoad(std::string_view name) { return s_Source && s_Source->Has(name); }

void Scenes::SetSource(Source* source) { s_Source = source; }

void Scenes::AddLoadedListener(LoadedListener listener) { s_Listeners.push_back(listener); }

Scene* Scenes::Create(std::string name) {
    s_Scenes.push_back(std::unique_ptr<Scene>(new Scene(std::move(name))));
    s_Scenes.back()->m_IsLive = true;
    return s_Scenes.back().get();
}

Scene* Scenes::Active() {
    // Objects need a scene to stand in, also before the first one is loaded.
    if (s_Scenes.empty())
        Create("");
    if (!s_Active)
        s_Active = s_Scenes.front().get();
    return s_Active;
}

bool Scenes::SetActive(std::string_view name) {
    Scene* const scene = Find(name);
    if (scene)
        s_Active = scene;
    return scene != nullptr;
}

bool Scenes::Unload(std::string_view name) {
    Scene* const scene = Find(name);
    if (!scene)
        return false;
    Unload(*scene);
    return true;
}

// Destroys all objects of the scene. Takes several rounds when hooks make new objects in it.
void Scenes::Clear(Scene& scene) {
    std::size_t made = 0;
    for (int round = 0; scene.m_Roots.Count() > 0; ++round) {
        const std::vector<SceneObject*> roots = scene.Roots();
        // If hooks make two objects for each that is destroyed, every round has twice as many: MaxRounds alone would be too late.
        made += round > 0 ? roots.size() : 0;
        if (scene.m_IsLive && (round == MaxRounds || made > MaxMade)) {
            Log::Error("The hooks of the scene " + scene.Name() + " make new objects in it without end.");
            scene.m_IsLive = false;  // new objects in it are inactive from now on, so their hooks don't run
        }
        for (SceneObject* root : roots) {
            if (root->m_Scene != &scene)  // a hook has destroyed it, or taken it elsewhere
                continue;
            DestroyNow(root);
            if (root->m_Scene == &scene)  // one of this object's last hooks unloads the scene: destroyed when they have all run
                root->LeavePlace();
        }
    }
}

void Scenes::Unload(Scene& scene) {
    if (std::exchange(scene.m_IsGoing, true))  // a hook of an object that is being destroyed unloads the scene again
        return;
    Clear(scene);
    if (s_Active == &scene)
        s_Active = nullptr;
    std::erase_if(s_Scenes, [&](const auto& loaded) { return loaded.get() == &scene; });
}

void Scenes::UnloadAll() {
    s_Additive.clear();
    s_Replacing.clear();
    // Hooks of a scene that is unloaded may make objects that are kept across loads, and the reverse.
    for (int round = 0; round < MaxRounds && !(s_Scenes.empty() && Kept().m_Roots.Count() == 0); ++round) {
        while (!s_Scenes.empty())
            Unload(*s_Scenes.front());
        Clear(Kept());
    }
}

std::shared_ptr<Operation> Scenes::LoadAdditive(std::string_view name) { return Ask(name, s_Additive, 2); }

bool Scenes::Replace(std::string_view name) { return Ask(name, s_Replacing, 1) != nullptr; }

std::shared_ptr<Operation> Scenes::ReplaceLater(std::string_view name) { return Ask(name, s_Replacing, 2); }

// Takes the first load that is due. While its assets are still being read, later loads wait, too.
std::shared_ptr<SceneLoad> Scenes::TakeReady(Loads& loads) {
    const auto due = std::ranges::find_if(loads, &SceneLoad::IsDue);
    if (due == loads.end())
        return nullptr;
    const std::shared_ptr<SceneLoad> load = *due;
    if (load->Reading && !load->Reading->IsDone())
        return nullptr;
    std::erase(loads, load);
    Build(*load);
    load->Reading = nullptr;  // from here on, the scene's own references keep the assets that were read
    return load;
}

void Scenes::RunReplacingLoads() {
    while (const auto load = TakeReady(s_Replacing)) {
        // The new scene is built before the old ones are unloaded: if its data is damaged, the old ones stay.
        if (load->Built) {
            while (!s_Scenes.empty())
                Unload(*s_Scenes.front());
            Join(std::move(load->Built), SceneLoadMode::Replacing);
        }
        s_Finished.push_back(load);
    }
}

void Scenes::CompleteAdditiveLoads() {
    while (const auto load = TakeReady(s_Additive)) {
        if (load->Built)
            Join(std::move(load->Built), SceneLoadMode::Additive);
        s_Finished.push_back(load);
    }
}

void Scenes::ReportLoads() {
    for (const auto& load : s_Finished)
        load->Report();
    s_Finished.clear();
}

// Builds the scene, with all fields filled, but runs no hooks. When that fails, logs the error and leaves Built null.
void Scenes::Build(SceneLoad& load) {
    load.Built.reset(new Scene(load.Name));
    try {
        s_Source->Build(load.Name, *load.Built);
        return;
    } catch (const std::exception& error) {
        Log::Error("The scene " + load.Name + " can't be loaded: " + error.what());
    }
    Clear(*load.Built);
    load.Built.reset();
}

void Scenes::Join(std::unique_ptr<Scene> joining, SceneLoadMode mode) {
    Scene& scene = *joining;
    s_Scenes.push_back(std::move(joining));
    scene.m_IsLive = true;
    const std::vector<SceneObject*> roots = scene.Roots();
    Lifecycle::UpdateActive(roots.data(), roots.size());
    const auto isLoaded = [&] {  // hooks and listeners may have unloaded the scene
        return std::any_of(s_Scenes.begin(), s_Scenes.end(), [&](const auto& one) { return one.get() == &scene; });
    };
    for (LoadedListener listener : s_Listeners) {
        if (!isLoaded())
            return;
        try {
            listener(scene, mode);
        } catch (const std::exception& error) {
            LogException(error, "in a listener to loaded scenes");
        }
    }
}
