#pragma once

#include "engine/math/Color32.h"
#include "engine/math/Vector.h"
#include "engine/ui/MeshEffect.h"

#include <span>

// Draws the graphic a second time behind itself: moved, and with EffectColor in place of its own color.
class Shadow : public MeshEffect {
public:
    const Color& EffectColor() const { return m_EffectColor; }
    void SetEffectColor(const Color& color);
    Vector2 EffectDistance() const { return m_EffectDistance; }  // how far the copy is moved: x to the right, y up
    void SetEffectDistance(Vector2 distance);
    // Whether the graphic's own opacity counts for the copy too.
    bool UsesGraphicAlpha() const { return m_UseGraphicAlpha; }
    void SetUsesGraphicAlpha(bool on);

    void ModifyMesh(VertexBuffer& mesh) override;

protected:
    // Adds a copy of the whole mesh for each distance, moved by it. The copies are drawn behind the mesh, the first one lowest.
    void PutCopiesBehind(VertexBuffer& mesh, std::span<const Vector2> distances) const;

private:
    static const Class<Shadow> s_Class;

    template <class T> void Set(T& value, T wanted) {
        if (value == wanted)
            return;
        value = wanted;
        SetVerticesDirty();
    }

    Color m_EffectColor{0, 0, 0, 0.5f};
    Vector2 m_EffectDistance{1, -1};
    bool m_UseGraphicAlpha = true;
};
