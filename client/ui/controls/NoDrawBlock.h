#pragma once

#include "engine/ui/BlockingGraphic.h"

// Draws nothing, and still keeps fingers off what lies behind it: a BlockingGraphic under the name that scripts know.
class NoDrawBlock final : public BlockingGraphic {
    static const Class<NoDrawBlock> s_Class;
};
