#pragma once

#include "engine/draw/Rendering.h"

#include <memory>
#include <string>

// The window on a desktop: shows the finished pictures and takes mouse, fingers and keys. It has the size of the screen
// if the display is large enough; when the player resizes it, the screen gets the size of the window. While it is
// minimised, the game is paused, as it is in the background of a phone.
class GameWindow final : public Rendering::Window {
public:
    explicit GameWindow(const std::string& title);  // throws std::runtime_error when there can be none
    ~GameWindow() override;

    // What the game is called, once it is known. Does nothing without a window.
    static void SetTitle(const std::string& title);

    // Phase 1 of a frame: what the player and the system did since the last one. Does nothing without a window.
    static void TakeEvents();

    void MakeCurrent() override;
    int Width() const override;
    int Height() const override;
    void Present() override;

private:
    struct Platform;
    std::unique_ptr<Platform> m_Platform;
};
