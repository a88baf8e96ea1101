#include "client/ui/lists/ListPool.h"

#include "client/assets/pools/PoolModule.h"
#include "engine/object/SceneObject.h"

void ListPool::Prepare(const std::string& name, SceneObject* row, int preloadCount, SceneObject& parent) {
    if (m_Pool)
        m_Pool->UnSpawnAll();
    else
        m_Pool = PoolModule::Instance().CreatePool(name, row, preloadCount, false, &parent, {});
}

Ref<PoolCtrl> ListPool::Spawn(std::shared_ptr<GameObjectPool> pool) {
    if (!pool)
        return nullptr;
    const Ref<SceneObject> row = pool->SpawnAny({}, Quaternion::Identity);
    if (!row)
        return nullptr;
    row->GetTransform().SetLocalScale({1, 1, 1});
    row->GetTransform().SetLocalPosition({});
    auto* const control = row->GetOrAddComponent<PoolCtrl>();
    control->SetReleaseFunc({pool.get(), &GameObjectPool::UnSpawn});
    control->Initialize(false);
    return control;
}

void ListPool::TakeBackAll() const {
    if (m_Pool)
        m_Pool->UnSpawnAll();
}

void ListPool::Destroy() {
    if (!m_Pool)
        return;
    PoolModule::Instance().Clear(false, m_Pool->Name());
    m_Pool->ClearAll(false);  // the module forgets a pool that it has cleared before
}
