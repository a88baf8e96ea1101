#pragma once

#include "engine/draw/Rendering.h"

#include <memory>
#include <string>

// The window on a desktop: shows the finished pictures and takes mouse, fingers and keys. It opens with the size that
// Screen has, or smaller if the display has no room for that. When the player resizes the window, Screen gets the window's
// size. While the window is minimised, the game is paused, as it is in the background of a phone.
class GameWindow final : public Rendering::Window {
public:
    explicit GameWindow(const std::string& title);  // throws std::runtime_error when no window can be opened
    ~GameWindow() override;

    // Shows the game's name, once that is known. Does nothing without a window.
    static void SetTitle(const std::string& title);

    // Phase 1 of a frame: passes the window's events since the last frame on to InputFeed, Screen and App. Does nothing
    // without a window.
    static void TakeEvents();

    void MakeCurrent() override;
    int Width() const override;
    int Height() const override;
    void Present() override;

private:
    struct Platform;
    std::unique_ptr<Platform> m_Platform;
};
