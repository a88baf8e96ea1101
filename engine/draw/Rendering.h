#pragma once

#include <cstddef>
#include <string>

// Drawing as a whole: the frame's picture, the window it goes to, and whether anybody looks.
//
// With a window, every frame is drawn. Without one, nothing is until somebody looks: at pixels that are read back, or at
// a picture that is saved. What cameras and passes should have drawn into render textures until then is made up for. Only
// a camera that is told to draw does so at once, or it would show another moment; one that is told in every frame waits too.
namespace Rendering {

// Phase 15 of a frame: cameras with a target texture, then those of the screen, then overlays.
void DrawFrame();
// After phase 16, which may still read it, the picture goes to the window.
void ShowFrame();

// The window that finished pictures go to. Whoever opens it gives it here, before anything is drawn, and takes it back
// before it closes.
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
void SetWindow(Window* window);  // none: it closes, and with it ends all drawing
Window* GetWindow();

// The screen as PNG: the last finished picture.
void SavePicture(const std::string& file);
// That of a frame to come, by its number. Until the last of them, render textures are drawn as they come, so that one which
// is drawn only once holds what there was to see then.
void SavePictureOf(int frame, std::string file);

// Prepares the graphics device for what has been loaded and was never in view, some of it in each call, so that it needn't do
// that in the frame in which all of it comes into view. For the frames of a loading screen. False once nothing is left.
bool DrawAhead();

// Whether there is a window, or a picture to come that will be saved.
bool IsWatched();

// Of the last picture of the screen, for measurements and tests.
struct Counts {
    int DrawCalls = 0, Triangles = 0, CameraRenders = 0;
    std::size_t SentBytes = 0;  // of canvases and effects, as far as they had changed
};
const Counts& LastCounts();

}  // namespace Rendering
