#include "engine/device/App.h"

#include <atomic>

namespace App {
namespace {

std::atomic<bool> s_IsQuitAsked = false;
std::atomic<bool> s_IsPaused = false;
static_assert(std::atomic<bool>::is_always_lock_free, "signal handlers set these");

}  // namespace

void AskToQuit() { s_IsQuitAsked = true; }
bool IsQuitAsked() { return s_IsQuitAsked; }

void SetPaused(bool paused) { s_IsPaused = paused; }
bool IsPaused() { return s_IsPaused; }

}  // namespace App
