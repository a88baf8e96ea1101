#pragma once

// Runs frames. The one place that knows the order of everything that happens in one; see MainLoop.cpp.
namespace MainLoop {

// Once, before anything of the game is made.
void Start();
// One frame with its seventeen phases; only the first while the program is paused. A quit that was asked for
// (App::AskToQuit) comes here too.
void RunFrame();
// Quit hooks in creation order, then every object is destroyed with its hooks, then preferences are saved.
void Shutdown();

bool HasEnded();

}  // namespace MainLoop
