#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "engine/math/Vector.h"

#include <memory>
#include <vector>

// One item of a list whose items differ in size.
struct ListItemData {
    using List = std::vector<std::shared_ptr<ListItemData>>;

    int index = 0;               // it is placed after so many other items
    Vector2 itemSize;
    Ref<PoolCtrl> ItemPoolCtrl;  // on the object that shows the item; nothing while it is out of view

    // Counts how often scripts have changed the size of any item. When it has changed, lists measure their items anew.
    static inline int Resizes = 0;

private:
    static const Class<ListItemData> s_Class;
};
