/*
 * Tests how scenes are loaded, replaced and unloaded, and which hooks run meanwhile. TestSource
 * builds small scenes on request, and SceneTest::RunFrame plays the scene phases of a single
 * frame. HookRecorder collects the hooks and NoteLoaded adds the loaded scenes to the same list,
 * so comparing the joined text checks the order across both.
 */
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneBuilder.h"
#include "tests/Logged.h"
#include "tests/object/HookRecorder.h"

#include <stdexcept>

namespace {

// Has the scenes "one" and "two", each with a root object that has the scene's name and one child. Building the scene "damaged" fails
// half-way.
class TestSource final : public Scenes::Source {
public:
    // Also claims to have "damaged", so that loading it is accepted and fails only while building.
    bool Has(std::string_view name) override { return name == "one" || name == "two" || name == "damaged"; }
    void Build(std::string_view name, Scene& into) override {
        SceneBuilder builder(&into);
        SceneObject* object = builder.AddObject(std::string(name));
        builder.AddComponent(*object, Class<HookRecorder>::Info());
        builder.AddComponent(*builder.AddObject("child", object), Class<HookRecorder>::Info());
        if (name == "damaged")
            throw std::runtime_error("no such field");
        // Not reached for "damaged". Its two objects exist by then, but their hooks must not run
        // and they must vanish with the failed load.
        builder.Finish();
    }
};

class SceneTest : public ObjectTest {
protected:
    SceneTest() {
        Scenes::SetSource(&m_Source);
        // The source belongs to one test, but the listener is a static function and is added just
        // once per process. Adding it for each test could record a load several times.
        [[maybe_unused]] static const bool once = (Scenes::AddLoadedListener(&NoteLoaded), true);
    }

    // Runs the phases of a frame that deal with scenes. Returns the calls of hooks and of the listener to loaded scenes, with "|"
    // where Passes::Start has ended.
    std::string RunFrame() {
        Clock::CountFrame();
        // Replacing loads run before Passes::Start, so their objects start in the same frame.
        // Additive loads complete after it, so theirs start one frame later.
        Scenes::RunReplacingLoads();
        Passes::Start();
        HookRecorder::Hooks.push_back("|");
        Scenes::CompleteAdditiveLoads();
        Scenes::ReportLoads();
        Passes::RemoveDestroyed();
        return HookRecorder::Take();
    }

private:
    static void NoteLoaded(Scene& scene, SceneLoadMode mode) {
        HookRecorder::Hooks.push_back("loaded " + scene.Name() + (mode == SceneLoadMode::Additive ? " beside" : ""));
    }

    TestSource m_Source;
};

}  // namespace

TEST_F(SceneTest, AnAdditiveLoadCompletesTwoFramesLater) {
    RunFrame();
    const auto load = Scenes::LoadAdditive("one");
    float progress = load->Progress();
    EXPECT_EQ(RunFrame(), "|");
    EXPECT_FALSE(Scenes::IsLoaded("one"));
    EXPECT_FALSE(load->IsDone());
    EXPECT_GE(load->Progress(), progress);
    // Both objects are created before the first is enabled, and the listener hears of the scene
    // after that. Passes::Start is already over in this frame, so "started" follows in the next.
    EXPECT_EQ(RunFrame(), "|, one created, child created, one enabled, child enabled, loaded one beside");
    EXPECT_TRUE(load->IsDone());
    EXPECT_EQ(load->Progress(), 1);
    EXPECT_EQ(RunFrame(), "one started, child started, |");

    Scenes::LoadAdditive("one");
    RunFrame();
    RunFrame();
    EXPECT_EQ(std::count_if(Scenes::Loaded().begin(), Scenes::Loaded().end(), [](const auto& scene) { return scene->Name() == "one"; }), 2)
        << "a second copy";
}

TEST_F(SceneTest, AReplacingLoadWaitsForTheEndOfTheFrame) {
    SceneObject* kept = &Record("kept")->GetSceneObject();
    kept->KeepAcrossLoads();
    Record("old");
    HookRecorder::Take();
    // Only notes the request. Until the next frame the old scene stays and can still get new
    // objects, which go with it unless their root is kept.
    EXPECT_TRUE(Scenes::Replace("one"));
    Record("inKept", kept);
    Make("more");
    EXPECT_EQ(HookRecorder::Take(), "inKept created, inKept enabled");
    // The old scene ends before the new one is built. Then Passes::Start reaches all objects that
    // have not started yet, including the kept ones, as no frame has run since they were made.
    EXPECT_EQ(RunFrame(),
              "old disabled, old destroyed, one created, child created, one enabled, child enabled, "
              "loaded one, kept started, inKept started, one started, child started, |");
    EXPECT_EQ(Scenes::Loaded().size(), 1u);
    EXPECT_EQ(Scenes::Active()->Name(), "one");
    EXPECT_EQ(kept->GetScene(), nullptr);
    EXPECT_EQ(SceneObject::Find("more"), nullptr);

    // Unlike Replace, this takes two frames, as an additive load does.
    const auto load = Scenes::ReplaceLater("two");
    RunFrame();
    EXPECT_FALSE(load->IsDone());
    RunFrame();
    EXPECT_TRUE(load->IsDone());
    EXPECT_FALSE(Scenes::IsLoaded("one"));
}

TEST_F(SceneTest, WhatCanNotBeLoadedLeavesEverythingAsItIs) {
    Logged logged;
    EXPECT_EQ(Scenes::LoadAdditive("nowhere"), nullptr);
    EXPECT_THAT(logged.Take(), testing::ElementsAre(testing::HasSubstr("nowhere")));
    EXPECT_FALSE(Scenes::Replace("nowhere"));
    EXPECT_TRUE(Scenes::CanLoad("damaged"));

    Record("old");
    HookRecorder::Take();
    Scenes::Replace("damaged");
    // Empties the log, so that the next check sees only what the frame itself writes.
    logged.Take();
    // "old" is neither disabled nor destroyed: a scene that can't be built must not cost the
    // current one.
    EXPECT_EQ(RunFrame(), "old started, |");
    EXPECT_THAT(logged.Take(), testing::ElementsAre(testing::AllOf(testing::HasSubstr("damaged"), testing::HasSubstr("no such field"))));
    const auto load = Scenes::LoadAdditive("damaged");
    RunFrame();
    RunFrame();
    EXPECT_TRUE(load->IsDone()) << "nobody waits for ever";
    EXPECT_FALSE(Scenes::IsLoaded("damaged"));
    EXPECT_EQ(SceneObject::Find("damaged"), nullptr);
}

TEST_F(SceneTest, UnloadingEndsEverythingBeforeItReturns) {
    Make("base");
    Scenes::LoadAdditive("one");
    Scenes::LoadAdditive("two");
    RunFrame();
    RunFrame();
    EXPECT_TRUE(Scenes::SetActive("two"));
    EXPECT_FALSE(Scenes::SetActive("nowhere"));
    EXPECT_EQ(Make("new")->GetScene()->Name(), "two");
    // Makes an object in the middle of unloading. It must be gone as well when Unload returns.
    HookRecorder::Actions["two destroyed"] = [](HookRecorder&) { Make("made by a last hook"); };
    HookRecorder::Take();
    EXPECT_TRUE(Scenes::Unload("two"));
    // All objects are disabled before the first is destroyed, and in both rounds the parent comes
    // before its child.
    EXPECT_EQ(HookRecorder::Take(), "two disabled, child disabled, two destroyed, child destroyed");
    EXPECT_FALSE(Scenes::Unload("two"));
    EXPECT_EQ(Scenes::Active(), Scenes::Loaded().front().get()) << "the oldest one";
    EXPECT_EQ(SceneObject::Find("made by a last hook"), nullptr);

    Scenes::Create("empty");
    EXPECT_TRUE(Scenes::SetActive("empty"));
    EXPECT_EQ(Scenes::Active()->Roots().size(), 0u);
}

TEST_F(SceneTest, UnloadingEndsThoughEachObjectLeavesTwoOthers) {
    Scenes::LoadAdditive("one");
    RunFrame();
    RunFrame();
    EXPECT_TRUE(Scenes::SetActive("one"));
    // Each destroyed object leaves two more: 1, 2, 4, 8 and so on. Unloading that waited for the
    // scene to run empty would never return, yet no "other" may be left.
    const auto leaveTwo = [](HookRecorder&) {
        for (int i = 0; i < 2; ++i)
            Record("other");
    };
    HookRecorder::Actions = {{"one destroyed", leaveTwo}, {"other destroyed", leaveTwo}};
    EXPECT_TRUE(Scenes::Unload("one"));
    EXPECT_EQ(SceneObject::Find("other"), nullptr);
    HookRecorder::Take();
}

TEST_F(SceneTest, HooksMayUnloadTheirOwnScene) {
    // Four hooks with two ways to end make eight rounds. The unary + turns the lambdas into
    // function pointers, as the list needs elements of one type.
    for (const char* hook : {"child created", "one enabled", "one disabled", "child destroyed"}) {
        HookRecorder::Actions = {{hook, [](HookRecorder&) { Scenes::Unload("one"); }}};
        // One round unloads the whole scene, the other only destroys its object.
        for (const auto& end : {+[] { Scenes::Unload("one"); }, +[] { DestroyNow(SceneObject::Find("one")); }}) {
            Scenes::LoadAdditive("one");
            RunFrame();
            std::string hooks = RunFrame();
            // The hook may have unloaded the scene during the frame already, so this may find
            // nothing left to end. For the same reason the hooks of both steps are joined before
            // the check.
            end();
            hooks += HookRecorder::Take();
            EXPECT_THAT(hooks, testing::EndsWith("one destroyed, child destroyed")) << hook;
            EXPECT_FALSE(Scenes::IsLoaded("one")) << hook;
        }
    }
}

TEST_F(SceneTest, ObjectsFollowTheirRootInAndOutOfKeptTrees) {
    SceneObject* kept = Make("kept");
    Make("inside", kept)->KeepAcrossLoads();
    EXPECT_EQ(kept->GetScene(), nullptr) << "the whole tree of the root";
    SceneObject* visitor = Make("visitor");
    visitor->SetParent(kept);
    EXPECT_EQ(visitor->GetScene(), nullptr);
    // Leaving the kept tree puts the object into the active scene, so the load below removes it.
    visitor->SetParent(nullptr);
    EXPECT_EQ(visitor->GetScene(), Scenes::Active());
    Scenes::Replace("one");
    RunFrame();
    EXPECT_TRUE(SceneObject::Find("/kept/inside"));
    EXPECT_FALSE(SceneObject::Find("visitor"));
}
