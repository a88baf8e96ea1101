/*
 * Registers the class as a Behaviour and ties its two sprite fields to saved names.
 */
#include "client/ui/panels/UIButtonHelper.h"

#include "engine/object/Class.h"

const Class<UIButtonHelper> UIButtonHelper::s_Class("UIButtonHelper", [](Builder<UIButtonHelper>& c) {
    c.Base<Behaviour>();
    c.Saved("normal", &UIButtonHelper::normal);
    c.Saved("gray", &UIButtonHelper::gray);
});
