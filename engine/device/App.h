#pragma once

// What the system outside asks of the running program: any thread and signal handlers may call these. The main loop
// looks once a frame, in phase 1, and tells the components.
namespace App {

void AskToQuit();
bool IsQuitAsked();
// Ctrl+C and a polite kill ask to quit, too. Asked a second time, the system ends the program at once.
void QuitOnSignals();

void SetPaused(bool paused);
bool IsPaused();
// As if the program had been left for so long and had just come back: the calendar goes on, and everybody is told.
void PauseFor(double seconds);
double TakePause();  // the main loop's part; 0 for none

// From the quit hooks on: look-ups must create no service any more. The main loop says when that begins.
bool IsQuitting();
void BeginQuitting();

}  // namespace App
