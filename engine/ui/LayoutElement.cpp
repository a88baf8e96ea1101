/*
 * Tells the layout group on the parent object when a stored size or the opt-out flag changes, or
 * when the component is switched on or off. The setters store the value first and then call
 * MarkGroup, which only marks the group as dirty. The group reads the flag later, in
 * LayoutGroup::Children.
 */
#include "engine/ui/LayoutElement.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/LayoutGroup.h"

void LayoutElement::OnEnabled() { MarkGroup(); }
// Needed because a disabled element no longer keeps its object out: the group has to place that
// child again.
void LayoutElement::OnDisabled() { MarkGroup(); }

void LayoutElement::MarkGroup() { LayoutGroup::MarkAbove(RectTransform::OfOrMake(GetSceneObject())); }

// The reference picks the field, so the six size setters share this path. While disabled, the
// value is stored without a mark, and OnEnabled makes up for it.
void LayoutElement::Set(float& size, float value) {
    if (size == value)
        return;
    size = value;
    if (IsActiveAndEnabled())
        MarkGroup();
}

void LayoutElement::SetIgnoresLayout(bool on) {
    if (on == m_IgnoreLayout)
        return;
    m_IgnoreLayout = on;
    if (IsActiveAndEnabled())
        MarkGroup();
}

float LayoutElement::MinSize(RectAxis axis) { return axis == RectAxis::Horizontal ? m_MinWidth : m_MinHeight; }
float LayoutElement::PreferredSize(RectAxis axis) { return axis == RectAxis::Horizontal ? m_PreferredWidth : m_PreferredHeight; }
float LayoutElement::FlexibleSize(RectAxis axis) { return axis == RectAxis::Horizontal ? m_FlexibleWidth : m_FlexibleHeight; }

const Class<LayoutElement> LayoutElement::s_Class("LayoutElement", [](Builder<LayoutElement>& c) {
    c.Base<Behaviour>();
    c.Field("IgnoresLayout", &LayoutElement::m_IgnoreLayout, &LayoutElement::SetIgnoresLayout);
    c.Field("MinWidth", &LayoutElement::m_MinWidth, &LayoutElement::SetMinWidth);
    c.Field("MinHeight", &LayoutElement::m_MinHeight, &LayoutElement::SetMinHeight);
    c.Field("PreferredWidth", &LayoutElement::m_PreferredWidth, &LayoutElement::SetPreferredWidth);
    c.Field("PreferredHeight", &LayoutElement::m_PreferredHeight, &LayoutElement::SetPreferredHeight);
    c.Field("FlexibleWidth", &LayoutElement::m_FlexibleWidth, &LayoutElement::SetFlexibleWidth);
    c.Field("FlexibleHeight", &LayoutElement::m_FlexibleHeight, &LayoutElement::SetFlexibleHeight);
});
