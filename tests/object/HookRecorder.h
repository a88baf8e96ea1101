#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

// Notes every hook it gets as "object hook", and does in it what the test says: for tests that call the passes of a frame one by
// one. Those that run whole frames have tests/frame/Witness.h.
class HookRecorder : public Behaviour {
public:
    static std::vector<std::string> Hooks;
    // By "object hook".
    static std::map<std::string, std::function<void(HookRecorder&)>> Actions;

    // What has been noted since the last call, in one text.
    static std::string Take();

    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnPhysicsStep() override { Note("step"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    void OnAppPaused(bool paused) override { Note(paused ? "paused" : "resumed"); }
    void OnAppQuit() override { Note("quit"); }

private:
    static const Class<HookRecorder> s_Class;
    void Note(const char* hook);
};

class ObjectTest : public testing::Test {
protected:
    ObjectTest() { ClassInfo::DescribeAll(); }
    ~ObjectTest() override {
        HookRecorder::Actions.clear();
        Passes::DestroyEverything();
        HookRecorder::Hooks.clear();
    }

    static SceneObject* Make(std::string name, SceneObject* parent = nullptr) {
        SceneObject* object = SceneObject::Create(std::move(name));
        object->SetParent(parent);
        return object;
    }
    static HookRecorder* Record(std::string name, SceneObject* parent = nullptr) {
        return Make(std::move(name), parent)->AddComponent<HookRecorder>();
    }
};
