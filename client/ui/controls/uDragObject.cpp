/*
 * Adds each drag event's movement to the local position of a target, which becomes the object's
 * own RectTransform if a drag finds none set.
 */
#include "client/ui/controls/uDragObject.h"

#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

void uDragObject::OnDrag(PointerEvent& event) {
    if (!target)
        target = RectTransform::Of(&GetTransform());
    target->SetLocalPosition(target->LocalPosition() + event.Delta);
}

const Class<uDragObject> uDragObject::s_Class("Motiva.uDragObject", [](Builder<uDragObject>& c) {
    c.Base<Behaviour>();
    c.Saved("target", &uDragObject::target);
});
