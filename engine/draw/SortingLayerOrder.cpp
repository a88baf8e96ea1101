/*
 * Registers the asset class with one needed field, its list of names.
 */
#include "engine/draw/SortingLayerOrder.h"

#include "engine/object/Class.h"

const Class<SortingLayerOrder> SortingLayerOrder::s_Class("SortingLayerOrder", [](Builder<SortingLayerOrder>& c) {
    c.Base<Asset>();
    c.Needed("Names", &SortingLayerOrder::m_Names);
});
