/*
 * Keeps the pools by name, creates them on demand and drops those that have been idle.
 * CreateObject is the whole path of a request: CreatePool finds or makes the pool, Spawn yields an
 * object, and its PoolCtrl is tied to that pool. A pool whose template was loaded here holds a
 * reference to the template's pack, which Remove gives back. Clearing therefore has two steps,
 * first ClearAll for the copies and then Remove for the entry.
 */
#include "client/assets/pools/PoolModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/pools/PoolCtrl.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"

PoolModule& PoolModule::Instance() {
    static const auto instance = std::make_shared<PoolModule>();
    return *instance;
}

// For a known pool the count, activateChildren and initialize have no effect; they count only when
// the pool is made. Returns null only if there is neither a pool nor a template.
std::shared_ptr<GameObjectPool> PoolModule::CreatePool(const std::string& name, SceneObject* original, int preloadCount,
                                                       bool activateChildren, SceneObject* root,
                                                       GameObjectPool::InitializeFunc initialize) {
    const auto known = m_kPoolDict.find(name);
    std::shared_ptr<GameObjectPool> pool = known == m_kPoolDict.end() ? nullptr : known->second;
    // Loads the template only when neither the caller nor the pool has one, so a known pool with
    // its template takes no further reference to the pack.
    const bool isFromPack = !original && !(pool && pool->Prefab());
    if (isFromPack)
        original = AssetBundleModule::GetInst()->LoadPrefabSync(name, PoolDependentName);
    if (!original && !(pool && pool->Prefab()))
        Log::Error("ResourceManager.Load:null == kPrefab : " + name);
    if (!pool) {
        if (!original)
            return nullptr;
        // Creating its copies may create other pools, so no iterator into the table is kept meanwhile.
        pool = std::make_shared<GameObjectPool>(name, original, preloadCount, std::move(initialize), activateChildren, root, isFromPack);
        m_kPoolDict.insert_or_assign(name, pool);
    } else {
        // Counts the requests after the first: a new pool stays at 0.
        ++pool->RefCount;
        pool->ReplaceLostRoot(root);
        if (!pool->Prefab()) {
            pool->SetPrefab(original);
            // Must match where the new template came from, since Remove decides by this flag
            // whether to release the pack.
            pool->IsCreateFromAB = original && isFromPack;
        }
    }
    // GCIdlePools measures the idle time from this moment, so each request postpones the clearing.
    pool->LastUseTime = Clock::Time();
    return pool;
}

SceneObject* PoolModule::CreateObject(const std::string& name, SceneObject* original, bool activateChildren, Vector3 position,
                                      const Quaternion& rotation, SceneObject* root) {
    // Without a root, an object called "PoolRoot" is looked up first and created only if there is
    // none. A known pool keeps its own root unless that was lost.
    if (!root) {
        if (!m_kPoolRoot)
            m_kPoolRoot = SceneObject::Find("PoolRoot");
        if (!m_kPoolRoot)
            m_kPoolRoot = SceneObject::Create("PoolRoot");
        root = m_kPoolRoot.Get();
    }
    const auto pool = CreatePool(name, original, 0, activateChildren, root, {});
    if (!pool) {
        Log::Error("CreatePool null : " + name);
        return nullptr;
    }
    SceneObject* const object = pool->Spawn(position, rotation);
    if (!object) {
        Log::Error("CreateObject null : " + name);
        return nullptr;
    }
    auto* const control = object->GetOrAddComponent<PoolCtrl>();
    // Done at each spawn, since SetReleaseFunc may have redirected the release during an earlier
    // use.
    control->ComeFrom(*pool);
    control->Initialize(false);
    return object;
}

void PoolModule::Remove(const std::string& name) {
    const auto found = m_kPoolDict.find(name);
    if (found == m_kPoolDict.end())
        return;
    // Read before erase, which may destroy the pool.
    const bool isFromPack = found->second->IsCreateFromAB;
    m_kPoolDict.erase(found);
    if (isFromPack)
        AssetBundleModule::GetInst()->ReleaseNamed(name, PoolDependentName);
}

void PoolModule::Clear(bool immediately) {
    // The names are collected first because clearing a pool erases its entry from the table that
    // the loop would be walking through.
    std::vector<std::string> names;
    for (const auto& [name, pool] : m_kPoolDict)
        names.push_back(name);
    for (const std::string& name : names)
        Clear(immediately, name);
}

void PoolModule::Clear(bool immediately, const std::string& name) {
    if (const auto found = m_kPoolDict.find(name); found != m_kPoolDict.end()) {
        // Holds the pool by its own shared_ptr, so it stays alive while its copies are destroyed,
        // even if its entry goes meanwhile.
        const auto pool = found->second;
        pool->ClearAll(immediately);
        Remove(name);
    }
}

void PoolModule::Release() {
    for (const auto& [name, pool] : Pools(m_kPoolDict))
        pool->UnSpawnAll();
}

void PoolModule::OnUpdate() {
    if (!GCPoolActive || static_cast<int>(m_kPoolDict.size()) <= GCAbove || Clock::Time() - m_fLastGCTime < GCInterval)
        return;
    m_fLastGCTime = Clock::Time();
    GCIdlePools(GCTime);
}

// Skips the switch and the interval that OnUpdate checks. Pools requested at the current clock
// time still stay, since an idle time of 0 isn't more than 0.
void PoolModule::GCNow() { GCIdlePools(0); }

void PoolModule::GCIdlePools(float idleSeconds) {
    m_kGCNameList.clear();
    for (const auto& [name, pool] : Pools(m_kPoolDict)) {
        // Chosen pools are still in the table, so they are subtracted. If GCAbove were 10 with 12
        // pools, the loop would stop after choosing two, even if more were idle.
        if (static_cast<int>(m_kPoolDict.size() - m_kGCNameList.size()) <= GCAbove)
            break;
        // One copy in use keeps the whole pool, because ClearAll would destroy that copy, too.
        if (pool->GetActiveCount() != 0 || Clock::Time() - pool->LastUseTime <= idleSeconds)
            continue;
        m_kGCNameList.push_back(name);
        pool->ClearAll(GCImmediately);
    }
    // Entries are removed only after the loop, since its limit is computed from the table's size
    // minus the chosen names.
    for (const std::string& name : m_kGCNameList)
        Remove(name);
}
