/*
 * Ties a track's value to a scroll view. A value set from outside or by dragging reaches the view
 * through OnNewValue. Follow takes the opposite way and skips OnNewValue, so the view and the bar
 * don't call each other in a circle.
 */
#include "engine/controls/Scrollbar.h"

#include "engine/controls/ScrollRect.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

void Scrollbar::SetSize(float size) {
    if (std::isnan(size))
        return;
    m_Size = std::clamp(size, 0.0f, 1.0f);
    ShowValue();
}

void Scrollbar::OnNewValue() {
    if (m_View)
        m_View->FollowBar(*this);
}

void Scrollbar::Follow(float value) {
    if (StoreValue(value))
        OnValueChanged(Value());
}

const Class<Scrollbar> Scrollbar::s_Class("Scrollbar", [](Builder<Scrollbar>& c) {
    c.Base<TrackControl>();
    c.Field("Size", &Scrollbar::m_Size, &Scrollbar::SetSize);
});
