/*
 * Keeps scenes in numbered sets and starts the changes between them. Goto starts RunSceneSwitch as
 * a routine, which finds both sets, builds the set to load, and at the end switches what is
 * visible. Loaders are kept by scene name, so sets that name the same scene share one loader.
 * Clear may come at any point of a change: it empties the members, stops the routines and leaves
 * scenes that are still loading to Abandon.
 */
#include "client/scenes/SceneSchedulerCore.h"

#include "client/scenes/LoadingManager.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <algorithm>

namespace {

constexpr const char* TempSceneName = "_TEMPSCENE_";

}  // namespace

// --- Sets ---

SceneSchedulerCore::SetPointer SceneSchedulerCore::FindSet(int alias) const {
    const auto found = SetsByAlias.find(alias);
    return found == SetsByAlias.end() ? nullptr : found->second;
}

void SceneSchedulerCore::AddScene(int alias, const std::string& sceneName) {
    // Alias 0 is refused because CurrentAlias uses it for "no set".
    if (alias == 0 || sceneName.empty())
        return Log::Error(Format("[SceneLoad] Invalid argument to add scene. alias={0}, sceneName={1}", alias, sceneName));
    SetPointer& set = SetsByAlias[alias];
    if (!set)
        set = std::make_shared<SceneSet>();
    auto& loader = LoadersByName[sceneName];
    if (!loader)
        loader = std::make_shared<SceneLoader>(sceneName);
    set->AddSceneLoader(loader);
}

void SceneSchedulerCore::SetMainScene(int alias, std::string_view sceneName) {
    if (const SetPointer set = FindSet(alias))
        set->SetMainScene(sceneName);
}

void SceneSchedulerCore::SetPreloadScene(int alias) {
    if (const SetPointer set = FindSet(alias))
        set->NeedPreload = true;
}

void SceneSchedulerCore::Clear(int alias) {
    if (const SetPointer set = FindSet(alias))
        set->UnloadScene();
}

void SceneSchedulerCore::Clear() {
    // RunSceneSwitch compares this count with its own copy after calls that may run scripts, and
    // ends if it has changed.
    ++m_Clears;
    TempScenePending = true;
    if (!Scenes::IsLoaded(TempSceneName))
        Scenes::Create(TempSceneName);
    if (!Scenes::SetActive(TempSceneName))
        Log::Error("Fail to create temp scene");

    // Empties the members first: hooks that run while the scenes are unloaded must not find them.
    const auto loaders = std::exchange(LoadersByName, {});
    SetsByAlias.clear();
    CurrentAlias = 0;
    m_bIsBusy = false;
    SceneSchedulerNative* const manager = SceneSchedulerNative::Instance();
    // Has to come before the Abandon routines start, or it would stop them too. It also stops
    // those of an earlier Clear, so their loaders are kept in m_Abandoned and started again below.
    manager->StopAllRoutines();
    LoadingManager::Abort();
    for (const auto& [name, loader] : loaders)
        m_Abandoned.push_back(loader);
    // Walks over a copy, as hooks that run during unloading may call Clear again and change
    // m_Abandoned.
    for (const auto& loader : std::vector(m_Abandoned))
        manager->StartRoutine(loader->Abandon());
    std::erase_if(m_Abandoned, [](const auto& loader) { return !loader->IsComing(); });
}

bool SceneSchedulerCore::IsStillLoading() const { return std::ranges::any_of(m_Abandoned, &SceneLoader::IsComing); }

SceneObject* SceneSchedulerCore::Find(std::string_view path) {
    for (const auto& [name, loader] : LoadersByName)
        if (SceneObject* const found = loader->Find(path))
            return found;
    return SceneObject::Find(path);
}

// For a change from set 1 to set 2 while set 3 is marked for preloading, the result covers the
// scenes of all three.
SceneSchedulerCore::SetPointer SceneSchedulerCore::BuildLoadSet(const SetPointer& fromSet, const SetPointer& toSet) const {
    SetPointer result = toSet->Union(*fromSet);
    for (const auto& [alias, set] : SetsByAlias)
        if (set->NeedPreload && set != toSet && set != fromSet)
            result->Union(*set, result);
    return result;
}

// Leaving alias 0 counts as leaving an empty set, so the first change needs no special case.
// RunSceneSwitch calls this before it sets m_bIsBusy, so a failure here doesn't block the next
// Goto.
bool SceneSchedulerCore::ResolveSceneSets(int fromAlias, int toAlias, SetPointer& fromSet, SetPointer& toSet) const {
    toSet = FindSet(toAlias);
    fromSet = fromAlias == 0 ? SceneSet::EMPTY : FindSet(fromAlias);
    if (!toSet)
        Log::Error(Format("[SceneLoad] to-scene({0}) is undefined", toAlias));
    else if (!fromSet)
        Log::Error(Format("[SceneLoad] from-scene({0}) is undefined", fromAlias));
    return toSet && fromSet;
}

void SceneSchedulerCore::SwitchVisibleSets(const SceneSet& shown, SceneSet& toSet) {
    toSet.Intersection(shown)->Difference(shown)->SetVisible(false);
    toSet.SetVisible(true);
    if (const auto main = toSet.MainScene())
        Scenes::SetActive(main->SceneName);
    else
        Log::Error("[SceneLoad] The scenes that are shown have no main scene");
    // Comes after the main scene has been made active, so the temporary scene is no longer the
    // active one when it goes. The exchange makes later changes skip this until the next Clear.
    if (std::exchange(TempScenePending, false))
        Scenes::Unload(TempSceneName);
}

// --- What the scripts ask ---

void SceneSchedulerCore::RegisterLuaCallback(const ScriptFunction& loaded, const ScriptFunction& finished) {
    // Functions may be left from an earlier change: one that Clear ended never reaches its own
    // Release calls.
    LoadedCallback.Release();
    FinishedCallback.Release();
    LoadedCallback = loaded;
    FinishedCallback = finished;
}

void SceneSchedulerCore::RegisterLuaCheckLoading(const ScriptFunction& check, float weight) {
    CheckLoadingFunction.Release();
    CheckLoadingFunction = check;
    CheckProgressWeight = weight;
}

void SceneSchedulerCore::Goto(int alias) {
    // A refused request is dropped, not queued. CurrentAlias changes only when a change is
    // complete, so until then the warning names the set that is being left.
    if (m_bIsBusy)
        Log::Warning(Format("[SceneLoad] Scene({0}) is loading... you can NOT go to the specified scene({1})", CurrentAlias, alias));
    else if (alias == CurrentAlias)
        Log::Warning(Format("[SceneLoad] Scene({0}) is the current scene.", alias));
    else
        Ref(SceneSchedulerNative::Instance())->StartRoutine(RunSceneSwitch(alias));
}

float SceneSchedulerCore::LoadProgress() const {
    // With the scenes half loaded, a weight of 0.2 and WaitProgress at 0.25, this gives 0.5 * 0.8
    // + 0.2 * 0.25 = 0.45.
    return LoadSet->LoadProgress() * (1 - CheckProgressWeight) + CheckProgressWeight * WaitProgress;
}
