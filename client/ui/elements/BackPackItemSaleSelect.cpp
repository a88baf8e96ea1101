#include "client/ui/elements/BackPackItemSaleSelect.h"

const Class<BackPackItemSaleSelect> BackPackItemSaleSelect::s_Class(
    "BackPackItemSaleSelect", [](Builder<BackPackItemSaleSelect>& c) { c.Base<Behaviour>(); });
