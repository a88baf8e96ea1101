#pragma once

#include "engine/math/Color.h"

#include <string>

enum class FogMode : int { Linear = 1, Exponential = 2, ExponentialSquared = 3 };

// Settings of everything that is drawn. All can be read back and act with the next render.
namespace RenderSettings {

inline bool InvertCulling = false;        // front and back faces swap, for mirrored views
inline int PixelLightCount = 4;
inline int ShaderDetailLimit = 1000;      // mirrors need 200
inline int TextureMipLimit = 0;           // this many of the largest sizes of each picture are left out
inline int SampleCount = 0;               // a pixel of the screen; 0 and 1: no smoothing

inline Color AmbientColor{0.212f, 0.227f, 0.259f, 1};
inline bool Fog = false;
inline FogMode FogKind = FogMode::ExponentialSquared;
inline Color FogColor{0.5f, 0.5f, 0.5f, 1};
inline float FogStart = 0, FogEnd = 300;
inline float FogDensity = 0.01f;

}  // namespace RenderSettings

// What the device can do. Answers never need the device itself.
namespace RenderSupport {

int DeviceKind();  // 11 would be a phone's OpenGL ES 3; a desktop has another code
bool ImageEffects();
bool RenderTextures();
bool DepthTextures();
int MaxTextureSize();

}  // namespace RenderSupport
