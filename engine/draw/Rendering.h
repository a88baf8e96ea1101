#pragma once

#include <cstddef>
#include <string>

// Drawing as a whole: the frame's picture, the window it goes to, and whether anybody looks.
//
// With a window, every frame is drawn. Without one, drawing is put off until somebody looks: until pixels are read back, or a
// picture is saved. Cameras and passes then draw what they should have drawn into render textures before. Only Camera::Render
// draws at once, since later the scene would look different; a camera for which it is called in every frame waits, too.
namespace Rendering {

// Phase 15 of a frame: cameras with a target texture, then those of the screen, then overlays.
void DrawFrame();
// Shows the frame's picture in the window. Called at the end of phase 16, in which routines may still read the picture.
void ShowFrame();

// The window that shows finished pictures. Code that opens one calls SetWindow before anything is drawn, and
// SetWindow(nullptr) before the window closes.
class Window {
public:
    virtual ~Window() = default;
    // Makes the window's OpenGL ES 3 context current on this thread.
    virtual void MakeCurrent() = 0;
    // Shows what was drawn into the context's own framebuffer. That has its own size in pixels: finished pictures, which have
    // the size of Screen, are fitted to it.
    virtual void Present() = 0;
    virtual int Width() const = 0;
    virtual int Height() const = 0;
};
void SetWindow(Window* window);  // null: the window closes, and nothing can be drawn any more
Window* GetWindow();

// Saves the screen's picture as PNG, and draws it first if need be.
void SavePicture(const std::string& file);
// Saves the picture of a later frame, by its number. Until the last one is saved, drawing into render textures isn't
// put off: so those that are drawn only once show the scene of that moment.
void SavePictureOf(int frame, std::string file);

// Prepares the graphics device for renderers that were never in view, some of them in each call, so that the frame in which all
// of them come into view takes less time. For the frames of a loading screen. False once nothing is left, or if nothing is drawn
// anyway.
bool DrawAhead();

// Whether there is a window, or a picture to come that will be saved.
bool IsWatched();

// Of the last picture of the screen, for measurements and tests.
struct Counts {
    int DrawCalls = 0, Triangles = 0, CameraRenders = 0;
    std::size_t SentBytes = 0;  // vertices and indices: of canvases those that had changed, of sprites and effects all
};
const Counts& LastCounts();

}  // namespace Rendering
