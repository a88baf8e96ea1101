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

// Notes each hook that is called, after the name of its object: "door enabled". Then calls the test's action for that hook. For tests
// that call the passes of a frame one by one; tests that run whole frames use tests/frame/Witness.h.
class HookRecorder : public Behaviour {
public:
    static std::vector<std::string> Hooks;
    // By the text that is noted: "door enabled".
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
