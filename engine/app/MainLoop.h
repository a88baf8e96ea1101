#pragma once

// Runs frames. The one place that knows the order of everything that happens in one; see MainLoop.cpp.
namespace MainLoop {

// Once, before anything of the game is made.
void Start();
// Runs one frame with its seventeen phases, or only the first of them while the program is paused. Also calls Shutdown
// after App::AskToQuit.
void RunFrame();
// Quit hooks in creation order, then every object is destroyed with its hooks, then preferences and credentials are saved.
void Shutdown();

bool HasEnded();

}  // namespace MainLoop
