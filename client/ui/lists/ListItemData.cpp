/*
 * Opens the items to scripts, which can set index and itemSize but only read ItemPoolCtrl.
 */
#include "client/ui/lists/ListItemData.h"

#include "engine/object/Class.h"

const Class<ListItemData> ListItemData::s_Class("ListItemData", [](Builder<ListItemData>& c) {
    c.New<>();
    c.Variable("index", &ListItemData::index);
    c.Property(
        "itemSize", [](const ListItemData& item) { return item.itemSize; },
        [](ListItemData& item, Vector2 size) {
            item.itemSize = size;
            // Counts even when the size is the same; UIDiffSizeWarpContent::IsMeasured compares
            // this number with that of its last measuring.
            ++Resizes;
        });
    c.Property("ItemPoolCtrl", [](const ListItemData& item) { return item.ItemPoolCtrl; });
});
