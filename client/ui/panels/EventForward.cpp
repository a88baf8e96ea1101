#include "client/ui/panels/EventForward.h"

#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/base/Restore.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void EventForward::OnPointerClick(PointerEvent& event) {
    // Its target may lead back to it.
    if (!Target || m_IsForwarding || DelayLuaFun::IsInCountDown() || !Forward(event))
        return;
    const Callback<void()> action = SuccessAction;  // it may take itself away
    action();
}

bool EventForward::Forward(PointerEvent& event) {
    const Restore forwarding(m_IsForwarding, true);
    return SendEvent(Target.Get(), &PointerClickHandler::OnPointerClick, event);
}

const Class<EventForward> EventForward::s_Class("EventForward", [](Builder<EventForward>& c) {
    c.Base<Behaviour>();
    c.Saved("Target", &EventForward::Target);
});
