#include "engine/draw/LensFlareLayer.h"

const Class<LensFlareLayer> LensFlareLayer::s_Class("LensFlareLayer", [](Builder<LensFlareLayer>& c) { c.Base<Behaviour>(); });
