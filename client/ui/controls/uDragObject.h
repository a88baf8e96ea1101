#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"

class RectTransform;
template <class T> class Class;

// Lets the player drag a rectangle about. The rectangle moves by one unit for each pixel that the finger moves, however
// large a unit is on the screen.
class uDragObject final : public Behaviour, public DragHandler {
public:
    Ref<RectTransform> target;  // none: its own

    void OnDrag(PointerEvent& event) override;

private:
    static const Class<uDragObject> s_Class;
};
