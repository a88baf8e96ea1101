#pragma once

// Runs frames. The one place that knows the order of everything that happens in one; see MainLoop.cpp.
namespace MainLoop {

// Once, before the first frame: class descriptions, clocks, and what the engine's parts need at start.
void Start();
// One frame with its seventeen phases.
void RunFrame();
// Quit hooks in creation order, then every object is destroyed with its hooks, then preferences are saved.
void Shutdown();

// Asks for the end; it comes in phase 1 of the next frame.
void Quit();
bool IsQuitting();   // from the quit hooks on: look-ups must create no service any more
bool HasEnded();

}  // namespace MainLoop
