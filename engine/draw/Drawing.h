#pragma once

#include "engine/draw/Rendering.h"
#include "engine/math/Color32.h"

#include <functional>

class Camera;
class Material;
class RenderTexture;
class Texture;

// Draws things at once or puts that off until somebody looks: see Rendering.h. Internal to this folder.
namespace Drawing {

bool IsPutOff();

// Begins a frame's drawing with the cameras that have a target texture, or puts these off.
void BeginFrame();
void DrawScreen();
// Whether there is a finished picture to show. Reading pixels of the screen after this call draws a new one.
bool TakePicture();
inline Rendering::Counts ScreenCounts;  // of the last DrawScreen

void Render(Camera& camera);
// For code other than cameras that draws into a render texture: calls `draw` at once or, while drawing is put off, when somebody
// looks. By then, objects that `draw` uses may have been destroyed, except for the target. With a null target (the screen), Fill
// does nothing while drawing is put off.
void Fill(RenderTexture* target, std::function<void()> draw);

// The screen's own picture, of the screen's size.
RenderTexture* ScreenPicture();

// Reads a rectangle of the active render texture or, without one, of the screen. Calls `read` for each row of pixels, with
// the place of the row's first pixel in that rectangle. What lies outside the texture is left out.
using RowReader = std::function<void(int column, int row, const Color32* pixels, int count)>;
void ReadActive(int x, int y, int width, int height, const RowReader& read);

}  // namespace Drawing
