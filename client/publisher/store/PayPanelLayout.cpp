#include "client/publisher/store/PayPanelLayout.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/RectTransform.h"

void PayPanelLayout::OnStarted() {
    float height = 0;
    for (const auto& row : m_itemRectTran)
        height += row->SizeDelta().y;
    const GridLayoutGroup& grid = *m_gridLayoutGroup;
    // A last line that isn't full doesn't count.
    const int lines = grid.GetSceneObject().ChildCount() / grid.ConstraintCount();
    height += (grid.CellSize().y + grid.Spacing().y) * static_cast<float>(lines) + static_cast<float>(m_rectOffset.Bottom);
    RectTransform& panel = GetSceneObject().Need<RectTransform>();
    if (height <= panel.SizeDelta().y)
        return;
    panel.SetSizeDelta({panel.SizeDelta().x, height});
    // The button that closes the panel is at its upper end, and has to stay on the screen.
    const RectTransform* const screen = RectTransform::Of(panel.Parent());
    if (const float scale = screen ? screen->Size().y / height : 1; scale < 1)
        panel.SetLocalScale({scale, scale, 1});
}

const Class<PayPanelLayout> PayPanelLayout::s_Class("PayPanelLayout", [](Builder<PayPanelLayout>& c) {
    c.Base<Behaviour>();
    c.Saved("m_itemRectTran", &PayPanelLayout::m_itemRectTran);
    c.Needed("m_gridLayoutGroup", &PayPanelLayout::m_gridLayoutGroup);
    c.Saved("m_rectOffset", &PayPanelLayout::m_rectOffset);
});
