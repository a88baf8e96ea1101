#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/LayoutGroup.h"

#include <vector>

class GridLayoutGroup;
template <class T> class Class;

// Makes a panel higher when what is on it needs that: rows, then a grid of cells, then a gap. Once, when it is first shown. A panel
// that would be higher than what it stands in gets smaller as a whole.
class PayPanelLayout final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<PayPanelLayout> s_Class;

    std::vector<Ref<RectTransform>> m_itemRectTran;  // the rows
    Ref<GridLayoutGroup> m_gridLayoutGroup;
    LayoutPadding m_rectOffset;  // its lower edge is the gap
};
