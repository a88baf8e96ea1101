/*
 * Writes an item's data into its row: the index becomes both the text and the object's name, and
 * the width stays as it is.
 */
#include "client/ui/lists/DiffSizeContentItem.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

void DiffSizeContentItem::SetData(const ListItemData& data) {
    const std::string number = ToText(data.index);
    text->SetText(number);
    SetName(number);
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    rect.SetSizeDelta({rect.SizeDelta().x, data.itemSize.y});
}

Vector2 DiffSizeContentItem::GetItemSize(int index, const ListItemData::List& list) {
    // A negative index becomes a huge unsigned number, so at() throws for it just as for one past
    // the end.
    return list.at(static_cast<std::size_t>(index))->itemSize;
}

const Class<DiffSizeContentItem> DiffSizeContentItem::s_Class("DiffSizeContentItem", [](Builder<DiffSizeContentItem>& c) {
    c.Base<Behaviour>();
    c.Needed("text", &DiffSizeContentItem::text);
});
