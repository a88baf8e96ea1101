#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Marks the choice of what to sell in the bag's layouts. It does nothing by itself.
class BackPackItemSaleSelect final : public Behaviour {
private:
    static const Class<BackPackItemSaleSelect> s_Class;
};
