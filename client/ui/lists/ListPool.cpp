#include "client/ui/lists/ListPool.h"

#include "client/assets/pools/GameObjectPool.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void ListPool::Prepare(SceneObject& row, int preloadCount, SceneObject& parent) {
    if (!m_Pool)
        m_Pool = std::make_shared<GameObjectPool>(row.Name(), &row, preloadCount, nullptr, false, &parent, false);
}

Ref<PoolCtrl> ListPool::Spawn() const {
    const auto pool = m_Pool;  // hooks of the new row may destroy the list
    if (!pool)
        return nullptr;
    const Ref<SceneObject> row = pool->SpawnAny({}, Quaternion::Identity);
    if (!row)
        return nullptr;
    row->GetTransform().SetLocalScale({1, 1, 1});
    row->GetTransform().SetLocalPosition({});
    auto* const control = row->GetOrAddComponent<PoolCtrl>();
    control->ComeFrom(*pool);
    control->Initialize(false);
    return control;
}

void ListPool::Hide(Ref<PoolCtrl>& item) {
    if (const Ref<PoolCtrl> row = std::exchange(item, nullptr))
        m_Leaving.emplace_back(row, row->Turn());
}

// While one row is released, a script may cause others to be released and used again: their PoolCtrl::Turn is another
// one, so they stay in use.
void ListPool::TakeBack() {
    for (const auto& [row, turn] : std::exchange(m_Leaving, {}))
        if (row && row->Turn() == turn)
            row->Release();
}

void ListPool::Destroy() const {
    if (m_Pool)
        m_Pool->ClearAll(false);
}
