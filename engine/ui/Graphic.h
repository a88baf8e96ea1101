#pragma once

#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"
#include "engine/ui/RectTransform.h"

#include <memory>
#include <optional>

class Canvas;
class CanvasTree;
class VertexBuffer;
template <class T> class Class;

// For components, as a second base: on the object of a graphic it may refuse hits, which then go to what lies behind.
class RaycastFilter {
public:
    virtual bool IsRaycastLocationValid(Vector2 screenPoint, Camera* camera) = 0;

protected:
    virtual ~RaycastFilter() = default;
};

// Base of everything that a canvas draws.
//
// What it looks like is made in the layout phase, and only after something was marked: layout (the sizes it asks for),
// vertices or material. Setters mark what they change, and nothing when the value is the same. Classes below override
// FillMesh, and OnEnabled and OnDisabled only together with a call of the ones here.
class Graphic : public Behaviour, public RectListener {
public:
    const Color& GetColor() const { return m_Color; }
    virtual void SetColor(const Color& color);
    // Multiplies everything it draws, and leaves its color alone: for controls that show their state.
    const Color& Tint() const { return m_Tint; }
    void SetTint(const Color& tint);
    // The plain one of user interfaces unless set.
    Material* GetMaterial() const;
    virtual void SetMaterial(Material* material);  // none: the plain one
    // What it is drawn with in the end.
    virtual Material* MaterialForRendering();
    // Stands in for the material's main texture; none: the material's, else white.
    virtual Texture* MainTexture() const { return nullptr; }

    // Whether the pointer can hit it.
    bool IsRaycastTarget() const { return m_RaycastTarget; }
    void SetRaycastTarget(bool on) { m_RaycastTarget = on; }

    // Its object becomes a rectangle when it isn't one.
    RectTransform& GetRectTransform() const;
    // The nearest one above it or on its object; none outside of any.
    Canvas* GetCanvas() const;

    // The rectangle and a local point, moved to whole pixels when the canvas snaps to them.
    Rect PixelAdjustedRect() const;
    Vector2 PixelAdjustedPoint(Vector2 localPoint) const;

    // To be called when something changed that these depend on. Overrides run on every such change and on enabling, also
    // while the object is inactive; the ones here then do nothing.
    virtual void SetAllDirty();
    virtual void SetLayoutDirty();
    virtual void SetVerticesDirty();
    virtual void SetMaterialDirty();
    // Raised by SetVerticesDirty while active, at once. A listener may change the graphic again. Not for scripts: it comes in the
    // middle of layouts, and while objects are made and moved, where they could destroy what is in use.
    Event<> OnVerticesDirty;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

    // What was last made, before placement and tint, for callers that look at vertices; none while nothing is drawn.
    const DrawPiece* Drawn() const { return m_Piece.get(); }

protected:
    ~Graphic() override;

    // One quad over the rectangle in the colour unless overridden: bottom left, top left, top right, bottom right.
    virtual void FillMesh(VertexBuffer& mesh);
    // After all effects: leaves out parts that show nothing, so that nobody has to draw them.
    virtual void TrimMesh(VertexBuffer&) const {}
    // For meshes that are only sharp on whole pixels: the point is drawn on the nearest corner of one, with all the rest
    // moved along.
    void DrawOnWholePixels(Vector2 point);

    Color m_Color = Color::White;
    Use<Material> m_Material;
    bool m_RaycastTarget = true;

private:
    friend class Canvas;
    friend class CanvasTree;
    friend class MaskableGraphic;
    friend class UiUpdate;

    static const Class<Graphic> s_Class;

    void MarkForUpdate();
    void BringUpToDate();  // vertices and material, as far as they are marked
    void MakeMesh();
    void UpdateLook();
    bool IsHit(const RectTransform::Sight& sight, Vector2 screenPoint, Camera* camera);

    Color m_Tint = Color::White;
    bool m_VerticesAreDirty = false, m_MaterialIsDirty = false;
    bool m_IsListed = false;  // to be brought up to date
    Graphic* m_NextOnObject = nullptr;

    // While switched on: what is drawn, and whose canvas draws it.
    std::unique_ptr<DrawPiece> m_Piece;
    CanvasTree* m_Tree = nullptr;
    std::size_t m_PlaceInTree = 0;
    bool m_LetsPointerThrough = false;
    std::optional<Vector2> m_PixelPoint;

    bool m_TakesClip = false;
    std::optional<Rect> m_ClipOfMasks;  // what the masks above it last said
    std::optional<Rect> m_Clip;         // in force; both in the space of the root canvas
    std::optional<Rect> m_ClipInList;
};

// A graphic that rectangular masks above it cut off.
class MaskableGraphic : public Graphic {
public:
    MaskableGraphic() { m_TakesClip = true; }

    void SetMaskable(bool on);

    // By hand, in the space of the root canvas; in force until a mask above changes.
    void SetClipRect(const Rect& area);
    void ClearClipRect();
    const std::optional<Rect>& ClipRect() const { return m_Clip; }

private:
    static const Class<MaskableGraphic> s_Class;
};
