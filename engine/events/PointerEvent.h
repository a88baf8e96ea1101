#pragma once

#include "engine/input/Pointers.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <memory>

class Camera;
class SceneObject;

// What every handler of user-interface events gets.
struct UiEvent {
    // Set by a handler of OnUpdateSelected or OnCancel that has used the keys: then they do nothing else. In other
    // events it has no effect.
    bool IsUsed = false;

private:
    static const Class<UiEvent> s_Class;
};

// What one pointer does: a finger, a mouse button that is held, or the mouse alone. The same record goes through press, drag and
// release: so a handler can change DraggedObject, or clear IsEligibleForClick, for the rest of the press.
//
// Made with std::make_shared, since scripts may hold it.
struct PointerEvent : UiEvent, std::enable_shared_from_this<PointerEvent> {
    int PointerId = 0;                // a finger's number, from 0. The left mouse button counts as a finger, the others are below 0
    PointerButton Button = PointerButton::Left;  // Left for fingers
    Vector2 Position;                 // in pixels from the bottom left of the screen
    Vector2 Delta;                    // movement since the last frame; after a press in this frame, since the press
    Vector2 ScrollDelta;              // steps of the mouse wheel: x to the right, y up. 0 except in OnScroll

    Vector2 PressPosition;            // where the press began, in pixels from the bottom left of the screen
    Ref<Camera> PressCamera;          // the camera that showed the pressed object; nothing for overlays
    Ref<SceneObject> PressedObject;   // the object that takes the press; nothing without a press
    Ref<SceneObject> DraggedObject;   // gets the drag events of this press; set before the pointer has moved far enough for a drag
    bool IsDragging = false;          // moved far enough for a drag, even if no object takes it; also true for a canceled press
    bool IsEligibleForClick = false;  // a handler may clear it: then the release makes no click

private:
    static const Class<PointerEvent> s_Class;
};

enum class MoveDirection : int { Left = 0, Up = 1, Right = 2, Down = 3 };

// A step from the selected control to one beside it.
struct MoveEvent : UiEvent {
    MoveDirection Direction = MoveDirection::Left;

private:
    static const Class<MoveEvent> s_Class;
};
