#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

// Reports clicks on an element that is no button. Only works where the element or a child of it has a graphic with RaycastTarget, such as
// an Image.
class PointerTrigger final : public Behaviour, public PointerClickHandler {
public:
    Event<> OnClick;

    void OnPointerClick(PointerEvent& event) override { OnClick(); }

private:
    static const Class<PointerTrigger> s_Class;
};
