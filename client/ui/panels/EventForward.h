#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

// Passes clicks on to another object, its target, which has to take clicks itself: a button, not the label on it. Tutorials use it:
// they cover the screen, but let clicks through to the element that they point at. Clicks within the pause between clicks (see
// DelayLuaFun) are ignored.
class EventForward final : public Behaviour, public PointerClickHandler {
public:
    Ref<SceneObject> Target;
    Callback<void()> SuccessAction;  // after each click that the target has handled

    void OnPointerClick(PointerEvent& event) override;

private:
    static const Class<EventForward> s_Class;

    bool Forward(PointerEvent& event);

    bool m_IsForwarding = false;
};
