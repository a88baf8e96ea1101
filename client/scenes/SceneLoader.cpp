/*
 * Loads one scene beside the others, hides it, and later unloads it with its pack. LoadScene waits
 * first for the pack, then for the engine's load; m_PackAwaitedFrom and m_LoadOperation hold what
 * it waits for, and IsComing reads them to tell whether something is still under way. UnloadScene
 * can't interrupt a load, so Abandon waits until nothing is coming before it unloads.
 */
#include "client/scenes/SceneLoader.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/framework/AppConst.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <algorithm>
#include <utility>

Routine SceneLoader::LoadScene() {
    m_IsLoaded = false;
    m_LoadProgress = 0;
    m_IsLoading = true;
    RequestPack();
    while (m_PackAwaitedFrom)
        co_await NextFrame();
    m_LoadOperation = Scenes::LoadAdditive(SceneName);
    co_await NextFrame();
    if (m_LoadOperation) {
        m_LoadProgress = m_LoadOperation->Progress();
        co_await m_LoadOperation;
    }
    m_LoadOperation = nullptr;
    // Has to be false before the call of UnloadScene below, which would otherwise return early and
    // keep the pack.
    m_IsLoading = false;
    if (!Scenes::IsLoaded(SceneName)) {  // its data may be damaged
        UnloadScene();
        co_return;
    }
    RemoveDuplicateRoots();
    m_LoadProgress = 1;
    m_IsLoaded = true;
    // Works only once m_IsLoaded is set. It also fills the list of roots that Find uses later.
    SetVisible(false);
}

// Requests the scene's pack even if it is open already: whoever opened it may close it at any time.
void SceneLoader::RequestPack() {
    const Ref packs = AssetBundleModule::GetInst();
    // A scene that can be loaded while its pack isn't open needs no pack, so nothing is requested.
    if (!AppConst::SceneBundleMode || !packs || (Scenes::CanLoad(SceneName) && !packs->IsScenePackLoaded(SceneName)))
        return;
    // Set before the call, so that even a callback that came at once would clear it and end the
    // wait in LoadScene.
    m_PackAwaitedFrom = packs;
    packs->LoadSceneAsync(SceneName, {nullptr, [self = shared_from_this(), packs = Ref(packs)] {
                                          self->m_PackAwaitedFrom = nullptr;
                                          self->m_bPackLoaded = packs->IsScenePackLoaded(self->SceneName);  // it may be missing
                                      }});
}

// Removes the user interface and the game manager that were saved with a scene: the running game has its own, with the same names.
void SceneLoader::RemoveDuplicateRoots() {
    const std::vector<SceneObject*> roots = Scenes::Find(SceneName)->Roots();
    for (auto root = roots.rbegin(); root != roots.rend(); ++root)
        if ((*root)->Name() == "UICanvas" || (*root)->Name() == "GameManager")
            Destroy(*root);
}

void SceneLoader::UnloadScene() {
    m_IsLoaded = false;
    m_LoadProgress = 0;
    if (m_IsLoading)  // a load can't be cancelled, and needs its pack
        return;
    m_RootObjects.reset();
    Scenes::Unload(SceneName);
    const Ref packs = AssetBundleModule::GetInst();
    if (std::exchange(m_bPackLoaded, false) && AppConst::SceneBundleMode && packs)
        packs->ReleaseResource(SceneName, "", false);
}

Routine SceneLoader::Abandon() {
    // The stopped LoadScene can no longer clear this flag, and UnloadScene does nothing but reset
    // the reported state while it is set.
    m_IsLoading = false;
    while (IsComing())
        co_await NextFrame();
    UnloadScene();
}

bool SceneLoader::IsComing() const {
    return m_PackAwaitedFrom || (m_LoadOperation && !m_LoadOperation->IsDone() && !Scenes::IsLoaded(SceneName));
}

const std::vector<Ref<SceneObject>>& SceneLoader::GetRootObjects() {
    if (!m_RootObjects) {
        m_RootObjects.emplace();
        if (const Scene* const scene = Scenes::Find(SceneName))
            for (SceneObject* const root : scene->Roots())
                m_RootObjects->emplace_back(root);
    }
    return *m_RootObjects;
}

void SceneLoader::SetVisible(bool visible) {
    if (!m_IsLoaded)
        return;
    const std::vector<Ref<SceneObject>> roots = GetRootObjects();  // a copy, as hooks may unload the scene
    // A root that has moved to another scene since is shown with this one, but not hidden with it.
    const auto outlivesScene = [this](const SceneObject& root) { return root.GetScene() != Scenes::Find(SceneName); };
    for (const Ref<SceneObject>& root : roots)
        if (root && root->IsActive() != visible && (visible || !outlivesScene(*root)))
            root->SetActive(visible);
}

// For "/Town/Gate/Door" the slash is dropped, "Town" picks the root, and "Gate/Door" is looked up
// below it; "Town" alone gives the root itself. Where roots share a name, only the first that
// still exists is searched.
SceneObject* SceneLoader::Find(std::string_view path) {
    if (!m_IsLoaded || path.empty())
        return nullptr;
    if (path.starts_with('/'))
        path.remove_prefix(1);
    const std::string_view rootName = path.substr(0, path.find('/'));
    const auto& roots = GetRootObjects();
    const auto root = std::ranges::find_if(roots, [&](const Ref<SceneObject>& one) { return one && one->Name() == rootName; });
    if (root == roots.end())
        return nullptr;
    if (rootName.size() == path.size())
        return root->Get();
    SceneObject* const found = (*root)->FindChild(path.substr(rootName.size() + 1));
    if (!found)
        Log::Error("[SceneSchedulerNative.Find]no this gameObject:" + std::string(path));
    return found;
}
