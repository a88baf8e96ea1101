#pragma once

#include "client/assets/pools/PoolCtrl.h"

#include <memory>

class GameObjectPool;

// The objects of one list's rows. It is no pool of the game's: whoever clears those, as after a battle, leaves open lists alone.
class ListPool {
public:
    // Makes it with the first call; later ones take everything back.
    void Prepare(SceneObject& row, int preloadCount, SceneObject& parent);
    // A row at the origin of its parent, or none. PoolCtrl::Release brings it back.
    Ref<PoolCtrl> Spawn() const;
    void TakeBackAll() const;  // also what scripts have hidden
    void Destroy() const;

private:
    std::shared_ptr<GameObjectPool> m_Pool;
};
