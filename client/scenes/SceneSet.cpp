/*
 * Applies each operation to the loaders of a set, in the order in which they were added, and
 * builds new sets out of two others. Such sets share their loaders, so loading or hiding a scene
 * through one set affects the others that hold it. Combining sets copies neither the main scene
 * nor NeedPreload.
 */
#include "client/scenes/SceneSet.h"

#include <algorithm>
#include <vector>

const std::shared_ptr<SceneSet> SceneSet::EMPTY = std::make_shared<SceneSet>();

void SceneSet::SetMainScene(std::string_view sceneName) {
    for (const auto& [key, loader] : SceneLoaders)
        if (loader->SceneName == sceneName)
            m_MainScene = loader;
}

bool SceneSet::IsLoaded() const {
    return std::ranges::all_of(SceneLoaders, [](const auto& member) { return member.second->IsLoaded(); });
}

float SceneSet::LoadProgress() const {
    // An empty set counts as loaded, as in IsLoaded, and there is no division by zero. Scenes at
    // 1, 0.5 and 0 give 0.5.
    if (SceneLoaders.empty())
        return 1;
    float sum = 0;
    for (const auto& [key, loader] : SceneLoaders)
        sum += loader->LoadProgress();
    return sum / static_cast<float>(SceneLoaders.size());
}

Routine SceneSet::LoadScene() {
    // The set has to live until the routine ends, as the loop goes on after each wait.
    for (const auto& [key, loader] : SceneLoaders)
        if (!loader->IsLoaded())
            co_await loader->LoadScene();
}

void SceneSet::UnloadScene() {
    for (const auto& [key, loader] : SceneLoaders)
        loader->UnloadScene();
}

void SceneSet::SetVisible(bool visible) {
    for (const auto& [key, loader] : SceneLoaders)
        loader->SetVisible(visible);
}

std::shared_ptr<SceneSet> SceneSet::Union(const SceneSet& other, std::shared_ptr<SceneSet> result) const {
    if (!result)
        result = std::make_shared<SceneSet>();
    // A loader that is there already keeps its place: {A, B} united with {B, C} gives B, C, A.
    for (const SceneSet* const set : {&other, this})
        for (const auto& [key, loader] : set->SceneLoaders)
            result->AddSceneLoader(loader);
    return result;
}

std::shared_ptr<SceneSet> SceneSet::Intersection(const SceneSet& other) const {
    const auto result = std::make_shared<SceneSet>();
    for (const auto& [key, loader] : SceneLoaders)
        if (other.Contains(key))
            result->AddSceneLoader(loader);
    return result;
}

std::shared_ptr<SceneSet> SceneSet::Difference(const SceneSet& other) const {
    const auto result = std::make_shared<SceneSet>();
    const auto addMissing = [&](const SceneSet& from, const SceneSet& in) {
        for (const auto& [key, loader] : from.SceneLoaders)
            if (!in.Contains(key))
                result->AddSceneLoader(loader);
    };
    addMissing(*this, other);
    addMissing(other, *this);
    return result;
}
