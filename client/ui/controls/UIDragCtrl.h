#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptValue.h"

#include <cstdint>
#include <optional>

class Camera;
class RectTransform;
class Transform;
template <class T> class Class;

// An element that the player drags into the scene. It follows the finger, and scripts are told what lies under the finger: an object
// with a collider in the scene, or one with a 2D collider in the user interface.
class UIDragCtrl final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    std::uint32_t SweepLayer = 0;  // a mask of the layers in which objects are found; 0: nothing is found
    Ref<RectTransform> Viewport;   // the element moves in this rectangle's units; unless set, in those of the whole user interface
    bool UseUICamera = false;      // true: finds 2D colliders of the user interface; false: colliders of the scene
    Vector2 BeginPosition;         // where the element was when the drag began: the finger's way is added to this

    ScriptValue FstParam;  // the first argument of OnDragBegin, OnSweepObject and OnDragEnd
    Callback<void(ScriptValue)> OnDragBegin;
    Callback<void(ScriptValue, Transform*)> OnSweepObject;  // something else is under the finger now, or nothing any more
    Callback<void(ScriptValue)> OnDragEnd;

    Camera* RayCamera() const;  // the camera that finds what is under the finger; may be nothing

    void OnCreated() override;
    void OnDisabled() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    static const Class<UIDragCtrl> s_Class;

    // Whether no other finger drags the element already: second fingers are ignored.
    bool IsFirst(const PointerEvent& event) const;
    void FindViewport();
    std::optional<Vector2> PlaceOf(const PointerEvent& event, Vector2 onScreen) const;
    Transform* Sweep(Vector2 screenPoint) const;

    std::optional<int> m_Finger;
    Vector2 PressOffset;  // where the finger was when the drag began, in the space of Viewport
    Ref<Transform> SweptObject;
};
