/*
 * Passes a loading panel's frame and disable events on to script by the panel's name, keeping no
 * state itself.
 */
#include "client/ui/boxes/UI_Loading_Update.h"

#include "client/scripting/Util.h"
#include "engine/object/Class.h"

void UI_Loading_Update::OnFrame() { Util::CallMethod(Name(), "Update"); }
void UI_Loading_Update::OnDisabled() { Util::CallMethod(Name(), "Close"); }

const Class<UI_Loading_Update> UI_Loading_Update::s_Class("UI_Loading_Update", [](Builder<UI_Loading_Update>& c) { c.Base<Behaviour>(); });
