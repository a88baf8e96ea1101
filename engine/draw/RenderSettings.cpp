#include "engine/draw/RenderSettings.h"

#include "engine/picture/Picture.h"

// A desktop's core profile. Callers that ask for 11 choose short picture formats, which bring nothing here.
int RenderSupport::DeviceKind() { return 17; }
bool RenderSupport::ImageEffects() { return true; }
bool RenderSupport::RenderTextures() { return true; }
bool RenderSupport::DepthTextures() { return true; }
int RenderSupport::MaxTextureSize() { return Picture::MaxSize; }
