#include "engine/draw/RenderSettings.h"

#include "engine/object/Class.h"

// A desktop's core profile. Callers that ask for 11 choose short picture formats, which bring nothing here.
int RenderSupport::DeviceKind() { return 17; }
bool RenderSupport::ImageEffects() { return true; }
bool RenderSupport::RenderTextures() { return true; }
bool RenderSupport::DepthTextures() { return true; }

static const Class<FogMode> s_FogMode("FogMode");

static const Class<LightMapMode> s_LightMapMode("LightMapMode");

const Class<RenderSettings> RenderSettings::s_Class("RenderSettings", [](Builder<RenderSettings>& c) {
    c.Variable("AmbientColor", &RenderSettings::AmbientColor);  // the light that comes from everywhere
    c.Variable("Fog", &RenderSettings::Fog);                    // over all that is solid, in every scene, until it is switched off
    c.Variable("FogKind", &RenderSettings::FogKind);            // ExponentialSquared at first
    c.Variable("FogColor", &RenderSettings::FogColor);
    c.Variable("FogStart", &RenderSettings::FogStart);      // the distance from the camera at which linear fog begins
    c.Variable("FogEnd", &RenderSettings::FogEnd);          // the distance from the camera at which linear fog hides everything
    c.Variable("FogDensity", &RenderSettings::FogDensity);  // of exponential fog: 0.01 for wide country, 0.1 for a room
    c.Variable("PixelLightCount", &RenderSettings::PixelLightCount);
    c.Variable("SampleCount", &RenderSettings::SampleCount);
    c.Variable("TextureMipLimit", &RenderSettings::TextureMipLimit);
});
