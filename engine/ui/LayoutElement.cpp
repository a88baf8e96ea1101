#include "engine/ui/LayoutElement.h"

#include "engine/object/SceneObject.h"
#include "engine/ui/LayoutGroup.h"

void LayoutElement::OnEnabled() { MarkGroup(); }
void LayoutElement::OnDisabled() { MarkGroup(); }

void LayoutElement::MarkGroup() { LayoutGroup::MarkAbove(RectTransform::OfOrMake(GetSceneObject())); }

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
    c.Saved("IgnoreLayout", &LayoutElement::m_IgnoreLayout);
    c.Saved("MinWidth", &LayoutElement::m_MinWidth);
    c.Saved("MinHeight", &LayoutElement::m_MinHeight);
    c.Saved("PreferredWidth", &LayoutElement::m_PreferredWidth);
    c.Saved("PreferredHeight", &LayoutElement::m_PreferredHeight);
    c.Saved("FlexibleWidth", &LayoutElement::m_FlexibleWidth);
    c.Saved("FlexibleHeight", &LayoutElement::m_FlexibleHeight);
    c.Property("ignoreLayout", &LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoresLayout);
    c.Property("minWidth", &LayoutElement::MinWidth, &LayoutElement::SetMinWidth);
    c.Property("minHeight", &LayoutElement::MinHeight, &LayoutElement::SetMinHeight);
    c.Property("preferredWidth", &LayoutElement::PreferredWidth, &LayoutElement::SetPreferredWidth);
    c.Property("preferredHeight", &LayoutElement::PreferredHeight, &LayoutElement::SetPreferredHeight);
    c.Property("flexibleWidth", &LayoutElement::FlexibleWidth, &LayoutElement::SetFlexibleWidth);
    c.Property("flexibleHeight", &LayoutElement::FlexibleHeight, &LayoutElement::SetFlexibleHeight);
});
