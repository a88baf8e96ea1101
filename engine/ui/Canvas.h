#pragma once

#include "engine/draw/Camera.h"
#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

#include <functional>
#include <memory>
#include <string>

class CanvasTree;
class Graphic;
template <class T> class Class;

enum class CanvasMode : int {
    Overlay = 0,  // on the finished screen: its world units are pixels
    Camera = 1,   // fills the view of its camera, which alone draws it
    World = 2,    // stands in the scene; every camera with its layer in the mask draws it
};

// A surface that user-interface elements below it are drawn on, later siblings on top.
//
// A canvas below another one is part of it: it has the mode, camera and scale of the root canvas. It only has a place
// of its own in the drawing order with OverridesSorting. To be touched, it needs a CanvasCaster of its own in any case.
class Canvas : public Behaviour {
public:
    // The mode of the root canvas. Setting it on a canvas below another one has no effect.
    CanvasMode Mode() const;
    void SetMode(CanvasMode mode);
    // The camera that draws the canvas in the mode Camera. Without one, the canvas is drawn like an overlay.
    Camera* WorldCamera() const;
    void SetWorldCamera(Camera* camera);
    float PlaneDistance() const { return m_PlaneDistance; }
    void SetPlaneDistance(float distance) { m_PlaneDistance = distance; }
    // The camera through which the pointer sees the elements: null for overlays; in world mode the main camera, unless
    // one is set.
    Camera* EventCamera() const;

    // The sorting layer and order in force: unless this canvas overrides them, those of the canvas above, if there is one.
    const std::string& SortingLayerName() const;
    void SetSortingLayerName(std::string name) { m_SortingLayer = std::move(name); }
    int SortingOrder() const;
    void SetSortingOrder(int order) { m_SortingOrder = order; }
    bool OverridesSorting() const { return m_OverridesSorting; }
    void SetOverridesSorting(bool on) { m_OverridesSorting = on; }

    bool IsRoot() const { return Above() == nullptr; }
    Canvas* Above() const;  // the canvas that this one is part of; null for a root
    Canvas* Root() const;

    // Screen pixels in one unit; 1 for world canvases. Follows the scaler, if there is one.
    float ScaleFactor() const;
    void SetScaleFactor(float pixels) { SetScale(pixels, m_ReferencePixelsPerUnit); }
    // Sprite pixels in one unit.
    float ReferencePixelsPerUnit() const;
    void SetReferencePixelsPerUnit(float pixels) { SetScale(m_ScaleFactor, pixels); }
    bool SnapsToPixels() const;
    void SetSnapsToPixels(bool on) { m_SnapsToPixels = on; }

    RectTransform& GetRectTransform() const { return RectTransform::OfOrMake(GetSceneObject()); }

    // The elements of this canvas, without those of the ones below it, that the pointer hits at a screen point: what was
    // drawn last comes first. Left out is what is inactive, no ray-cast target, outside of a mask above it, below a group
    // that lets the pointer through, or refused by a filter on its object. Draws nothing and needs no picture. The walk
    // ends when the visitor returns false.
    void VisitHits(Vector2 screenPoint, const std::function<bool(Graphic&)>& visitor) const;

    // Of two elements that one camera shows: whether a covers b.
    static bool IsInFront(const Graphic& a, const Graphic& b);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    friend class CanvasTree;
    friend class UiUpdate;

    static const Class<Canvas> s_Class;

    static void FollowScreens();  // all of them
    void FollowScreen();
    void PlaceBefore(const Camera& camera);
    static void Place(RectTransform& rect, const Vector3& position, const Quaternion& rotation, float scale);
    void SetScale(float factor, float referencePixelsPerUnit);
    CanvasMode ModeInForce() const;
    void TakeOrLeaveTree();

    CanvasMode m_Mode = CanvasMode::Overlay;
    Ref<Camera> m_Camera;
    float m_PlaneDistance = 100;
    std::string m_SortingLayer = "Default";
    int m_SortingOrder = 0;
    bool m_OverridesSorting = false;
    bool m_SnapsToPixels = false;
    float m_ScaleFactor = 1;
    float m_ReferencePixelsPerUnit = 100;

    CanvasMode m_KnownMode = CanvasMode::Overlay;
    std::unique_ptr<CanvasTree> m_Tree;  // only while enabled, and with a place of its own in the drawing order
};
