/*
 * Repeats a click on this object for the other objects under the same position, in the order in
 * which CastAll returns them. The walk ends after the first one whose Graphic is a raycast target;
 * objects without such a graphic get the click and let it go on.
 */
#include "client/scripting/bindings/EventPass.h"

#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/UITools.h"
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
    m_IsPassing = true;
    for (const PointerHit& hit : RayCaster::CastAll(event.Position)) {
        if (!hit.Object || hit.Object.Get() == &GetSceneObject())
            continue;
        const auto* const graphic = hit.Object->GetComponent<Graphic>();
        const bool isLast = graphic && graphic->IsRaycastTarget();
        // The handler of an earlier hit may have started the shared pause, which would make the
        // next one ignore this click.
        DelayLuaFun::ClearTime();
        UITools::IsPassedEvent = true;
        SendEventUpwards(hit.Object.Get(), &PointerClickHandler::OnPointerClick, event);
        UITools::IsPassedEvent = false;
        if (isLast)
            break;
    }
    m_IsPassing = false;
}

const Class<EventPass> EventPass::s_Class("EventPass", [](Builder<EventPass>& c) { c.Base<Behaviour>(); });
