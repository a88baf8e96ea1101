#pragma once

#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Runs real frames of a constant length, or in real time if that is 0.
class FrameLoop {
public:
    explicit FrameLoop(double frameSeconds = 1.0 / 60) {
        Clock::SetFixedFrameTime(frameSeconds);
        MainLoop::Start();
    }

    void RunTo(int frame) {
        while (Clock::FrameCount() < frame)
            MainLoop::RunFrame();
    }
    void Run(int frames = 1) { RunTo(Clock::FrameCount() + frames); }
};

// Returns what See has recorded since the last call, in order, as "FRAME what".
std::vector<std::string> Seen();
std::vector<std::string> Happened();  // the same without the frames' numbers
void See(std::string_view what);

// Records its hooks with See, as "NAME starts": all but OnFrame, OnLateFrame and OnPhysicsStep. Runs the functions that a test sets for
// any of its hooks.
class Witness : public Behaviour {
public:
    static Witness* Create(const std::string& name) { return SceneObject::Create(name)->AddComponent<Witness>(); }
    // Sets what to run in a hook. Hooks are named as they are recorded: "updates", "starts".
    void Do(std::string hook, std::function<void()> action) { m_Actions[std::move(hook)] = std::move(action); }
    // Records OnFrame and OnLateFrame, too.
    void SetLoud() { m_IsLoud = true; }

    void OnCreated() override { Note("is created"); }
    void OnEnabled() override { Note("is enabled"); }
    void OnStarted() override { Note("starts"); }
    void OnFrame() override { Note("updates", m_IsLoud); }
    void OnLateFrame() override { Note("updates late", m_IsLoud); }
    void OnPhysicsStep() override { Note("steps", false); }
    void OnDisabled() override { Note("is disabled"); }
    void OnDestroyed() override { Note("is destroyed"); }
    void OnAppPaused(bool paused) override { Note(paused ? "pauses" : "resumes"); }
    void OnAppQuit() override { Note("quits"); }

private:
    static const Class<Witness> s_Class;

    void Note(const std::string& hook, bool loud = true);

    std::map<std::string, std::function<void()>> m_Actions;
    bool m_IsLoud = false;
};
