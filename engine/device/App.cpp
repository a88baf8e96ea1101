#include "engine/device/App.h"

#include <atomic>
#include <csignal>

namespace App {
namespace {

std::atomic<bool> s_IsQuitAsked = false;
std::atomic<bool> s_IsPaused = false;
std::atomic<bool> s_IsQuitting = false;
std::atomic<double> s_Pause = 0;
static_assert(std::atomic<bool>::is_always_lock_free, "signal handlers set these");

}  // namespace

void AskToQuit() { s_IsQuitAsked = true; }
bool IsQuitAsked() { return s_IsQuitAsked; }

void QuitOnSignals() {
    struct sigaction action{};
    action.sa_handler = [](int) { AskToQuit(); };
    action.sa_flags = SA_RESTART | SA_RESETHAND;
    ::sigaction(SIGINT, &action, nullptr);
    ::sigaction(SIGTERM, &action, nullptr);
}

void SetPaused(bool paused) { s_IsPaused = paused; }
bool IsPaused() { return s_IsPaused; }
void PauseFor(double seconds) { s_Pause = seconds; }
double TakePause() { return s_Pause.exchange(0); }

bool IsQuitting() { return s_IsQuitting; }
void BeginQuitting() { s_IsQuitting = true; }

}  // namespace App
