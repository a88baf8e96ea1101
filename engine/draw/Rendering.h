#pragma once

#include <string>

// Drawing as a whole: the frame's picture, the window it goes to, and whether anybody wants one.
namespace Rendering {

// Phase 15 of a frame: cameras with a target texture, then those of the screen, then overlays. Does nothing in a run
// without a window until something asks for a picture.
void DrawFrame();

// The window that finished pictures go to. Whoever opens it gives it here, before the first frame, and keeps it.
class Window {
public:
    virtual ~Window() = default;
    // Makes the window's OpenGL ES 3 context current on this thread.
    virtual void MakeCurrent() = 0;
    // Shows what was drawn into the context's own framebuffer, which has the size of Screen::Width() x Height().
    virtual void Present() = 0;
};
void SetWindow(Window* window);  // none: it is closed

// From now on every frame is drawn. For runs without a window that are going to need a picture.
void Want();
bool IsWanted();

// The last finished picture of the screen as PNG. Draws one first when there is none.
void SavePicture(const std::string& path);

// Of the last frame, for measurements and tests.
struct Counts {
    int DrawCalls = 0, Triangles = 0, CameraRenders = 0;
};
const Counts& LastCounts();

}  // namespace Rendering
