#include "engine/draw/RenderSettings.h"

#include "engine/picture/Picture.h"

// A desktop's core profile. Callers that ask for 11 choose short picture formats, which bring nothing here.
int RenderSupport::DeviceKind() { return 17; }
bool RenderSupport::ImageEffects() { return true; }
bool RenderSupport::RenderTextures() { return true; }
bool RenderSupport::DepthTextures() { return true; }
int RenderSupport::MaxTextureSize() { return Picture::MaxSize; }

// Ours are the device's own already: depth from -1 to 1, and textures are filled from the bottom up like the screen.
Matrix RenderSupport::DeviceProjection(const Matrix& projection, bool) { return projection; }

static const Class<FogMode> s_FogMode("FogMode", [](Builder<FogMode>& c) {
    c.Value("Linear", FogMode::Linear);
    c.Value("Exponential", FogMode::Exponential);
    c.Value("ExponentialSquared", FogMode::ExponentialSquared);
});

static const Class<LightMapMode> s_LightMapMode("LightMapMode", [](Builder<LightMapMode>& c) {
    c.Value("NonDirectional", LightMapMode::NonDirectional);
    c.Value("CombinedDirectional", LightMapMode::CombinedDirectional);
});

const Class<RenderSettings> RenderSettings::s_Class("RenderSettings", [](Builder<RenderSettings>& c) {
    c.Variable("AmbientColor", &RenderSettings::AmbientColor);
    c.Variable("Fog", &RenderSettings::Fog);
    c.Variable("FogKind", &RenderSettings::FogKind);
    c.Variable("FogColor", &RenderSettings::FogColor);
    c.Variable("FogStart", &RenderSettings::FogStart);
    c.Variable("FogEnd", &RenderSettings::FogEnd);
    c.Variable("FogDensity", &RenderSettings::FogDensity);
    c.Variable("PixelLightCount", &RenderSettings::PixelLightCount);
    c.Variable("SampleCount", &RenderSettings::SampleCount);
    c.Variable("TextureMipLimit", &RenderSettings::TextureMipLimit);
});
