#pragma once

// Runs frames. MainLoop.cpp has the order of a frame's phases. Within a phase, updates are sorted by the FrameOrder or LateOrder of their
// component's class.
namespace MainLoop {

// Has to be called once, before the first object is created: describes all classes.
void Start();
// Runs one frame with its seventeen phases, or only the first of them while the program is paused. Also calls Shutdown
// after App::AskToQuit.
void RunFrame();
// Calls OnAppQuit of all active components in the order of their creation, destroys all scene objects, which calls OnDisabled and
// OnDestroyed, and saves preferences and credentials.
void Shutdown();

bool HasEnded();

}  // namespace MainLoop
