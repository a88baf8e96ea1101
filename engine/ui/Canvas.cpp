/*
 * Keeps a list of the enabled canvases, gives a CanvasTree to those that are roots or override
 * sorting, and fits root canvases to the screen or to a camera's view. FollowScreens drives this:
 * it first settles whether a canvas has a tree, then lets a root take its scale, size and place.
 * Mode, camera and scale are looked up at the root, while sorting layer and order are looked up
 * only as far as the first canvas that overrides sorting. CanvasTree is told when a canvas is
 * switched or its mode, size or scale changes, and VisitHits lets it settle before walking its
 * elements.
 */
#include "engine/ui/Canvas.h"

#include "engine/device/Screen.h"
#include "engine/draw/SortingLayers.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiUpdate.h"

#include <cmath>

namespace {

// The canvases between OnEnabled and OnDisabled. The pointers own nothing, so a canvas must be
// taken out before it goes away.
std::vector<Canvas*> s_InUse;

// Null passes through, so a canvas on an object without a parent counts as a root.
Canvas* CanvasOn(const SceneObject* objectOrAbove) { return objectOrAbove ? objectOrAbove->GetComponentInParent<Canvas>(true) : nullptr; }

Vector2 SizeOf(int width, int height) { return {static_cast<float>(width), static_cast<float>(height)}; }
// Also refuses NaN, which fails the first comparison.
bool IsUsable(float size) { return size > 0 && std::isfinite(size); }

}  // namespace

// The rect points back to its canvas from creation to destruction, also while the canvas is
// disabled and has no tree.
void Canvas::OnCreated() { GetRectTransform().m_Canvas = this; }

void Canvas::OnEnabled() {
    s_InUse.push_back(this);
    TakeOrLeaveTree();
    CanvasTree::NoteSwitched(*this);
}

void Canvas::OnDisabled() {
    std::erase(s_InUse, this);
    // TakeOrLeaveTree doesn't ask whether the canvas is enabled, so the tree is dropped here
    // directly. As the canvas has left the list, FollowScreens won't make a new one.
    m_Tree.reset();
    CanvasTree::NoteSwitched(*this);
}

void Canvas::OnDestroyed() {
    GetRectTransform().m_Canvas = nullptr;
    CanvasTree::NoteSwitched(*this);
}

// Its place among the canvases

Canvas* Canvas::Above() const { return CanvasOn(GetSceneObject().Parent()); }

Canvas* Canvas::Root() const {
    auto* canvas = const_cast<Canvas*>(this);
    while (Canvas* above = canvas->Above())
        canvas = above;
    return canvas;
}

// Makes or removes the tree of this canvas: root canvases have one, and those with a place of their own in the drawing order.
void Canvas::TakeOrLeaveTree() {
    // Nothing to do if a tree is there exactly when it is needed. A nested canvas that was moved
    // out from under its parent canvas is now a root without a tree, so the sides differ and it
    // gets one.
    if ((m_OverridesSorting || IsRoot()) == (m_Tree != nullptr))
        return;
    if (m_Tree)
        m_Tree.reset();
    else
        m_Tree = std::make_unique<CanvasTree>(*this);
    if (const SceneObject* parent = GetSceneObject().Parent())
        CanvasTree::NoteOrder(*parent);
}

CanvasMode Canvas::Mode() const { return Root()->m_Mode; }

void Canvas::SetMode(CanvasMode mode) { m_Mode = mode; }

CanvasMode Canvas::ModeInForce() const {
    const Canvas& root = *Root();
    // A root set to Camera but without a camera counts as an overlay here, while Mode still
    // answers Camera.
    return root.m_Mode == CanvasMode::Camera && !root.m_Camera ? CanvasMode::Overlay : root.m_Mode;
}

Camera* Canvas::WorldCamera() const { return Root()->m_Camera.Get(); }

void Canvas::SetWorldCamera(Camera* camera) { m_Camera = camera; }

Camera* Canvas::EventCamera() const {
    switch (ModeInForce()) {
    case CanvasMode::Overlay: return nullptr;
    // Never null: without a camera, ModeInForce would have given Overlay.
    case CanvasMode::Camera: return WorldCamera();
    case CanvasMode::World: break;
    }
    return WorldCamera() ? WorldCamera() : Camera::Main();
}

const std::string& Canvas::SortingLayerName() const {
    // Null ends the climb, either at an override or at the root. A nested canvas with order 5 and
    // no override, below a root with order 2, answers 2.
    const Canvas* above = m_OverridesSorting ? nullptr : Above();
    return above ? above->SortingLayerName() : m_SortingLayer;
}

int Canvas::SortingOrder() const {
    const Canvas* above = m_OverridesSorting ? nullptr : Above();
    return above ? above->SortingOrder() : m_SortingOrder;
}

bool Canvas::IsInFront(const Graphic& a, const Graphic& b) {
    // Places can only be compared within one tree. Between two trees the layer decides, then the
    // order, then the distance, and last the order in which the trees are drawn.
    if (a.m_Tree == b.m_Tree || !a.m_Tree || !b.m_Tree)
        return a.m_PlaceInTree > b.m_PlaceInTree;
    const Canvas &onA = *a.GetCanvas(), &onB = *b.GetCanvas();
    const int layerA = SortingLayers::Place(onA.SortingLayerName()), layerB = SortingLayers::Place(onB.SortingLayerName());
    if (layerA != layerB)
        return layerA > layerB;
    if (onA.SortingOrder() != onB.SortingOrder())
        return onA.SortingOrder() > onB.SortingOrder();
    // The nearer tree is in front: with distances 3 and 5, a covers b.
    const float distanceA = a.m_Tree->DistanceFrom(onA.EventCamera()), distanceB = b.m_Tree->DistanceFrom(onB.EventCamera());
    return distanceA != distanceB ? distanceA < distanceB : a.m_Tree->IsDrawnAfter(*b.m_Tree);
}

// Size and scale

float Canvas::ScaleFactor() const {
    const Canvas& root = *Root();
    // The mode as set is enough here: ModeInForce only ever replaces Camera, so both agree about
    // World.
    return root.m_Mode == CanvasMode::World ? 1 : root.m_ScaleFactor;
}

float Canvas::ReferencePixelsPerUnit() const { return Root()->m_ReferencePixelsPerUnit; }

bool Canvas::SnapsToPixels() const {
    const Canvas& root = *Root();
    return root.m_SnapsToPixels && root.m_Mode != CanvasMode::World;
}

void Canvas::FollowScreens() {
    for (std::size_t i = 0; i < s_InUse.size(); ++i) {
        // SetOverridesSorting only stores its flag, and the tree follows here.
        s_InUse[i]->TakeOrLeaveTree();
        if (s_InUse[i]->IsRoot())
            s_InUse[i]->FollowScreen();
    }
}

void Canvas::FollowScreen() {
    const CanvasMode mode = ModeInForce();
    // Comparing the mode in force also catches a camera that was set or lost, not just a call of
    // SetMode.
    if (mode != m_KnownMode) {
        m_KnownMode = mode;
        CanvasTree::NoteRulesChange(GetRectTransform());
    }
    if (mode == CanvasMode::World)
        return;
    const Vector2 screen = SizeOf(Screen::Width(), Screen::Height());
    const auto* scaler = GetSceneObject().GetComponent<CanvasScaler>();
    // Has to come before the size is worked out, which divides by the scale factor. An enabled
    // scaler thereby replaces a factor set by hand.
    if (scaler && scaler->IsEnabled())
        SetScale(scaler->FactorFor(screen), scaler->ReferencePixelsPerUnit());

    RectTransform& rect = GetRectTransform();
    const Camera* camera = mode == CanvasMode::Camera ? m_Camera.Get() : nullptr;
    const Vector2 pixels = camera ? SizeOf(camera->PixelWidth(), camera->PixelHeight()) : screen;
    rect.SetAnchors({}, {});
    rect.SetPivot({0.5f, 0.5f});
    // In units, not pixels: 1920 x 1080 pixels at factor 2 give 960 x 540 units. For an overlay,
    // Place scales by the same factor, which covers all the pixels again.
    const Vector2 size = pixels / m_ScaleFactor;
    if (!Exactly(rect.SizeDelta(), size)) {
        rect.SetSizeDelta(size);
        CanvasTree::NoteRulesChange(rect);  // points of the canvas now lie on other pixels of the screen
    }
    // An overlay has its pivot in the middle and is put at half the pixels, so one of its corners
    // lies at the world's origin.
    if (camera)
        PlaceBefore(*camera);
    else
        Place(rect, pixels * 0.5f, Quaternion::Identity, m_ScaleFactor);
}

// Places the canvas where it fills the camera's view. If the camera is below the canvas in the scene's tree, both would
// move on in every frame: then the canvas stays where it is.
void Canvas::PlaceBefore(const Camera& camera) {
    RectTransform& rect = GetRectTransform();
    const float halfHeight = camera.IsOrthographic() ? camera.OrthographicSize()
                                                     : m_PlaneDistance * std::tan(camera.FieldOfView() * 0.5f * Math::DegreesToRadians);
    // The height of the view at the plane, divided by the height of the canvas. A field of view of
    // 60 degrees at distance 100 gives a half height of about 57.7, so a canvas 1080 units high is
    // scaled by about 0.107.
    const float scale = 2 * halfHeight / rect.Size().y;
    // A canvas without height would give infinity or NaN, which must not get into its transform.
    if (!IsUsable(scale))
        return;
    const Transform& eye = camera.GetTransform();
    // In that case Place gets the canvas's own position and rotation back, so only the scale still
    // follows the view.
    for (const Transform* above = &eye; above; above = above->Parent())
        if (above == &rect)
            return Place(rect, rect.Position(), rect.Rotation(), scale);
    Place(rect, eye.Position() + eye.Forward() * m_PlaneDistance, eye.Rotation(), scale);
}

// Writes only what differs: after each write, the matrices of all objects below have to be computed again.
void Canvas::Place(RectTransform& rect, const Vector3& position, const Quaternion& rotation, float scale) {
    if (!Exactly(rect.LocalScale(), {scale, scale, scale}))
        rect.SetLocalScale({scale, scale, scale});
    const Quaternion present = rect.Rotation();
    if (present.x != rotation.x || present.y != rotation.y || present.z != rotation.z || present.w != rotation.w)
        rect.SetRotation(rotation);
    if (!Exactly(rect.Position(), position))
        rect.SetPosition(position);
}

void Canvas::SetScale(float factor, float referencePixelsPerUnit) {
    // FollowScreen comes here each time an enabled scaler is present, so equal values must return
    // early: what follows makes every graphic below dirty. An unusable factor leaves both stored
    // values as they are.
    if (!IsUsable(factor) || (factor == m_ScaleFactor && referencePixelsPerUnit == m_ReferencePixelsPerUnit))
        return;
    m_ScaleFactor = factor;
    m_ReferencePixelsPerUnit = referencePixelsPerUnit;
    CanvasTree::NoteRulesChange(GetRectTransform());
    // Sizes and glyphs of the elements depend on the scale.
    for (Component* graphic : GetSceneObject().GetComponentsInChildren(Class<Graphic>::Info()))
        static_cast<Graphic*>(graphic)->SetAllDirty();
}

// Hits

void Canvas::VisitHits(Vector2 screenPoint, const std::function<bool(Graphic&)>& visitor) const {
    Camera* const camera = EventCamera();
    // No camera is fine for an overlay, but in the other modes there is then no view to look
    // through.
    if (!IsActiveAndEnabled() || (!camera && ModeInForce() != CanvasMode::Overlay))
        return;
    CanvasTree::Settle();
    // A nested canvas may have no tree of its own. Its elements are then in the tree of a canvas
    // above, together with others, which is why each one is compared with this canvas below.
    const CanvasTree* tree = CanvasTree::Above(GetSceneObject());
    if (!tree)
        return;
    const RectTransform::Sight sight = RectTransform::SightThrough(screenPoint, camera);
    const auto elements = tree->Elements();  // keeps this list: filters and the visitor may add or remove elements
    // From the last drawn to the first. The test comes before the decrement, so a list of 3 gives
    // 2, 1, 0 and an empty one ends at once instead of wrapping round.
    for (std::size_t i = elements->size(); i-- > 0;) {
        const auto& [graphic, on] = (*elements)[i];
        if (graphic && on == this && graphic->IsHit(sight, screenPoint, camera) && !visitor(*graphic))
            return;
    }
}

// On a nested canvas the members and the getters beside them can differ: m_Mode holds its own
// setting, Mode gives the root's.
const Class<Canvas> Canvas::s_Class("Canvas", [](Builder<Canvas>& c) {
    c.Base<Behaviour>();
    c.Field("Mode", &Canvas::m_Mode, &Canvas::Mode, &Canvas::SetMode);
    c.Field("WorldCamera", &Canvas::m_Camera, &Canvas::WorldCamera, &Canvas::SetWorldCamera);
    c.Field("PlaneDistance", &Canvas::m_PlaneDistance, &Canvas::SetPlaneDistance);
    c.Field("SortingLayerName", &Canvas::m_SortingLayer, &Canvas::SortingLayerName, &Canvas::SetSortingLayerName);
    c.Field("SortingOrder", &Canvas::m_SortingOrder, &Canvas::SortingOrder, &Canvas::SetSortingOrder);
    c.Field("OverridesSorting", &Canvas::m_OverridesSorting, &Canvas::SetOverridesSorting);
    c.Field("SnapsToPixels", &Canvas::m_SnapsToPixels, &Canvas::SnapsToPixels, &Canvas::SetSnapsToPixels);
    c.Field("ScaleFactor", &Canvas::m_ScaleFactor, &Canvas::ScaleFactor, &Canvas::SetScaleFactor);
    c.Field(
        "ReferencePixelsPerUnit", &Canvas::m_ReferencePixelsPerUnit, &Canvas::ReferencePixelsPerUnit, &Canvas::SetReferencePixelsPerUnit);
    c.Property("IsRoot", &Canvas::IsRoot);
    c.Property("Root", &Canvas::Root);
    c.Function("UpdateAll", &UiUpdate::Run);
});
const Class<CanvasMode> s_ModeClass("CanvasMode");
