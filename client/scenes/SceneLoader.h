#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Ref.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class AssetBundleModule;
class SceneObject;

// One scene that is loaded beside the others, with its resource pack where it comes in one. It stays hidden until a set of
// scenes shows it.
class SceneLoader : public std::enable_shared_from_this<SceneLoader> {
public:
    explicit SceneLoader(std::string sceneName) : SceneName(std::move(sceneName)) {}

    const std::string SceneName;

    // Call this only while the scene is not loaded, and not twice at a time. If the scene can't be loaded, logs an error, and IsLoaded
    // stays false.
    Routine LoadScene();
    // A load that is under way goes on: nothing can call it off.
    void UnloadScene();
    // For a loader that is thrown away after its routines were stopped: waits for a load that is under way, then unloads the scene.
    Routine Abandon();
    bool IsComing() const;

    bool IsLoaded() const { return m_IsLoaded; }
    float LoadProgress() const { return m_LoadProgress; }

    void SetVisible(bool visible);
    // Finds an object, active or not, by its path, which begins with the name of a root that the scene had when it was loaded:
    // later roots aren't searched. Returns null when there is no such object, or while the scene isn't loaded.
    SceneObject* Find(std::string_view path);

private:
    void RequestPack();
    const std::vector<Ref<SceneObject>>& GetRootObjects();
    void RemoveDuplicateRoots();

    bool m_IsLoading = false;
    Ref<AssetBundleModule> m_PackAwaitedFrom;  // loads the scene's pack now; null at other times, and if scripts destroy it
    std::shared_ptr<Operation> m_LoadOperation;
    bool m_bPackLoaded = false;  // this loader holds the pack and has to release it
    bool m_IsLoaded = false;
    float m_LoadProgress = 0;
    std::optional<std::vector<Ref<SceneObject>>> m_RootObjects;  // those that the scene had just after it was loaded
};
