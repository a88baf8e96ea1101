#pragma once

#include "engine/draw/Rendering.h"
#include "engine/math/Color32.h"

#include <functional>

class Camera;
class Material;
class RenderTexture;
class Texture;

// When things are drawn, or put off until somebody looks. Internal to this folder.
namespace Drawing {

bool IsPutOff();

// A frame's drawing begins with the cameras that have a target texture.
void BeginFrame();
void DrawScreen();
// Whether there is a finished picture to show. Reading pixels of the screen after this call draws a new one.
bool TakePicture();
inline Rendering::Counts ScreenCounts;  // of the last DrawScreen

void Render(Camera& camera);
// For other code that fills a render texture. `draw` may be called later, so it has to keep in memory what it needs.
void Fill(RenderTexture* target, std::function<void()> draw);

// The screen's own picture, of the screen's size.
RenderTexture* ScreenPicture();

// Pixels of the active target, as far as it has them: row by row, each with the place of its first pixel in the rectangle
// asked for.
using RowReader = std::function<void(int column, int row, const Color32* pixels, int count)>;
void ReadActive(int x, int y, int width, int height, const RowReader& read);

}  // namespace Drawing
