#include "engine/device/Screen.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/picture/Picture.h"

#include <optional>

namespace Screen {
namespace {

struct Resolution {
    int Width, Height;
};

std::optional<Resolution> s_Resolution;  // none was set: the device's own
std::optional<float> s_Dpi;
bool s_IsFullScreen = true;
bool s_IsNeverSleep = false;

}  // namespace

bool IsPossible(int side) { return side >= 1 && side <= Picture::MaxSize; }

int Width() { return s_Resolution ? s_Resolution->Width : Device::Profile().ScreenWidth; }
int Height() { return s_Resolution ? s_Resolution->Height : Device::Profile().ScreenHeight; }
int RefreshRate() { return Device::Profile().ScreenRefreshRate; }
float Dpi() { return s_Dpi.value_or(Device::Profile().ScreenDpi); }
void SetDpi(float dpi) { s_Dpi = dpi; }

void SetResolution(int width, int height, bool fullScreen) {
    // What can't be drawn would leave the player with a black screen.
    if (!IsPossible(width) || !IsPossible(height))
        return Log::Error("The screen can't have " + ToText(width) + " x " + ToText(height) + " pixels.");
    s_Resolution = Resolution{width, height};
    s_IsFullScreen = fullScreen;
}

bool IsFullScreen() { return s_IsFullScreen; }

void SetNeverSleep(bool on) { s_IsNeverSleep = on; }
bool IsNeverSleep() { return s_IsNeverSleep; }

}  // namespace Screen
