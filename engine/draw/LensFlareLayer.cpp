/*
 * Registers the component as a Behaviour without fields of its own.
 */
#include "engine/draw/LensFlareLayer.h"

#include "engine/object/Class.h"

const Class<LensFlareLayer> LensFlareLayer::s_Class("LensFlareLayer", [](Builder<LensFlareLayer>& c) { c.Base<Behaviour>(); });
