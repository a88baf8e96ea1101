#pragma once

// Requests to quit or to pause the running program. Any thread and signal handlers may call these. The main loop checks for
// requests at the start of each frame, and calls the quit and pause hooks of the components.
namespace App {

void AskToQuit();
bool IsQuitAsked();
// Makes SIGINT and SIGTERM call AskToQuit. The same signal a second time ends the program at once.
void QuitOnSignals();

void SetPaused(bool paused);
bool IsPaused();
// Makes the main loop act as if the program had been left for so many seconds and had just come back: it moves the calendar
// and Clock::SinceStart forward, and calls the pause hooks.
void PauseFor(double seconds);
double TakePause();  // for the main loop: returns the seconds of PauseFor once, else 0

// True from the quit hooks on. Then, code that looks up a service must not create it any more. The main loop calls BeginQuitting.
bool IsQuitting();
void BeginQuitting();

}  // namespace App
