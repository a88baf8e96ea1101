/*
 * Registers the class with BlockingGraphic as its base, adding no fields.
 */
#include "client/ui/controls/NoDrawBlock.h"

#include "engine/object/Class.h"

const Class<NoDrawBlock> NoDrawBlock::s_Class("NoDrawBlock", [](Builder<NoDrawBlock>& c) { c.Base<BlockingGraphic>(); });
