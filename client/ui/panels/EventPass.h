#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"

// Lies over other things without taking their clicks: each one goes on to what is below, down to the first element that
// takes clicks. The pause between clicks holds none of them up.
class EventPass final : public Behaviour, public PointerClickHandler {
public:
    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<EventPass> s_Class;

    static inline int s_Passes = 0;  // of clicks, by all of them
    bool m_IsPassing = false;
};
