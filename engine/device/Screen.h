#pragma once

// The screen in pixels. May change at run time.
namespace Screen {

// For games that are held so: a phone turns their picture, and its longer side is the width however the player holds it.
void KeepSideways();

int Width();
int Height();
int RefreshRate();
float Dpi();  // 0: unknown
void SetDpi(float dpi);

// Whether a screen can be so many pixels wide or high.
bool IsPossible(int side);
// The next reads show the new size. One that isn't possible changes nothing but the log.
void SetResolution(int width, int height);
// The device's own screen has another size: a window was pulled larger, or a phone unfolded. Takes the place of what was set.
void Resize(int width, int height);
// For the one who chooses how many of the screen's own pixels are drawn.
void OnResized(void (*choose)());

// Whether it stays bright while nobody touches it.
void SetNeverSleep(bool on);

}  // namespace Screen
