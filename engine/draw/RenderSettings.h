#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"

template <class T> class Class;

enum class FogMode : int { Linear = 1, Exponential = 2, ExponentialSquared = 3 };
// How baked light was stored. Content files may have this value; nothing is drawn with it.
enum class LightMapMode : int { NonDirectional = 0, CombinedDirectional = 1 };

// Settings of everything that is drawn. All can be read back; new values act with the next render.
class RenderSettings {
public:
    static inline bool InvertCulling = false;      // front and back faces swap, for mirrored views
    static inline int ShaderDetailLimit = 1000;    // below 200, Mirror components do nothing
    static inline int PixelLightCount = 4;         // has no effect, as only one light shines on each layer
    static inline int TextureMipLimit = 0;         // how many of the largest sizes of mip-mapped pictures are left out, up to 4
    static inline int SampleCount = 0;             // samples for each pixel of the screen, to smooth edges; 0 and 1: none

    static inline Color AmbientColor{0.212f, 0.227f, 0.259f, 1};
    static inline bool Fog = false;
    static inline FogMode FogKind = FogMode::ExponentialSquared;
    static inline Color FogColor{0.5f, 0.5f, 0.5f, 1};
    static inline float FogStart = 0, FogEnd = 300;
    static inline float FogDensity = 0.01f;

private:
    static const Class<RenderSettings> s_Class;
};

// What the device can do. Answers never need the device itself.
namespace RenderSupport {

int DeviceKind();
constexpr int OpenGles3 = 11;  // the kind of phones; a desktop has another one
bool ImageEffects();
bool RenderTextures();
bool DepthTextures();

}  // namespace RenderSupport
