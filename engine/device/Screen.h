#pragma once

// The screen in pixels. May change at run time.
namespace Screen {

// On phones, turns the picture to landscape format: Width returns the longer side of the device profile's screen. Sizes from
// SetResolution and Resize stay as they are.
void KeepSideways();

int Width();
int Height();
int RefreshRate();
float Dpi();  // 0: unknown
void SetDpi(float dpi);

// Whether a screen can be so many pixels wide or high.
bool IsPossible(int side);
// Width and Height return the new size from now on. A size that isn't possible is logged and ignored.
void SetResolution(int width, int height);
// To be called when the device's own screen has another size: a window was resized, or a phone unfolded. Replaces what
// SetResolution has set.
void Resize(int width, int height);
// Sets what Resize calls: a function that can choose to draw fewer pixels than the screen has.
void OnResized(void (*choose)());

// Whether the screen stays on while nobody touches it.
void SetNeverSleep(bool on);

}  // namespace Screen
