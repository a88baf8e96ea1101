#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "engine/math/Vector.h"

#include <memory>
#include <vector>

// One item of a UIDiffSizeWarpContent, a list whose items differ in size. After a change, call the
// list's Refresh: it places the items anew, but doesn't change how far the list scrolls.
struct ListItemData {
    using List = std::vector<std::shared_ptr<ListItemData>>;

    int index = 0;               // the item is placed after this many other items of the list
    Vector2 itemSize;
    Ref<PoolCtrl> ItemPoolCtrl;  // on the object that shows the item; nothing while it is out of view

    // Counts how often scripts have changed the size of any item. When it has changed, lists measure their items anew.
    static inline int Resizes = 0;

private:
    static const Class<ListItemData> s_Class;
};
