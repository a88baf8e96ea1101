#include "client/ui/fitting/AutoLayoutGridView.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/RectTransform.h"

void AutoLayoutGridView::OnStarted() {
    auto* const grid = GetSceneObject().GetComponent<GridLayoutGroup>();
    const RectTransform* const element = RectTransform::Of(&GetTransform());
    if (grid && element && col > 0 && row > 0)
        grid->SetCellSize({element->Size().x / static_cast<float>(col), element->Size().y / static_cast<float>(row)});
}

const Class<AutoLayoutGridView> AutoLayoutGridView::s_Class("AutoLayoutGridView", [](Builder<AutoLayoutGridView>& c) {
    c.Base<Behaviour>();
    c.Saved("col", &AutoLayoutGridView::col);  // columns that fill the width; unless both col and row are set, the cells keep their size
    c.Saved("row", &AutoLayoutGridView::row);  // rows that fill the height
});
