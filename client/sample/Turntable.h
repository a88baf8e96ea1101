#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

// A drag turns a thing, a tap is told. Stands on the thing itself, beside a collider, or on a picture of it.
class Turntable : public Behaviour, public DragHandler, public PointerClickHandler {
public:
    Event<Turntable*> Tapped;

    void OnDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<Turntable> s_Class;

    Ref<Transform> m_Thing;  // none: its own
};
