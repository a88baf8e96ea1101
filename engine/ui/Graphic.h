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
// Setters only mark what they change: layout (the sizes that the graphic asks for), vertices or material. Setting the same value
// again marks nothing. What is marked is made anew once a frame, after all updates (phase 14 in MainLoop.cpp). Derived classes
// override FillMesh. Overrides of OnEnabled and OnDisabled have to call those of Graphic.
class Graphic : public Behaviour, public RectListener {
public:
    // The colour of a text or a plain area; those of a picture are multiplied by it.
    const Color& GetColor() const { return m_Color; }
    virtual void SetColor(const Color& color);
    // Multiplies the colors of everything that the graphic draws, without changing GetColor: for controls that show their state.
    const Color& Tint() const { return m_Tint; }
    void SetTint(const Color& tint);
    // A plain material with the shader "UI/Default", unless another one is set. Setting nothing restores it.
    Material* GetMaterial() const;
    virtual void SetMaterial(Material* material);
    // The material that the graphic is drawn with: derived classes may use another one than was set.
    virtual Material* MaterialForRendering();
    // Replaces the material's main texture. Nothing: the material's own is shown, or white.
    virtual Texture* MainTexture() const { return nullptr; }

    // Whether the pointer can hit it.
    bool IsRaycastTarget() const { return m_RaycastTarget; }
    void SetRaycastTarget(bool on) { m_RaycastTarget = on; }

    // The RectTransform of the graphic's object, which gets one if it has a plain Transform.
    RectTransform& GetRectTransform() const;
    // The nearest canvas on the graphic's object or above; nothing outside of any canvas.
    Canvas* GetCanvas() const;

    // The rectangle and a local point, moved to whole pixels when the canvas snaps to them.
    Rect PixelAdjustedRect() const;
    Vector2 PixelAdjustedPoint(Vector2 localPoint) const;

    // Marks layout, vertices and material to be made anew; SetLayoutDirty, SetVerticesDirty and SetMaterialDirty mark only one of
    // them. Does nothing while the graphic is disabled or inactive.
    //
    // Setters call these functions even then, and OnEnabled calls SetAllDirty: so overrides also learn of changes to disabled
    // graphics.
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

    // The mesh that was last made, without placement and tint; null while the graphic is disabled.
    const DrawPiece* Drawn() const { return m_Piece.get(); }

protected:
    ~Graphic() override;

    // Makes the mesh. Unless overridden, it is one quad over the rectangle, in the graphic's color: bottom left, top left, top right,
    // bottom right.
    virtual void FillMesh(VertexBuffer& mesh);
    // Called after all mesh effects, to cut off parts of the mesh that show nothing: so they needn't be drawn.
    virtual void TrimMesh(VertexBuffer&) const {}
    // For meshes that are only sharp on whole pixels, such as glyphs: moves the drawn mesh so that this local point lies on the
    // nearest corner of a pixel.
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

    // While enabled: the mesh as it is drawn, the tree that draws it, and its index in that tree.
    std::unique_ptr<DrawPiece> m_Piece;
    CanvasTree* m_Tree = nullptr;
    std::size_t m_PlaceInTree = 0;
    bool m_LetsPointerThrough = false;
    std::optional<Vector2> m_PixelPoint;

    bool m_TakesClip = false;
    std::optional<Rect> m_ClipOfMasks;  // the area that the masks above it last left visible
    std::optional<Rect> m_Clip;         // in force; both in the space of the root canvas
    std::optional<Rect> m_ClipInList;
};

// A graphic that rectangular masks above it cut off.
class MaskableGraphic : public Graphic {
public:
    MaskableGraphic() { m_TakesClip = true; }

    void SetMaskable(bool on);  // false: masks don't cut the graphic off

    // Sets the visible area by hand, in the space of the root canvas, until a mask above changes or the graphic is disabled.
    void SetClipRect(const Rect& area);
    void ClearClipRect();
    const std::optional<Rect>& ClipRect() const { return m_Clip; }

private:
    static const Class<MaskableGraphic> s_Class;
};
