/*
 * Hands out copies of a template and takes them back instead of destroying them. m_kAllObjects
 * lists the copies made, in use or not, and AvailableObjects is the queue of those that wait.
 * Spawn takes from the front of the queue or has Make create a copy, and UnSpawn appends at the
 * back. Scripts can run whenever a copy is activated, deactivated or initialized, and may call the
 * pool again, so loops over the copies work on a snapshot.
 */
#include "client/assets/pools/GameObjectPool.h"

#include "client/assets/pools/PoolCtrl.h"
#include "client/framework/DebugLog.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

// The root must not be null. Copies that can't be made are logged and skipped, so the pool may
// start with fewer than initialCount.
GameObjectPool::GameObjectPool(std::string name, SceneObject* original, int initialCount, InitializeFunc initialize, bool activateChildren,
                               SceneObject* root, bool isFromPack)
    : IsCreateFromAB(isFromPack),
      m_sName(std::move(name)),
      m_kTemplate(original),
      m_kInitializeFunc(std::move(initialize)),
      m_bActivateChildren(activateChildren),
      m_kRoot(&root->GetTransform()) {
    for (int i = 0; i < initialCount; ++i) {
        SceneObject* const copy = Make({}, Quaternion::Identity);
        if (!copy) {
            Log::Info("GameObjectPool null == kObject");
            continue;
        }
        AvailableObjects.push_back(copy);
        SetObjectActive(copy, false);
    }
}

SceneObject* GameObjectPool::Make(Vector3 position, const Quaternion& rotation) {
    SceneObject* const copy = m_kTemplate ? SceneObject::Copy(m_kTemplate.Get(), position, rotation) : nullptr;
    if (!copy)
        return nullptr;
    copy->GetTransform().SetParent(m_kRoot.Get());
    // Listed before the function runs, so the pool's counts already include the copy if the
    // function asks for them.
    m_kAllObjects.push_back(copy);
    if (m_kInitializeFunc)
        m_kInitializeFunc(copy);
    return copy;
}

SceneObject* GameObjectPool::Spawn(Vector3 position, const Quaternion& rotation) {
    SceneObject* object;
    if (AvailableObjects.empty()) {
        object = Make(position, rotation);
        if (!object) {
            Log::Error("Spawnnull == kObject AvailableObjects.Count:0");
            return nullptr;
        }
    } else {
        object = AvailableObjects.front().Get();
        // Removed before the test, so that a destroyed copy leaves the queue even though this call
        // returns null. SpawnAny relies on that.
        AvailableObjects.pop_front();
        if (!object)
            return nullptr;
        object->GetTransform().SetPosition(position);
        object->GetTransform().SetRotation(rotation);
    }
    // Activated only after it has been placed, so scripts that start now see the new position.
    SetObjectActive(object, true);
    return object;
}

Ref<SceneObject> GameObjectPool::SpawnAny(Vector3 position, const Quaternion& rotation) {
    Ref<SceneObject> object;
    // With three waiting copies there are up to four tries: if all three were destroyed, the first
    // three calls drop them and the fourth makes a new one. The limit ends the loop when the
    // template can't be copied.
    for (int tries = GetAvailableCount() + 1; !object && tries > 0; --tries)
        object = Spawn(position, rotation);
    return object;
}

bool GameObjectPool::UnSpawn(SceneObject* object) {
    if (!object) {
        Log::Error("[UnSpawn]error:" + m_sName);
        return false;
    }
    // A copy that was queued twice would be handed to two users at once. The search goes through
    // the whole queue, so its cost grows with the number of waiting copies.
    if (std::ranges::find(AvailableObjects, Ref<SceneObject>(object)) != AvailableObjects.end()) {
        Log::Error("Object has UnSpawn!" + object->Name());
        DebugLog::LogScriptStack(Log::Level::Error);
        return false;
    }
    object->GetTransform().SetParent(m_kRoot.Get());
    SetObjectActive(object, false);
    AvailableObjects.push_back(object);  // last: scripts that run in the lines above may spawn, and mustn't get this one yet
    return true;
}

void GameObjectPool::UnSpawnAll() {
    // Walks through a copy of the list, since deactivating an object may run scripts that spawn
    // and so enlarge m_kAllObjects.
    for (const Ref<SceneObject>& object : std::vector(m_kAllObjects)) {
        if (!object) {
            Log::Error("[UnSpawnAll]error:" + m_sName);
        } else if (object->IsActive()) {
            // UnSpawn doesn't go through PoolCtrl::Release, so the control is told here. Otherwise
            // a delay that is still running would release the object again later.
            if (auto* const control = object->GetComponent<PoolCtrl>())
                control->OnTakenBack();
            UnSpawn(object.Get());
        }
    }
}

// Keeps the copies out of the queue until the loop ends; returned at once, the same copy would be
// spawned each time. With one usable copy waiting, a count of 3 makes two new ones.
void GameObjectPool::PrePopulate(int count) {
    std::vector<Ref<SceneObject>> taken;
    for (int i = 0; i < count; ++i)
        if (SceneObject* const object = Spawn({}, Quaternion::Identity)) {
            SetObjectActive(object, false);
            taken.push_back(object);
        }
    for (const Ref<SceneObject>& object : taken)
        UnSpawn(object.Get());
}

void GameObjectPool::InitializeBy(const InitializeFunc& initialize) {
    if (m_kInitializeFunc)
        return;
    // Set before the visit: copies that are made during it get the function from Make, and
    // ForEach, working on a snapshot, doesn't visit them a second time.
    m_kInitializeFunc = initialize;
    ForEach(initialize, false);
}

SceneObject* GameObjectPool::Prefab() const { return m_kTemplate.Get(); }
void GameObjectPool::SetPrefab(SceneObject* original) { m_kTemplate = original; }

void GameObjectPool::ReplaceLostRoot(SceneObject* root) {
    if (!m_kRoot && root)
        m_kRoot = &root->GetTransform();
}

// Destroys the copies in use as well, but keeps the template, so the pool can go on making copies.
// Both lists are emptied before the first copy is destroyed, so code that runs meanwhile finds no
// doomed copies in them.
void GameObjectPool::ClearAll(bool immediately) {
    AvailableObjects.clear();
    for (const Ref<SceneObject>& object : std::exchange(m_kAllObjects, {}))
        if (object)
            immediately ? DestroyNow(object.Get()) : Destroy(object.Get());
}

void GameObjectPool::ForEach(const Excute& visit, bool onlyActive) {
    for (const Ref<SceneObject>& object : std::vector(m_kAllObjects))
        if (object && (!onlyActive || object->IsActiveInHierarchy()))
            visit(object.Get());
}

// Activation can reach down through all levels of children, for templates with parts that are
// switched off. Deactivation only touches the object itself and leaves the children's own flags
// alone.
void GameObjectPool::SetObjectActive(SceneObject* object, bool active) {
    object->SetActive(active);
    if (active && m_bActivateChildren)
        for (int i = 0; i < object->GetTransform().ChildCount(); ++i)
            SetObjectActive(&object->GetTransform().Child(i)->GetSceneObject(), true);
}

const Class<GameObjectPool> GameObjectPool::s_Class("ZozoRodo.GameObjectPool", [](Builder<GameObjectPool>&) {});
