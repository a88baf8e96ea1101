#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// A marker in the bag's layouts, for the part where players choose what to sell. It does nothing by itself.
class BackPackItemSaleSelect final : public Behaviour {
private:
    static const Class<BackPackItemSaleSelect> s_Class;
};
