#pragma once

#include "client/ui/lists/ListItemData.h"
#include "engine/object/Behaviour.h"

class Text;

// What shows an item of a UIDiffSizeWarpContent: as high as the item, with its number as text.
class DiffSizeContentItem : public Behaviour {
public:
    void SetData(const ListItemData& data);
    static Vector2 GetItemSize(int index, const ListItemData::List& list);  // throws when there is no such item

private:
    static const Class<DiffSizeContentItem> s_Class;

    Ref<Text> text;
};
