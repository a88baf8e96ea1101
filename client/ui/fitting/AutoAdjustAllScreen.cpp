/*
 * Registers the component, with Align as its one saved field, and the enum that Align's values
 * come from.
 */
#include "client/ui/fitting/AutoAdjustAllScreen.h"

#include "engine/object/Class.h"

const Class<AutoAdjustAllScreen> AutoAdjustAllScreen::s_Class("AutoAdjustAllScreen", [](Builder<AutoAdjustAllScreen>& c) {
    c.Base<Behaviour>();
    c.Saved("Align", &AutoAdjustAllScreen::Align);
});
const Class<AllScreenAlignment> s_AlignmentClass("AllScreenAlignment");
