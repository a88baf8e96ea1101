#include "engine/draw/LensFlareLayer.h"

const Class<LensFlareLayer> LensFlareLayer::s_Class("FlareLayer", [](Builder<LensFlareLayer>& c) { c.Base<Behaviour>(); });
