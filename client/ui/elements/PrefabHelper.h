#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptReference.h"

class GridLayoutGroup;
template <class T> class Class;

// Fills its object with copies of a template, one for each thing that scripts have:
//
//     helper.onInitializeItemLua = function(item, index, extra) item:GetComponent(Text).Text = names[index + 1] end
//     helper:CheckAndCreateObjs(#names)
//
// All of them stand there at once. A list for hundreds is a UIWarpContent.
class PrefabHelper final : public Behaviour {
public:
    // A table that the script's function gets first; none: it gets none.
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }

    // Items are the children: those that are there serve again, and those beyond the count are hidden. Hidden ones stay so when
    // the list then grows beyond them.
    void CheckAndCreateObjs(int count, int extra);
    void UpdateItem(int index);  // fills it again. RangeError when there is no such child
    void ResetObjPos(int count);

    GridLayoutGroup* Grid();

private:
    static const Class<PrefabHelper> s_Class;

    void FitToGrid(int count);
    SceneObject* MakeItem();
    void InitializeItem(SceneObject* item, int index) const;

    Use<SceneObject> prefabObj;
    ScriptTable selfTable;
    ScriptFunction onInitializeItemLua;
    bool hasGrid = false;
    int extraParam = 0;
    Ref<GridLayoutGroup> gridLayout;
};
