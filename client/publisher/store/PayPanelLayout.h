#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/LayoutGroup.h"

#include <vector>

class GridLayoutGroup;
template <class T> class Class;

// Makes a panel higher if its content needs that: rows, then a grid of cells, then a gap. A last line of cells that isn't full doesn't
// count: the gap needs room for it, too. This happens once, when the panel is first shown. A panel that gets higher than its parent is
// scaled down.
class PayPanelLayout final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<PayPanelLayout> s_Class;

    std::vector<Ref<RectTransform>> m_itemRectTran;  // the rows
    Ref<GridLayoutGroup> m_gridLayoutGroup;
    LayoutPadding m_rectOffset;  // Bottom is the gap below the grid
};
