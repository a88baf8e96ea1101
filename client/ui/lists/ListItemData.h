#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "engine/math/Vector.h"

#include <memory>
#include <vector>

// One item of a list whose items differ in size.
struct ListItemData {
    using List = std::vector<std::shared_ptr<ListItemData>>;

    int index = 0;               // where it is placed
    Vector2 itemSize;
    Ref<PoolCtrl> ItemPoolCtrl;  // of the object that shows it; none while it is out of view

    // How often scripts gave an item another size: lists have to measure theirs anew.
    static inline int Resizes = 0;

private:
    static const Class<ListItemData> s_Class;
};
