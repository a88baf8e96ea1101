#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <functional>
#include <vector>

class Camera;
class Graphic;
class RayCaster;
template <class T> class Class;

// Something under a screen point.
struct PointerHit {
    Ref<SceneObject> Object;
    Ref<RayCaster> Caster;  // the component that has found the object
    Ref<Graphic> Element;   // null for objects with a collider
    float Distance = 0;     // from the camera, for objects with a collider; 0 for elements

private:
    static const Class<PointerHit> s_Class;
};

// Finds what lies under a pointer, for the event system. A CanvasCaster finds the elements of the canvas on its object, a
// SceneCaster the objects with a collider that the camera on its object shows. Without a caster, they can't be touched.
class RayCaster : public Behaviour {
public:
    // The camera that shows the caster's objects; nothing for an overlay, which lies in front of everything.
    virtual Camera* EventCamera() const = 0;

    // Calls the visitor for everything under a screen point, front-most first, until it returns false.
    using Visitor = std::function<bool(const PointerHit&)>;
    virtual void Cast(Vector2 screenPoint, const Visitor& visitor) = 0;

    // The place of the caster's objects in the drawing order of their camera.
    virtual int SortingLayer() const { return 0; }  // as SortingLayers::Place returns it
    virtual int SortingOrder() const { return 0; }

    // Everything under a screen point, from all enabled casters, front-most first: by the depth of the casters'
    // cameras, sorting layer, sorting order, drawing order of elements, and distance of objects with a collider.
    static std::vector<PointerHit> CastAll(Vector2 screenPoint);
    // The front-most hit alone; without an object when there is nothing under the point.
    static PointerHit CastFirst(Vector2 screenPoint);
    // Whether an element in front of a control, such as another page, keeps fingers from the control's middle. A
    // control that a list has scrolled out of view isn't covered.
    static bool IsCovered(const SceneObject& control);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<RayCaster> s_Class;
};
