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
    Ref<RayCaster> Caster;
    Ref<Graphic> Element;  // none for things of the scene
    float Distance = 0;    // from the eye, for things of the scene

private:
    static const Class<PointerHit> s_Class;
};

// Finds what lies under the pointer, for the event system: elements of the canvas that it stands on, or things of the scene
// that its camera shows. What has none can't be touched.
class RayCaster : public Behaviour {
public:
    // What its objects are seen through; none for an overlay, which lies in front of everything.
    virtual Camera* EventCamera() const = 0;

    // What it hits at a screen point, front-most first. The walk ends when the visitor returns false.
    using Visitor = std::function<bool(const PointerHit&)>;
    virtual void Cast(Vector2 screenPoint, const Visitor& visitor) = 0;

    // Place of its objects in the drawing order of their camera.
    virtual int SortingLayer() const { return 0; }  // as SortingLayers has it
    virtual int SortingOrder() const { return 0; }

    // What all enabled casters hit, front-most first: by the depth of their cameras, sorting layer, sorting order, drawing
    // order, and for things of the scene distance.
    static std::vector<PointerHit> CastAll(Vector2 screenPoint);
    // The first of them; without an object when there is nothing.
    static PointerHit CastFirst(Vector2 screenPoint);
    // Whether something in front of it, such as another page, keeps fingers from the middle of a control. What a list has
    // scrolled out of view isn't covered.
    static bool IsCovered(const SceneObject& control);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<RayCaster> s_Class;
};
