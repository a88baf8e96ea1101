#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptReference.h"

class GridLayoutGroup;
template <class T> class Class;

// Fills its object with copies of a template, for instance one for each entry of a script's list:
//
//     helper.onInitializeItemLua = function(item, index, extra) item:GetComponent(Text).Text = names[index + 1] end
//     helper:CheckAndCreateObjs(#names)
//
// All copies exist at once. For hundreds of items, use a UIWarpContent.
class PrefabHelper final : public Behaviour {
public:
    // Sets a table that onInitializeItemLua gets as its first argument. Without one, it doesn't have this argument.
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }

    // Uses the object's children as items, adds copies of the template until there are `count` items, and calls
    // onInitializeItemLua for each item, with `extra` as its last argument. Children beyond the count become inactive,
    // and the others active. But when copies have to be added, inactive children stay inactive.
    void CheckAndCreateObjs(int count, int extra);
    void UpdateItem(int index);   // fills this item again; fails if there is no such child
    void ResetObjPos(int count);  // gives the first items the local position 0 and the scale 1

    GridLayoutGroup* Grid();  // the GridLayoutGroup on this object

private:
    static const Class<PrefabHelper> s_Class;

    void FitToGrid(int count);
    SceneObject* MakeItem();
    void InitializeItem(SceneObject* item, int index) const;

    Use<SceneObject> prefabObj;  // the template of the items
    ScriptTable selfTable;
    ScriptFunction onInitializeItemLua;  // gets an item to fill, its index, and the last argument of CheckAndCreateObjs
    bool hasGrid = false;
    int extraParam = 0;
    Ref<GridLayoutGroup> gridLayout;
};
