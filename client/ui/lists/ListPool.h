#pragma once

#include "client/assets/pools/PoolCtrl.h"

#include <memory>
#include <string>

class GameObjectPool;

// The objects of one list's rows. Whoever clears all pools of the game destroys them too: the list then gets new ones here.
class ListPool {
public:
    // Makes it with the first call; later ones take everything back. The name has to differ from that of any other list.
    void Prepare(const std::string& name, SceneObject* row, int preloadCount, SceneObject& parent);
    // A row at the origin of its parent, or none. PoolCtrl::Release brings it back.
    Ref<PoolCtrl> Spawn() const { return Spawn(m_Pool); }
    static Ref<PoolCtrl> Spawn(std::shared_ptr<GameObjectPool> pool);  // of a list that has one for itself
    void TakeBackAll() const;
    void Destroy();

private:
    std::shared_ptr<GameObjectPool> m_Pool;
};
