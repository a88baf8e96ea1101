/*
 * Answers how large the screen is by working it out at each call: a size that was set comes first,
 * then the device profile. The state is a few values in this file without a lock, and no result is
 * kept, so a change shows at the next call. Resize stores the new size before it calls the
 * function from OnResized, which can then lower it with SetResolution.
 */
#include "engine/device/Screen.h"

#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/picture/Picture.h"

#include <SDL_video.h>

#include <algorithm>
#include <optional>

namespace Screen {
namespace {

struct Resolution {
    int Width, Height;
};

std::optional<Resolution> s_Resolution;  // no value: the device's own
bool s_IsSideways = false;
std::optional<float> s_Dpi;
void (*s_OnResized)() = nullptr;

Resolution Current() {
    if (s_Resolution)
        return *s_Resolution;
    const DeviceProfile& device = Device::Profile();
    // A profile of 1080 x 2400 becomes 2400 x 1080; one that is already wide stays as it is.
    if (s_IsSideways && device.Type == "Handheld")
        return {std::max(device.ScreenWidth, device.ScreenHeight), std::min(device.ScreenWidth, device.ScreenHeight)};
    return {device.ScreenWidth, device.ScreenHeight};
}

}  // namespace

bool IsPossible(int side) { return side >= 1 && side <= Picture::MaxSize; }

void KeepSideways() { s_IsSideways = true; }

int Width() { return Current().Width; }
int Height() { return Current().Height; }
int RefreshRate() { return Device::Profile().ScreenRefreshRate; }
float Dpi() { return s_Dpi.value_or(Device::Profile().ScreenDpi); }
void SetDpi(float dpi) { s_Dpi = dpi; }

void SetResolution(int width, int height) {
    // What can't be drawn would leave the player with a black screen.
    if (!IsPossible(width) || !IsPossible(height))
        return Log::Error("The screen can't have " + ToText(width) + " x " + ToText(height) + " pixels.");
    s_Resolution = Resolution{width, height};
}

void Resize(int width, int height) {
    SetResolution(width, height);
    if (s_OnResized)
        s_OnResized();
}

void OnResized(void (*choose)()) { s_OnResized = choose; }

void SetNeverSleep(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

}  // namespace Screen
