#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

// Reports clicks on an element that is no button.
class PointerTrigger final : public Behaviour, public PointerClickHandler {
public:
    Event<> OnClick;

    void OnPointerClick(PointerEvent& event) override { OnClick(); }

private:
    static const Class<PointerTrigger> s_Class;
};
