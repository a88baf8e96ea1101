#pragma once

// Requests to quit or to pause the running program. Any thread and signal handlers may call these. The main loop looks
// once a frame, in phase 1, and calls the hooks of the components.
namespace App {

void AskToQuit();
bool IsQuitAsked();
// Makes SIGINT and SIGTERM call AskToQuit. The same signal a second time ends the program at once.
void QuitOnSignals();

void SetPaused(bool paused);
bool IsPaused();
// Makes the main loop act as if the program had been left for so many seconds and had just come back: the calendar goes
// on, and the pause hooks run.
void PauseFor(double seconds);
double TakePause();  // the main loop's part; 0 for none

// True from the quit hooks on. Then look-ups of services must not create any. The main loop calls BeginQuitting.
bool IsQuitting();
void BeginQuitting();

}  // namespace App
