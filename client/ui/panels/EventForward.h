#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

// Takes clicks for something else, as if the player had clicked that: what a lesson points at, from under its cover. None
// goes through within the pause between clicks.
class EventForward final : public Behaviour, public PointerClickHandler {
public:
    Ref<SceneObject> Target;
    Callback<void()> SuccessAction;  // after each click that the target took

    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<EventForward> s_Class;

    bool Forward(PointerEvent& event);

    bool m_IsForwarding = false;
};
