#include "client/ui/fitting/ResetWidth.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void ResetWidth::OnStarted() {
    m_Rect = RectTransform::Of(&GetTransform());
    m_Text = GetSceneObject().GetComponentInChildren<Text>();
    UpdateSize();
}

void ResetWidth::UpdateSize() {
    if (m_Rect && m_Text)
        m_Rect->SetSizeDelta(SizeFor(*m_Text));
}

Vector2 ResetWidth::SizeFor(Text& text) const {
    const Vector2 size = text.GetRectTransform().SizeDelta();
    if (!m_IsMutil)
        return size + Vector2{m_Offset, m_High};
    return m_SetHeight ? size : Vector2{text.PreferredWidth() + m_Offset, m_High};
}

const Class<ResetWidth> ResetWidth::s_Class("ResetWidth", [](Builder<ResetWidth>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Offset", &ResetWidth::m_Offset);        // how much wider than the text the element gets
    c.Saved("m_High", &ResetWidth::m_High);            // how much higher than the text; with m_IsMutil, the element's height
    c.Saved("m_IsMutil", &ResetWidth::m_IsMutil);      // the width is that of the words, and not that of the text's rectangle
    c.Saved("m_SetHeight", &ResetWidth::m_SetHeight);  // with m_IsMutil: the element is exactly as large as the text's rectangle
});
