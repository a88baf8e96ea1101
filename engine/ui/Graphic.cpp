/*
 * Turns the state of a UI element into the mesh and look of a DrawPiece, and tests whether the
 * pointer hits it. Changes only set marks and list the element with UiUpdate; BringUpToDate later
 * does the work for all marks at once. CanvasTree gives the same piece its placement, tint and
 * clip area, and calls UpdateLook when that area changes. The piece exists from OnEnabled to
 * OnDisabled, so code that can run outside that span checks for it first.
 */
#include "engine/ui/Graphic.h"

#include "engine/draw/Shader.h"
#include "engine/math/Math.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/MeshEffect.h"
#include "engine/ui/UiUpdate.h"
#include "engine/ui/VertexBuffer.h"

#include <cstring>

namespace {

Material* PlainMaterial() {
    static BuiltIn<Material> plain([] {
        auto* const material = new Material(Shader::Find("UI/Default"));
        material->SetName("UI/Default");
        return material;
    });
    return plain.Get();
}

}  // namespace

Graphic::~Graphic() = default;

void Graphic::OnEnabled() {
    RectTransform& rect = GetRectTransform();
    rect.AddListener(*this);
    // Appends to the chain of graphics on this object. CanvasTree gathers along the chain, lowest
    // first, so the one enabled last lies on top.
    Graphic** place = &rect.m_Graphic;
    while (*place)
        place = &(*place)->m_NextOnObject;
    *place = this;
    // Must exist before the tree next visits this object: CanvasTree::Apply uses the piece of each
    // graphic in the chain without a check.
    m_Piece = std::make_unique<DrawPiece>();
    CanvasTree::NoteOrder(GetSceneObject());
    SetAllDirty();
}

void Graphic::OnDisabled() {
    RectTransform& rect = GetRectTransform();
    rect.RemoveListener(*this);
    for (Graphic** place = &rect.m_Graphic; *place; place = &(*place)->m_NextOnObject)
        if (*place == this) {
            *place = std::exchange(m_NextOnObject, nullptr);
            break;
        }
    // Drop hides the piece and takes it over, because the tree's draw list still refers to it; the
    // reset below then finds nothing to free. Without a tree, the reset destroys the piece.
    if (m_Tree)
        m_Tree->Drop(*this);
    m_Piece.reset();
    // Forgets areas from masks and from SetClipRect alike, so that the next tree starts without a
    // clip.
    m_ClipOfMasks = m_Clip = m_ClipInList = {};
    LayoutGroup::MarkAbove(rect);
}

RectTransform& Graphic::GetRectTransform() const { return RectTransform::OfOrMake(GetSceneObject()); }

Canvas* Graphic::GetCanvas() const { return GetSceneObject().GetComponentInParent<Canvas>(true); }

// Look

void Graphic::SetColor(const Color& color) {
    if (std::memcmp(&color, &m_Color, sizeof color) == 0)
        return;
    m_Color = color;
    SetVerticesDirty();
}

void Graphic::SetTint(const Color& tint) {
    if (std::memcmp(&tint, &m_Tint, sizeof tint) == 0)
        return;
    // Unlike the color, which is written into the vertices, the tint reaches the piece when the
    // tree applies its rules, so no new mesh is needed. Without a piece it is just kept until
    // then.
    m_Tint = tint;
    if (m_Piece)
        CanvasTree::NoteRulesChange(GetRectTransform());
}

Material* Graphic::GetMaterial() const { return m_Material ? m_Material.Get() : PlainMaterial(); }

void Graphic::SetMaterial(Material* material) {
    if (m_Material.Get() == material)
        return;
    m_Material = material;
    SetMaterialDirty();
}

Material* Graphic::MaterialForRendering() { return GetMaterial(); }

// Marks

void Graphic::SetAllDirty() {
    SetLayoutDirty();
    SetVerticesDirty();
    SetMaterialDirty();
}

void Graphic::SetLayoutDirty() {
    if (IsActiveAndEnabled())
        LayoutGroup::MarkAbove(GetRectTransform());
}

void Graphic::SetVerticesDirty() {
    if (!IsActiveAndEnabled())
        return;
    // Marked before the callback runs, so the mesh is still made if OnVerticesDirty throws.
    m_VerticesAreDirty = true;
    MarkForUpdate();
    if (!OnVerticesDirty)
        return;
    try {
        OnVerticesDirty();
    } catch (...) {  // often no caller can handle it, as when the screen has got another size
        Lifecycle::ReportError(*this, "OnVerticesDirty");
    }
}

void Graphic::SetMaterialDirty() {
    if (!IsActiveAndEnabled())
        return;
    m_MaterialIsDirty = true;
    MarkForUpdate();
}

void Graphic::MarkForUpdate() {
    // Several marks list the graphic once: SetAllDirty sets two of them, but only the first calls
    // Add.
    if (!std::exchange(m_IsListed, true))
        UiUpdate::Add(*this);
}

void Graphic::OnRectChanged() {
    SetLayoutDirty();
    SetVerticesDirty();
}

// Making

void Graphic::BringUpToDate() {
    // Reset before the work, so that a change made while the mesh is being filled can list the
    // graphic again.
    m_IsListed = false;
    if (!m_Piece)
        return;
    try {
        // Each mark is cleared before its step: one that throws is not repeated at every update,
        // but only after a new mark.
        if (std::exchange(m_VerticesAreDirty, false))
            MakeMesh();
        if (std::exchange(m_MaterialIsDirty, false))
            UpdateLook();
    } catch (...) {
        Lifecycle::ReportError(*this, "FillMesh");
    }
}

void Graphic::MakeMesh() {
    // All meshes are made in one buffer, which keeps its memory. The piece then copies only what the mesh needs.
    static VertexBuffer room;
    VertexBuffer mesh = std::exchange(room, {});  // taken out, as FillMesh may cause other meshes to be made
    mesh.Clear();
    const Vector2 size = GetRectTransform().Size();
    // A rectangle with a negative side leaves the mesh empty, yet the effects still run and the
    // piece still gets the result, which replaces its old geometry.
    if (size.x >= 0 && size.y >= 0)
        FillMesh(mesh);
    const std::vector<Component*> effects = GetSceneObject().GetComponents(Class<MeshEffect>::Info());
    // Each effect works on what the one before it has left, so their order among the components
    // matters.
    for (Component* effect : effects)
        if (static_cast<MeshEffect*>(effect)->IsActiveAndEnabled())
            static_cast<MeshEffect*>(effect)->ModifyMesh(mesh);
    TrimMesh(mesh);
    if (m_Piece)  // still enabled
        m_Piece->SetGeometry(mesh.m_Vertices, mesh.m_Triangles);
    // Gives the memory back for the next mesh. After an exception this is skipped, and the next
    // mesh starts with a new buffer.
    room = std::move(mesh);
}

void Graphic::UpdateLook() {
    if (!m_Piece)
        return;
    DrawLook look;
    look.DrawnWith = MaterialForRendering();
    look.Shows = MainTexture();
    // Not m_Clip: that is in the space of the root canvas, while the list of an overlay needs the
    // area in pixels.
    look.Clip = m_ClipInList;
    m_Piece->SetLook(look);
    // No clip area shows everything; one without width or height leaves nothing to show.
    m_Piece->SetVisible(!m_ClipInList || (m_ClipInList->width > 0 && m_ClipInList->height > 0));
}

void Graphic::FillMesh(VertexBuffer& mesh) {
    const Rect rect = PixelAdjustedRect();
    const Color32 color = m_Color;
    mesh.Clear();
    // The corners go clockwise from the lower left, and both triangles keep that direction,
    // sharing the diagonal from 0 to 2.
    mesh.AddVertex({rect.x, rect.y}, color, {0, 0});
    mesh.AddVertex({rect.x, rect.Top()}, color, {0, 1});
    mesh.AddVertex({rect.Right(), rect.Top()}, color, {1, 1});
    mesh.AddVertex({rect.Right(), rect.y}, color, {1, 0});
    mesh.AddTriangle(0, 1, 2);
    mesh.AddTriangle(2, 3, 0);
}

// Whole pixels

void Graphic::DrawOnWholePixels(Vector2 point) {
    if (m_PixelPoint && Exactly(*m_PixelPoint, point))
        return;
    // The point is only stored here. CanvasTree moves the element by the missing part of a pixel
    // when it next applies its rules.
    m_PixelPoint = point;
    CanvasTree::NoteRulesChange(GetRectTransform());
}

Vector2 Graphic::PixelAdjustedPoint(Vector2 localPoint) const {
    const Canvas* canvas = GetCanvas();
    if (!canvas || !canvas->SnapsToPixels())
        return localPoint;
    const RectTransform& rect = GetRectTransform();
    const Camera* camera = canvas->EventCamera();
    // Goes to the screen, rounds there and comes back: a point at pixel 10.4 moves to 10. If the
    // way back finds no point, the original one is kept.
    const Vector2 pixel = RectTransform::WorldToScreenPoint(rect.TransformPoint(localPoint), camera);
    const Vector2 whole{static_cast<float>(Math::RoundToInt(pixel.x)), static_cast<float>(Math::RoundToInt(pixel.y))};
    return rect.ScreenToLocalPoint(whole, camera).value_or(localPoint);
}

Rect Graphic::PixelAdjustedRect() const {
    const Rect& rect = GetRectTransform().GetRect();
    const Vector2 low = PixelAdjustedPoint(rect.Position()), high = PixelAdjustedPoint({rect.Right(), rect.Top()});
    // Returns the rectangle itself if neither corner moved, as working out its size again from the
    // corners could add rounding errors.
    return Exactly(low, rect.Position()) && Exactly(high, {rect.Right(), rect.Top()}) ? rect : Rect::FromCorners(low, high);
}

// Hits

bool Graphic::IsHit(const RectTransform::Sight& sight, Vector2 screenPoint, Camera* camera) {
    // m_LetsPointerThrough dates from the last time the tree applied its rules, so
    // CanvasTree::Settle has to run before hit tests.
    if (!m_RaycastTarget || m_LetsPointerThrough || !m_Piece)
        return false;
    const RectTransform& rect = GetRectTransform();
    const auto point = rect.Hit(sight);
    if (!point || !rect.GetRect().Contains(*point))
        return false;
    if (m_Clip) {
        // Masks and the rectangle use different spaces: the hit point goes through world space
        // into that of the root canvas, where m_Clip is.
        const Vector3 onCanvas = GetCanvas()->Root()->GetTransform().InverseTransformPoint(rect.TransformPoint(*point));
        if (!m_Clip->Contains(static_cast<Vector2>(onCanvas)))
            return false;
    }
    for (std::size_t i = 0; i < GetSceneObject().Components().size(); ++i) {  // a filter may add components
        Component* const component = GetSceneObject().Components()[i];
        auto* filter = dynamic_cast<RaycastFilter*>(component);
        const auto* behaviour = filter ? dynamic_cast<Behaviour*>(component) : nullptr;
        // A filter that is no Behaviour can't be disabled and is always asked. The first one that
        // refuses ends the test.
        if (filter && (!behaviour || behaviour->IsEnabled()) && !filter->IsRaycastLocationValid(screenPoint, camera))
            return false;
    }
    return true;
}

// Masks

void MaskableGraphic::SetMaskable(bool on) {
    if (on == m_TakesClip)
        return;
    m_TakesClip = on;
    CanvasTree::NoteRulesChange(GetRectTransform());
}

void MaskableGraphic::SetClipRect(const Rect& area) {
    // Takes the place of the masks' area until that changes, since CanvasTree::Apply overwrites
    // m_Clip only then.
    m_Clip = area;
    CanvasTree::NoteRulesChange(GetRectTransform());
}

void MaskableGraphic::ClearClipRect() {
    m_Clip = {};
    CanvasTree::NoteRulesChange(GetRectTransform());
}

const Class<Graphic> Graphic::s_Class("Graphic", [](Builder<Graphic>& c) {
    c.Base<Behaviour>();
    c.Field("Color", &Graphic::m_Color, &Graphic::SetColor);
    // Has a getter as well, because m_Material may be null where GetMaterial falls back to the
    // shared plain material.
    c.Field("Material", &Graphic::m_Material, &Graphic::GetMaterial, &Graphic::SetMaterial);
    c.Field("RaycastTarget", &Graphic::m_RaycastTarget, &Graphic::SetRaycastTarget);
    c.Property("MaterialForRendering", &Graphic::MaterialForRendering);
    c.Property("MainTexture", &Graphic::MainTexture);
    c.Property("RectTransform", &Graphic::GetRectTransform);
    c.Property("Canvas", &Graphic::GetCanvas);
    c.Function("SetAllDirty", &Graphic::SetAllDirty);
    c.Function("SetLayoutDirty", &Graphic::SetLayoutDirty);
    c.Function("SetVerticesDirty", &Graphic::SetVerticesDirty);
    c.Function("SetMaterialDirty", &Graphic::SetMaterialDirty);
});
const Class<MaskableGraphic> MaskableGraphic::s_Class("MaskableGraphic", [](Builder<MaskableGraphic>& c) {
    c.Base<Graphic>();
    // Comes with the setter, as writing the member alone would not tell the tree to apply its
    // rules again.
    c.Field("Maskable", &MaskableGraphic::m_TakesClip, &MaskableGraphic::SetMaskable);
});
