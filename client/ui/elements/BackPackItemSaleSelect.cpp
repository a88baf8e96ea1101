/*
 * Registers the marker as a plain Behaviour, without fields or functions for scripts.
 */
#include "client/ui/elements/BackPackItemSaleSelect.h"

#include "engine/object/Class.h"

const Class<BackPackItemSaleSelect> BackPackItemSaleSelect::s_Class("BackPackItemSaleSelect", [](Builder<BackPackItemSaleSelect>& c) {
    c.Base<Behaviour>();
});
