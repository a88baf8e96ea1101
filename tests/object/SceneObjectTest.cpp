/*
 * Checks the order of a Behaviour's hooks from creation to destruction. HookLogger writes each
 * hook with the object's name into s_Hooks, and the test compares the whole list after driving the
 * passes by hand.
 */
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <gmock/gmock.h>

namespace {

// Never emptied here, so another test that compares it has to clear it first.
std::vector<std::string> s_Hooks;

class HookLogger : public Behaviour {
public:
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnFrame() override { Note("frame"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }

private:
    static const Class<HookLogger> s_Class;
    void Note(const char* hook) { s_Hooks.push_back(Name() + " " + hook); }
};

const Class<HookLogger> HookLogger::s_Class("HookLogger", [](Builder<HookLogger>& c) { c.Base<Behaviour>(); });

class SceneObjectTest : public testing::Test {
protected:
    SceneObjectTest() { ClassInfo::DescribeAll(); }
};

}  // namespace

TEST_F(SceneObjectTest, HooksComeInOrder) {
    SceneObject* object = SceneObject::Create("a");
    object->AddComponent<HookLogger>();
    Passes::Start();
    Passes::Updates();
    // Only asks for destruction: the object still takes part in the next Updates, which gives the
    // second "a frame" before "a disabled".
    Destroy(object);
    Passes::Updates();
    Passes::RemoveDestroyed();
    EXPECT_THAT(s_Hooks, testing::ElementsAre("a created", "a enabled", "a started", "a frame", "a frame", "a disabled",
                                              "a destroyed"));
}
