#pragma once

#include "engine/object/Behaviour.h"

#include "engine/math/Vector.h"

class RectTransform;
class Text;
template <class T> class Class;

// Keeps its element as large as the first text on it or inside it, for the frames of bubbles and labels. If the text is on the element
// itself, m_IsMutil has to be true: otherwise, m_Offset and m_High are added again in every frame.
class ResetWidth final : public Behaviour {
public:
    void UpdateSize();

    void OnStarted() override;
    void OnFrame() override { UpdateSize(); }

private:
    static const Class<ResetWidth> s_Class;

    Vector2 SizeFor(Text& text) const;

    float m_Offset = 0;
    float m_High = 30;
    bool m_SetHeight = false;
    bool m_IsMutil = false;

    Ref<RectTransform> m_Rect;
    Ref<Text> m_Text;
};
