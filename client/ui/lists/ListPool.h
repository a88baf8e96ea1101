#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/ui/lists/Turn.h"
#include "engine/log/FirstError.h"

#include <memory>
#include <utility>
#include <vector>

class GameObjectPool;

// The objects of one list's rows. It is no pool of the game's: whoever clears those, as after a battle, leaves open lists alone.
class ListPool {
public:
    // Makes it with the first call.
    void Prepare(SceneObject& row, int preloadCount, SceneObject& parent);

    // Gives an item a row, at the origin of its parent, and has it filled. One that a script can't fill stays as it is, and the
    // others follow. Afterwards the item may be gone.
    template <class F> void Show(Ref<PoolCtrl>& item, const Turn& turn, FirstError& error, const F& fill) {
        const auto isOver = turn.Join();
        const Ref<PoolCtrl> row = Spawn();
        if (!row)
            return;
        if (isOver())
            return row->Release();
        item = row;
        error.Hold([&] { fill(row->GetSceneObject()); });
    }
    // Takes the row from its item, if it has one. Scripts hear of it with TakeBack: by then the list has to know what it shows.
    void Hide(Ref<PoolCtrl>& item);
    void TakeBack();
    void Destroy() const;

private:
    Ref<PoolCtrl> Spawn() const;

    std::shared_ptr<GameObjectPool> m_Pool;
    std::vector<std::pair<Ref<PoolCtrl>, int>> m_Leaving;  // and the turn in which each did
};
