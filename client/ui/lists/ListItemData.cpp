#include "client/ui/lists/ListItemData.h"

const Class<ListItemData> ListItemData::s_Class("ListItemData", [](Builder<ListItemData>& c) {
    c.New<>();
    c.Variable("index", &ListItemData::index);
    c.Variable("itemSize", &ListItemData::itemSize);
    c.Property("ItemPoolCtrl", [](const ListItemData& item) { return item.ItemPoolCtrl; });
});
