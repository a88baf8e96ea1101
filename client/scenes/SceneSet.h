#pragma once

#include "client/scenes/SceneLoader.h"
#include "engine/base/OrderedMap.h"

#include <memory>
#include <string_view>

// Scenes that are loaded, shown and hidden together, in the order in which they were added. One scene may be in several
// sets.
class SceneSet : public std::enable_shared_from_this<SceneSet> {
public:
    static const std::shared_ptr<SceneSet> EMPTY;  // never gets any scenes

    bool NeedPreload = false;  // loaded along with every change to another set

    void AddSceneLoader(const std::shared_ptr<SceneLoader>& loader) { SceneLoaders.try_emplace(loader.get(), loader); }
    // The one whose scene becomes the active one. Only a scene of this set can; other names change nothing.
    void SetMainScene(std::string_view sceneName);
    const std::shared_ptr<SceneLoader>& MainScene() const { return m_MainScene; }  // may be none

    bool IsLoaded() const;
    float LoadProgress() const;  // 0..1
    // Those that are not loaded yet, one after another.
    Routine LoadScene();
    void UnloadScene();
    void SetVisible(bool visible);

    // The other's scenes, then those of this set that it lacks: in a new set, or added to the result.
    std::shared_ptr<SceneSet> Union(const SceneSet& other, std::shared_ptr<SceneSet> result = nullptr) const;
    std::shared_ptr<SceneSet> Intersection(const SceneSet& other) const;
    std::shared_ptr<SceneSet> Difference(const SceneSet& other) const;  // what is in only one of the two

private:
    bool Contains(const SceneLoader* loader) const { return SceneLoaders.contains(loader); }

    OrderedMap<const SceneLoader*, std::shared_ptr<SceneLoader>> SceneLoaders;
    std::shared_ptr<SceneLoader> m_MainScene;
};
