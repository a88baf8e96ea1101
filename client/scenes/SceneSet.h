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
    // Chooses the scene that becomes the active one when the set is shown. Names of scenes that aren't in this set change nothing.
    void SetMainScene(std::string_view sceneName);
    const std::shared_ptr<SceneLoader>& MainScene() const { return m_MainScene; }  // null unless SetMainScene has chosen one

    bool IsLoaded() const;
    float LoadProgress() const;  // 0..1
    // Loads the scenes that are not loaded yet, one after another.
    Routine LoadScene();
    void UnloadScene();
    void SetVisible(bool visible);

    // Returns `other`'s scenes, then those of this set that `other` lacks: in a new set, or added to `result`.
    std::shared_ptr<SceneSet> Union(const SceneSet& other, std::shared_ptr<SceneSet> result = nullptr) const;
    std::shared_ptr<SceneSet> Intersection(const SceneSet& other) const;
    std::shared_ptr<SceneSet> Difference(const SceneSet& other) const;  // what is in only one of the two

private:
    bool Contains(const SceneLoader* loader) const { return SceneLoaders.contains(loader); }

    OrderedMap<const SceneLoader*, std::shared_ptr<SceneLoader>> SceneLoaders;
    std::shared_ptr<SceneLoader> m_MainScene;
};
