#include "client/ui/panels/EventForward.h"

#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/base/Restore.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void EventForward::OnPointerClick(PointerEvent& event) {
    // The target may forward the click back to this component, which would never end.
    if (!Target || m_IsForwarding || DelayLuaFun::IsInCountDown() || !Forward(event))
        return;
    const Callback<void()> action = SuccessAction;  // copied: it may clear SuccessAction while it runs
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
