#include "client/ui/PointerTrigger.h"

#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"

const Class<PointerTrigger> PointerTrigger::s_Class("PointerTrigger", [](Builder<PointerTrigger>& c) {
    c.Base<Behaviour>();
    c.Field("OnClick", &PointerTrigger::OnClick);
    c.Function("OnPointerClick", &PointerTrigger::OnPointerClick);
});
