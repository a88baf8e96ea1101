#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/ui/lists/Turn.h"
#include "engine/log/FirstError.h"

#include <memory>
#include <utility>
#include <vector>

class GameObjectPool;

// The objects for the rows of one list. They aren't in PoolModule: its pools are cleared while lists are open, for example after a battle.
class ListPool {
public:
    // The first call creates the pool. Later ones do nothing.
    void Prepare(SceneObject& row, int preloadCount, SceneObject& parent);

    // Gives an item a row, at the origin of its parent, and calls `fill`. If that throws, `error` keeps the exception for later, so
    // that the other rows are filled all the same. Scripts may change the list meanwhile: afterwards, `item` may not exist any more.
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
    // Takes the row from its item, if the item has one. The row only goes back to the pool with TakeBack, which may call scripts: by then,
    // the list has to be in its new state.
    void Hide(Ref<PoolCtrl>& item);
    void TakeBack();
    void Destroy() const;

private:
    Ref<PoolCtrl> Spawn() const;

    std::shared_ptr<GameObjectPool> m_Pool;
    std::vector<std::pair<Ref<PoolCtrl>, int>> m_Leaving;  // rows for TakeBack, with the PoolCtrl::Turn that each had in Hide
};
