#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"

// Lies over other elements without taking their clicks: passes each click on to all that is below it, down to the first Graphic that
// can be touched. The pause between clicks (see DelayLuaFun) doesn't hold up such a click. Graphics on children of its own object need
// RaycastTarget = false: otherwise, clicks on them aren't passed on.
class EventPass final : public Behaviour, public PointerClickHandler {
public:
    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<EventPass> s_Class;

    static inline int s_Passes = 0;  // how many clicks all EventPass components have passed on
    bool m_IsPassing = false;
};
