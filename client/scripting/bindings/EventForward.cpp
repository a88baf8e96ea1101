/*
 * Hands a click on this object to Target unless the shared pause between clicks is on, and calls
 * SuccessAction only if SendEvent returns true. An empty Target or a running pause drops the click
 * without calling anything.
 */
#include "client/scripting/bindings/EventForward.h"

#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void EventForward::OnPointerClick(PointerEvent& event) {
    if (!Target || DelayLuaFun::IsInCountDown())
        return;
    if (!SendEvent(Target.Get(), &PointerClickHandler::OnPointerClick, event))
        return;
    const Callback<void()> action = SuccessAction;  // it may take itself away
    action();
}

const Class<EventForward> EventForward::s_Class("EventForward", [](Builder<EventForward>& c) {
    c.Base<Behaviour>();
    c.Saved("Target", &EventForward::Target);
});
