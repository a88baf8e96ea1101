#include "client/ui/elements/PrefabHelper.h"

#include "client/scripting/CallWithSelf.h"
#include "client/ui/lists/ItemCount.h"
#include "engine/base/Errors.h"
#include "engine/log/FirstError.h"
#include "engine/object/Class.h"
#include "engine/ui/GridLayoutGroup.h"

#include <algorithm>

void PrefabHelper::CheckAndCreateObjs(int count, int extra) {
    ItemCount(count);
    extraParam = extra;
    if (hasGrid)
        FitToGrid(count);
    const int present = GetSceneObject().ChildCount();
    FirstError error;  // if the script fails for one item, the others are still filled before the error is thrown
    for (int i = 0; i < std::max(present, count); ++i) {
        const Ref<SceneObject> item = i < present ? GetSceneObject().Child(i) : MakeItem();
        if (item && present >= count)
            item->SetActive(i < count);
        if (i < count)
            error.Hold([&] { InitializeItem(item.Get(), i); });
    }
    error.LetOut();
}

// Changes the list's height if the cells have no horizontal spacing, otherwise its width if they have no vertical one.
void PrefabHelper::FitToGrid(int count) {
    const GridLayoutGroup* const grid = Grid();
    if (!grid)
        return;
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    const Vector2 cell = grid->CellSize(), spacing = grid->Spacing(), size = rect.SizeDelta();
    const auto cells = static_cast<float>(count);
    if (spacing.x == 0)
        rect.SetSizeDelta({size.x, (cell.y + spacing.y) * cells - spacing.y});
    else if (spacing.y == 0)
        rect.SetSizeDelta({(cell.x + spacing.x) * cells - spacing.x, size.y});
}

SceneObject* PrefabHelper::MakeItem() {
    SceneObject* const item = SceneObject::Copy(&*prefabObj);
    item->SetParent(&GetSceneObject());
    item->GetTransform().SetLocalPosition({});
    item->GetTransform().SetLocalScale({1, 1, 1});
    return item;
}

void PrefabHelper::InitializeItem(SceneObject* item, int index) const {
    if (item)  // while it filled an earlier item, the script may have destroyed this one
        CallWithSelf(selfTable, onInitializeItemLua, item, index, extraParam);
}

void PrefabHelper::UpdateItem(int index) {
    SceneObject* const item = GetSceneObject().Child(index);
    if (!item)
        throw RangeError("There is no item " + ToText(index) + " in " + Name() + ".");
    InitializeItem(item, index);
}

void PrefabHelper::ResetObjPos(int count) {
    for (int i = 0; i < std::min(count, GetSceneObject().ChildCount()); ++i) {
        Transform& item = GetSceneObject().Child(i)->GetTransform();
        item.SetLocalPosition({});
        item.SetLocalScale({1, 1, 1});
    }
}

GridLayoutGroup* PrefabHelper::Grid() {
    if (!gridLayout)
        gridLayout = GetSceneObject().GetComponent<GridLayoutGroup>();
    return gridLayout.Get();
}

const Class<PrefabHelper> PrefabHelper::s_Class("PrefabHelper", [](Builder<PrefabHelper>& c) {
    c.Base<Behaviour>();
    c.Needed("prefabObj", &PrefabHelper::prefabObj);
    // True: CheckAndCreateObjs fits the object to the cells of its GridLayoutGroup. If Spacing.x is 0, it gets the height of a single
    // column, otherwise, if Spacing.y is 0, the width of a single row.
    c.Field("hasGrid", &PrefabHelper::hasGrid);
    c.Variable("onInitializeItemLua", &PrefabHelper::onInitializeItemLua);
    c.Property("Grid", &PrefabHelper::Grid);
    c.Function("SetSelf", &PrefabHelper::SetSelf);
    c.Function("CheckAndCreateObjs", &PrefabHelper::CheckAndCreateObjs, Defaults(0));
    c.OneErrorText("CheckAndCreateObjs");
    c.Function("UpdateItem", &PrefabHelper::UpdateItem);
    c.Function("ResetObjPos", &PrefabHelper::ResetObjPos);
});
