#pragma once

#include "engine/object/Ref.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/script/Callback.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class SceneObject;
class Transform;
template <class T> class Class;

// Keeps copies of one template for reuse. Copies that aren't in use are inactive, below the pool's root. Scripts only get copies by other
// functions, such as VantorBattleEngine.CreateEffect and ResourceManager.LoadPrefabSyncAndCreateActorCtrl.
class GameObjectPool : public std::enable_shared_from_this<GameObjectPool> {
public:
    using InitializeFunc = Callback<void(SceneObject*)>;  // called with each new copy
    using Excute = std::function<void(SceneObject*)>;

    GameObjectPool(std::string name, SceneObject* original, int initialCount, InitializeFunc initialize, bool activateChildren,
                   SceneObject* root, bool isFromPack);

    // Returns the copy that has been unused for longest, or else a new one. Null when none can be made, and when the copy was destroyed.
    SceneObject* Spawn(Vector3 position, const Quaternion& rotation);
    // Like Spawn, but skips copies that were destroyed.
    Ref<SceneObject> SpawnAny(Vector3 position, const Quaternion& rotation);
    bool UnSpawn(SceneObject* object);
    void UnSpawnAll();
    void PrePopulate(int count);
    // Gives a pool the function that it was made without, and calls it for all copies that the pool has already.
    void InitializeBy(const InitializeFunc& initialize);
    void ClearAll(bool immediately);
    void ForEach(const Excute& visit, bool onlyActive);

    int GetActiveCount() const { return GetAllCount() - GetAvailableCount(); }
    int GetAvailableCount() const { return static_cast<int>(AvailableObjects.size()); }
    int GetAllCount() const { return static_cast<int>(m_kAllObjects.size()); }
    const std::vector<Ref<SceneObject>>& GetAllObjects() const { return m_kAllObjects; }
    const std::deque<Ref<SceneObject>>& GetUnspawnObjects() const { return AvailableObjects; }

    SceneObject* Prefab() const;
    void SetPrefab(SceneObject* original);
    // Replaces a root that was destroyed, for example with its scene. Else does nothing.
    void ReplaceLostRoot(SceneObject* root);
    const std::string& Name() const { return m_sName; }

    int RefCount = 0;
    float LastUseTime = 0;
    bool IsCreateFromAB;  // the pool holds a reference to its template's pack

private:
    static const Class<GameObjectPool> s_Class;

    SceneObject* Make(Vector3 position, const Quaternion& rotation);
    void SetObjectActive(SceneObject* object, bool active);

    std::string m_sName;
    Use<SceneObject> m_kTemplate;
    std::deque<Ref<SceneObject>> AvailableObjects;
    std::vector<Ref<SceneObject>> m_kAllObjects;
    InitializeFunc m_kInitializeFunc;
    bool m_bActivateChildren;
    Ref<Transform> m_kRoot;
};
