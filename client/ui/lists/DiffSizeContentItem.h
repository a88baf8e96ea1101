#pragma once

#include "client/ui/lists/ListItemData.h"
#include "engine/object/Behaviour.h"

class Text;

// Shows an item of a UIDiffSizeWarpContent: the object gets the item's height, and its text the item's number. Has no effect unless
// native code calls SetData: the list itself doesn't.
class DiffSizeContentItem : public Behaviour {
public:
    void SetData(const ListItemData& data);
    static Vector2 GetItemSize(int index, const ListItemData::List& list);  // throws when there is no such item

private:
    static const Class<DiffSizeContentItem> s_Class;

    Ref<Text> text;
};
