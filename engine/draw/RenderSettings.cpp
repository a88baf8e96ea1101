#include "engine/draw/RenderSettings.h"

#include "engine/object/Class.h"

// The number of a desktop's core profile. With OpenGles3, callers would choose formats with fewer bits for render textures,
// which save nothing here.
int RenderSupport::DeviceKind() { return 17; }
bool RenderSupport::ImageEffects() { return true; }
bool RenderSupport::RenderTextures() { return true; }
bool RenderSupport::DepthTextures() { return true; }

static const Class<FogMode> s_FogMode("FogMode");

static const Class<LightMapMode> s_LightMapMode("LightMapMode");

const Class<RenderSettings> RenderSettings::s_Class("RenderSettings", [](Builder<RenderSettings>& c) {
    c.Variable("AmbientColor", &RenderSettings::AmbientColor);  // the light that comes from everywhere
    // Whether models and water fade into FogColor with their distance from the camera. Holds in every scene until it is set again.
    c.Variable("Fog", &RenderSettings::Fog);
    c.Variable("FogKind", &RenderSettings::FogKind);            // ExponentialSquared at first
    c.Variable("FogColor", &RenderSettings::FogColor);
    c.Variable("FogStart", &RenderSettings::FogStart);      // the distance from the camera at which linear fog begins
    c.Variable("FogEnd", &RenderSettings::FogEnd);          // the distance from the camera at which linear fog hides everything
    c.Variable("FogDensity", &RenderSettings::FogDensity);  // of exponential fog: 0.01 for wide country, 0.1 for a room
    c.Variable("PixelLightCount", &RenderSettings::PixelLightCount);
    c.Variable("SampleCount", &RenderSettings::SampleCount);
    c.Variable("TextureMipLimit", &RenderSettings::TextureMipLimit);
});
