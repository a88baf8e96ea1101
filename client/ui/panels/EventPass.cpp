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
    // A child that doesn't take the click hands it back up to here.
    if (m_IsPassing)
        return;
    const Restore passing(m_IsPassing, true);
    ++s_Passes;
    for (const PointerHit& hit : RayCaster::CastAll(event.Position)) {
        if (!hit.Object)
            continue;
        // Of several that lie over each other, each leaves out those that the click has come through.
        if (const auto* const other = hit.Object->GetComponent<EventPass>(); other && other->m_IsPassing)
            continue;
        const auto* const graphic = hit.Object->GetComponent<Graphic>();
        const bool isLast = graphic && graphic->IsRaycastTarget();
        const int passes = s_Passes;
        DelayLuaFun::ClearTime();
        UITools::IsPassedEvent = true;
        SendEventUpwards(hit.Object.Get(), &PointerClickHandler::OnPointerClick, event);
        UITools::IsPassedEvent = false;
        if (isLast || s_Passes != passes)  // another one has handed it on to all that is below
            break;
    }
}

const Class<EventPass> EventPass::s_Class("EventPass", [](Builder<EventPass>& c) { c.Base<Behaviour>(); });
