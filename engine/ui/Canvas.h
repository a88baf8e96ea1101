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
    Overlay = 0,  // lies over what all cameras show; its world units are screen pixels
    Camera = 1,   // fills the view of its camera, which alone draws it
    World = 2,    // stands in the scene; every camera with its layer in the mask draws it
};

// A surface that user-interface elements below it are drawn on, later siblings on top.
//
// A canvas below another one is part of it: it has the mode, camera and scale of the root canvas. It only has a place
// of its own in the drawing order with OverridesSorting.
//
// Elements can only be touched if the object of their canvas has a CanvasCaster. A canvas below another one needs its own.
class Canvas : public Behaviour {
public:
    // The mode of the root canvas. Setting it on a canvas below another one has no effect.
    CanvasMode Mode() const;
    void SetMode(CanvasMode mode);
    // The camera that draws the canvas in the mode Camera; without one, the canvas is drawn like an overlay. In the mode World, the
    // camera through which it is touched; without one, Camera.Main.
    Camera* WorldCamera() const;
    void SetWorldCamera(Camera* camera);
    float PlaneDistance() const { return m_PlaneDistance; }  // how far from its camera a canvas in the mode Camera is
    void SetPlaneDistance(float distance) { m_PlaneDistance = distance; }
    // The camera that turns screen points into points of the canvas: null for overlays, else WorldCamera. A world canvas without
    // a WorldCamera uses the main camera.
    Camera* EventCamera() const;

    // A canvas covers other canvases on lower sorting layers, if the same camera shows both or both are overlays. The game's
    // SortingLayerOrder names the layers. A canvas below another one has the layer and order of that one, unless OverridesSorting
    // is set.
    const std::string& SortingLayerName() const;
    void SetSortingLayerName(std::string name) { m_SortingLayer = std::move(name); }
    int SortingOrder() const;  // in a sorting layer, canvases with higher numbers cover others
    void SetSortingOrder(int order) { m_SortingOrder = order; }
    // Gives a canvas below another one a sorting layer and order of its own.
    bool OverridesSorting() const { return m_OverridesSorting; }
    void SetOverridesSorting(bool on) { m_OverridesSorting = on; }

    bool IsRoot() const { return Above() == nullptr; }
    Canvas* Above() const;  // the canvas that this one is part of; null for a root
    Canvas* Root() const;   // the topmost canvas above this one, or itself

    // Screen pixels in one unit; 1 for world canvases. If the root canvas has a CanvasScaler, that sets it.
    float ScaleFactor() const;
    void SetScaleFactor(float pixels) { SetScale(pixels, m_ReferencePixelsPerUnit); }
    // If a sprite's PixelsPerUnit has this value, each pixel of the sprite is one unit large.
    float ReferencePixelsPerUnit() const;
    void SetReferencePixelsPerUnit(float pixels) { SetScale(m_ScaleFactor, pixels); }
    // Puts the edges of images on whole pixels, so that they are sharp. Only counts on root canvases, and not in the mode World.
    bool SnapsToPixels() const;
    void SetSnapsToPixels(bool on) { m_SnapsToPixels = on; }

    RectTransform& GetRectTransform() const { return RectTransform::OfOrMake(GetSceneObject()); }

    // Calls the visitor for the graphics on this canvas that a screen point hits, topmost first, until the visitor returns false.
    // Leaves out graphics on nested canvases, and those that are inactive, no ray-cast target, cut off at this point by a mask, in
    // a CanvasGroup that lets the pointer through, or for which a RaycastFilter on their object refuses the point.
    // Also works before anything has been drawn.
    void VisitHits(Vector2 screenPoint, const std::function<bool(Graphic&)>& visitor) const;

    // Whether a is drawn on top of b. Only for elements that the same camera shows, or that are both on overlays.
    static bool IsInFront(const Graphic& a, const Graphic& b);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    friend class CanvasTree;
    friend class UiUpdate;

    static const Class<Canvas> s_Class;

    static void FollowScreens();  // updates which canvases have a tree, and calls FollowScreen on enabled root canvases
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
    std::unique_ptr<CanvasTree> m_Tree;  // null unless the canvas is enabled, and is a root or overrides sorting
};
