/*
 * Draws an input field's caret or selection and blinks it through the tint alone. Follow restarts
 * the blink and asks for a new mesh, and FillMesh lets the field supply the quads.
 */
#include "engine/controls/InputCaret.h"

#include "engine/controls/InputField.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

#include <cmath>

void InputCaret::Follow(InputField& field) {
    m_Field = &field;
    m_ShownSince = Clock::UnscaledTime();
    m_KnownComposition = Keyboard::Composition();
    SetVerticesDirty();
}

void InputCaret::OnFrame() {
    if (!m_Field)
        return;
    if (Keyboard::Composition() != m_KnownComposition)
        m_Field->UpdateLabel();
    constexpr float HalfPeriod = 0.55f;
    // On for 0.55 s, then off for 0.55 s: visible 0.3 s after Follow, hidden at 0.8 s. A selection
    // doesn't blink.
    const bool isOn = m_Field->HasSelection() || std::fmod(Clock::UnscaledTime() - m_ShownSince, 2 * HalfPeriod) < HalfPeriod;
    SetTint({1, 1, 1, isOn ? 1.0f : 0.0f});
}

void InputCaret::FillMesh(VertexBuffer& mesh) {
    mesh.Clear();
    if (!m_Field || !m_Field->TextComponent())
        return;
    DrawOnWholePixels(m_Field->TextComponent()->AlignmentPoint());
    m_Field->DrawCaret(mesh);
}

const Class<InputCaret> InputCaret::s_Class("InputCaret", [](Builder<InputCaret>& c) { c.Base<MaskableGraphic>(); });
