#include "client/ui/panels/EventPass.h"

#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/UITools.h"
#include "engine/base/Restore.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"

void EventPass::OnPointerClick(PointerEvent& event) {
    // SendEventUpwards, below, leads back to here when it starts at a child of this object that doesn't handle clicks.
    if (m_IsPassing)
        return;
    const Restore passing(m_IsPassing, true);
    ++s_Passes;
    for (const PointerHit& hit : RayCaster::CastAll(event.Position)) {
        if (!hit.Object)
            continue;
        // Of several EventPass that lie over each other, each one skips those that the click has already come through.
        if (const auto* const other = hit.Object->GetComponent<EventPass>(); other && other->m_IsPassing)
            continue;
        const auto* const graphic = hit.Object->GetComponent<Graphic>();
        const bool isLast = graphic && graphic->IsRaycastTarget();
        const int passes = s_Passes;
        DelayLuaFun::ClearTime();
        UITools::IsPassedEvent = true;
        SendEventUpwards(hit.Object.Get(), &PointerClickHandler::OnPointerClick, event);
        UITools::IsPassedEvent = false;
        if (isLast || s_Passes != passes)  // another EventPass has passed the click on to all the rest
            break;
    }
}

const Class<EventPass> EventPass::s_Class("EventPass", [](Builder<EventPass>& c) { c.Base<Behaviour>(); });
