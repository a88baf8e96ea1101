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

static const Class<LightMapMode> s_LightMapMode("LightmapsMode", [](Builder<LightMapMode>& c) {
    c.Value("NonDirectional", LightMapMode::NonDirectional);
    c.Value("CombinedDirectional", LightMapMode::CombinedDirectional);
});

const Class<RenderSettings> RenderSettings::s_Class("RenderSettings", [](Builder<RenderSettings>& c) {
    c.Variable("ambientLight", &RenderSettings::AmbientColor);
    c.Variable("fog", &RenderSettings::Fog);
    c.Variable("fogMode", &RenderSettings::FogKind);
    c.Variable("fogColor", &RenderSettings::FogColor);
    c.Variable("fogStartDistance", &RenderSettings::FogStart);
    c.Variable("fogEndDistance", &RenderSettings::FogEnd);
    c.Variable("fogDensity", &RenderSettings::FogDensity);
    c.Variable("pixelLightCount", &RenderSettings::PixelLightCount);
    c.Variable("antiAliasing", &RenderSettings::SampleCount);
    c.Variable("masterTextureLimit", &RenderSettings::TextureMipLimit);
});
