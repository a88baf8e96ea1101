/*
 * Recomputes one side of a rectangle from its other side, so that the two keep the ratio of
 * StandSize.
 */
#include "client/ui/fitting/RectFixedScale.h"

#include "engine/object/Class.h"

void RectFixedScale::OnCreated() { m_Rect = RectTransform::Of(&GetTransform()); }

void RectFixedScale::FitSize() {
    // A zero in StandSize would mean dividing by zero or flattening the rectangle, so the size
    // then stays as it is.
    if (!m_Rect || StandSize.x == 0 || StandSize.y == 0)
        return;
    const Vector2 size = m_Rect->Size();
    // With a StandSize of 200 by 100 and a width of 300, the height becomes 300 * 100 / 200 = 150.
    if (BaseOnWidth)
        m_Rect->SetSize(RectAxis::Vertical, size.x * StandSize.y / StandSize.x);
    else
        m_Rect->SetSize(RectAxis::Horizontal, size.y * StandSize.x / StandSize.y);
}

const Class<RectFixedScale> RectFixedScale::s_Class("RectFixedScale", [](Builder<RectFixedScale>& c) {
    c.Base<Behaviour>();
    c.Saved("StandSize", &RectFixedScale::StandSize);      // only its proportions count
    c.Saved("BaseOnWidth", &RectFixedScale::BaseOnWidth);  // the height follows the width; otherwise, the width follows the height
});
