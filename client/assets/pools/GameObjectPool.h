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

// Copies of one template that are used again and again. Those that wait are switched off, below the pool's root.
class GameObjectPool : public std::enable_shared_from_this<GameObjectPool> {
public:
    using InitializeFunc = Callback<void(SceneObject*)>;  // for each copy, once it is made
    using Excute = std::function<void(SceneObject*)>;

    GameObjectPool(std::string name, SceneObject* original, int initialCount, InitializeFunc initialize, bool activateChildren,
                   SceneObject* root, bool isFromPack);

    // The one that has waited longest, or a new one. None when none can be made, or when somebody destroyed it.
    SceneObject* Spawn(Vector3 position, const Quaternion& rotation);
    // The same, but those that somebody destroyed are passed over.
    Ref<SceneObject> SpawnAny(Vector3 position, const Quaternion& rotation);
    bool UnSpawn(SceneObject* object);
    void UnSpawnAll();
    void PrePopulate(int count);
    // For a pool that was made without such a function: the copies that it has get their turn now.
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
    // In place of one that was destroyed, with a scene for example.
    void ReplaceLostRoot(SceneObject* root);
    const std::string& Name() const { return m_sName; }

    int RefCount = 0;
    float LastUseTime = 0;
    bool IsCreateFromAB;  // its template's pack is held for it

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
