#include "engine/app/MainLoop.h"

#include "engine/audio/AudioOutput.h"
#include "engine/base/FreedLater.h"
#include "engine/controls/ImmediateGui.h"
#include "engine/device/App.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/MainThread.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Rendering.h"
#include "engine/events/EventSystem.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Routines.h"
#include "engine/frame/WallClock.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/model/ClipPlayer.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Class.h"
#include "engine/object/Passes.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiUpdate.h"
#include "engine/web/PeerClock.h"

namespace {

bool s_IsPaused = false;
bool s_HasEnded = false;

void BetweenFrames();
void TellOfPause(double seconds);
void PhysicsSteps();

}  // namespace

// An exception in an Attempt is logged, and ends only that step of this frame, not the game.
void MainLoop::RunFrame() {
    FreedLater::FreeAll();
    if (!s_IsPaused) {
        Clock::CountFrame();
        Log::SetFrame(Clock::FrameCount());
    }

    //  1  Between frames: what happened outside, and scenes that take the place of others.
    BetweenFrames();
    if (s_IsPaused || s_HasEnded)
        return;
    //  2  The game time and the input of this frame.
    Clock::BeginFrame();
    Input::BeginFrame();
    TellOfPause(App::TakePause());
    //  3  Start hooks: before 8, so that a component starts and gets its first update in the same frame.
    Attempt(Passes::Start);
    //  4  User-interface events: before the updates, which ask what the finger is on.
    Attempt(EventSystem::RunFrame);
    //  5  Physics.
    Attempt(PhysicsSteps);
    //  6  Updates with a fixed place: game manager, network, gestures, scripts.
    Attempt(Passes::FirstUpdates);
    //  7  Tweens: after gestures and scripts, so that what these start moves in the same frame; before carousels, which count the seconds
    //     of a slide themselves, and expect that its tweens have brought the pages to their places when it ends.
    Attempt(Tween::RunFrame);
    //  8  Scenes that were loaded in addition to others appear; then all other updates.
    Attempt(Scenes::CompleteAdditiveLoads);
    Attempt(Passes::Updates);
    //  9  Clips, animators and walking agents.
    Attempt(ClipPlayer::AdvanceAll);
    Attempt(NavMeshAgent::WalkAll);
    // 10  Finished scene loads are reported: code that waits for one can still hide the new objects before they are drawn and, if the
    //     scene was loaded in addition to others, before they start.
    Attempt(Scenes::ReportLoads);
    // 11  Routines and delayed calls.
    Attempt(Routines::ResumeWaiting);
    // 12  Late updates: controls, writers to the camera, the camera, and what follows it.
    Attempt(Passes::LateUpdates);
    // 13  What was destroyed is neither laid out nor drawn.
    Attempt(Passes::RemoveDestroyed);
    // 14  Layout, and the meshes of what changed.
    Attempt(UiUpdate::Run);
    // 15  Drawing, and what is heard. Presses of developers' buttons come after the picture: what they change isn't laid out yet.
    Attempt(ImmediateGui::RunDrawingPass);
    Attempt(Rendering::DrawFrame);
    Attempt(ImmediateGui::RunPressPass);
    Attempt(AudioOutput::RunFrame);
    // 16  Routines that want the finished picture.
    Attempt(Routines::ResumeAtEndOfFrame);
    Attempt(Rendering::ShowFrame);
    // 17  What phases 14 to 16 have destroyed.
    Attempt(Passes::RemoveDestroyed);
}

void MainLoop::Start() { ClassInfo::DescribeAll(); }

void MainLoop::Shutdown() {
    App::BeginQuitting();
    Attempt(Passes::TellQuit);
    Attempt(Passes::DestroyEverything);
    Pack::DropReads();
    Preferences::Save();
    CredentialStore::Save();
    s_HasEnded = true;
}

bool MainLoop::HasEnded() { return s_HasEnded; }

namespace {

void WaitForFrame() {
    // With a fixed frame time, servers on this machine can follow the game's clock, and no frame waits. While any other
    // connection is busy, frames take their real time.
    if (Clock::FixedFrameTime() > 0 && PeerClock::Advance(Clock::NextRealTime()))
        return;
    Clock::WaitForFrame();
}

void TellPaused(bool paused) {
    s_IsPaused = paused;
    paused ? Clock::BeginPause() : Clock::EndPause();
    Passes::TellPaused(paused);
    if (paused) {
        Preferences::Save();
        CredentialStore::Save();
    }
}

void TellOfPause(double seconds) {
    if (seconds <= 0)
        return;
    TellPaused(true);
    Clock::AddPause(seconds);
    WallClock::Skip(seconds);
    TellPaused(false);
}

void BetweenFrames() {
    WaitForFrame();
    GameWindow::TakeEvents();
    if (App::IsPaused() != s_IsPaused)
        TellPaused(!s_IsPaused);
    if (App::IsQuitAsked()) {
        MainLoop::Shutdown();
        return;
    }
    if (s_IsPaused)
        return;
    MainThread::RunPosted();
    Attempt(Pack::FinishReads);
    Attempt(Scenes::RunReplacingLoads);
    Preferences::SaveIfDue();
    CredentialStore::SaveIfDue();
}

void PhysicsSteps() {
    while (Clock::BeginPhysicsStep()) {
        Passes::PhysicsStep();
        Physics::Step();
        Routines::ResumeAfterPhysicsStep();
    }
}

}  // namespace
