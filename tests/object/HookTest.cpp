/*
 * Pins down which hooks components get and in what order, by calling the passes of a frame by hand
 * and comparing the text that HookRecorder gathers. Actions run inside a hook, which lets a test
 * switch, make or destroy things in the middle of a pass. Take empties the list, so an expected
 * text covers only what happened since the last call, and a Take without a comparison drops what
 * the preparation caused.
 */
#include "engine/object/Class.h"
#include "tests/Logged.h"
#include "tests/object/HookRecorder.h"

#include <stdexcept>

namespace {

using HookTest = ObjectTest;

// The start pass goes first so that new components get their frame hooks in the same frame.
// Removal goes last, so what is marked for destruction still gets its updates.
void RunFrame() {
    Passes::Start();
    Passes::FirstUpdates();
    Passes::Updates();
    Passes::LateUpdates();
    Passes::RemoveDestroyed();
}

}  // namespace

TEST_F(HookTest, AComponentLivesThroughItsHooksInOrder) {
    HookRecorder* recorder = Record("a");
    EXPECT_EQ(HookRecorder::Take(), "a created, a enabled");
    Passes::Updates();
    EXPECT_EQ(HookRecorder::Take(), "") << "no update before the start hook";
    RunFrame();
    EXPECT_EQ(HookRecorder::Take(), "a started, a frame, a late");

    // The second call changes nothing, so "disabled" is noted once. The frame that follows adds no
    // text at all.
    recorder->SetEnabled(false);
    recorder->SetEnabled(false);
    RunFrame();
    // Enabling again doesn't bring back the start hook: the next frame goes straight to "a frame".
    recorder->SetEnabled(true);
    RunFrame();
    EXPECT_EQ(HookRecorder::Take(), "a disabled, a enabled, a frame, a late");

    Destroy(recorder);
    Passes::Updates();
    EXPECT_EQ(HookRecorder::Take(), "a frame") << "until it is removed, it goes on";
    RunFrame();
    EXPECT_EQ(HookRecorder::Take(), "a frame, a late, a disabled, a destroyed");
}

TEST_F(HookTest, ATreeIsCreatedBeforeAnyOfItIsEnabled) {
    SceneObject* top = Make("top");
    // While the top is inactive, hooks are held back for the whole tree and then come together at
    // one switch.
    top->SetActive(false);
    top->AddComponent<HookRecorder>();
    HookRecorder* off = Record("off", top);
    // Switches off the component and not its object. It still gets its created hook with the
    // others, but no enabled hook.
    off->SetEnabled(false);
    Record("hidden", top)->GetSceneObject().SetActive(false);
    Record("last", top);
    EXPECT_EQ(HookRecorder::Take(), "") << "on an inactive object the hooks wait";

    top->SetActive(true);
    EXPECT_EQ(HookRecorder::Take(), "top created, off created, last created, top enabled, last enabled");
    top->SetActive(false);
    EXPECT_EQ(HookRecorder::Take(), "top disabled, last disabled");
    DestroyNow(top);
    // None of these is enabled any more, so only the destroyed hooks are left to run. The
    // component on "hidden" never ran a hook and gets none now.
    EXPECT_EQ(HookRecorder::Take(), "top destroyed, off destroyed, last destroyed") << "what was never created gets no last hook";
}

TEST_F(HookTest, HooksMaySwitchAndDestroyWhatIsStillToCome) {
    // Do runs inside the hook named by When, while the tree with a and b is being switched on. Of
    // the two, a comes first.
    struct Case {
        const char* When;
        std::function<void(SceneObject& a, SceneObject& b)> Do;
        const char* Expected;
    };
    const Case cases[] = {
        {"a created", [](auto&, auto& b) { b.SetActive(false); }, "a created, a enabled"},
        {"a created", [](auto& a, auto&) { a.SetActive(false); }, "a created, b created, b enabled"},
        {"a created", [](auto& a, auto&) { a.Parent()->SetActive(false); }, "a created"},
        {"a created",
         [](auto&, auto& b) {
             // Switching b off and on inside a's hook activates it there and then, so b gets both
             // its hooks before a is enabled.
             b.SetActive(false);
             b.SetActive(true);
         },
         "a created, b created, b enabled, a enabled"},
        {"a created", [](auto&, auto& b) { DestroyNow(&b); }, "a created, a enabled"},
        {"a created", [](auto& a, auto&) { DestroyNow(a.Parent()); }, "a created, a destroyed"},
        {"a created", [](auto& a, auto&) { a.template GetComponent<HookRecorder>()->SetEnabled(false); },
         "a created, b created, b enabled"},
        {"b created",
         [](auto& a, auto&) {
             // Both this pair of calls and the switch already under way could enable a. It must
             // happen only once, and still before b.
             a.template GetComponent<HookRecorder>()->SetEnabled(false);
             a.template GetComponent<HookRecorder>()->SetEnabled(true);
         },
         "a created, b created, a enabled, b enabled"},
        {"a enabled", [](auto& a, auto&) { a.SetActive(false); }, "a created, b created, a enabled, a disabled, b enabled"},
        {"a enabled", [](auto&, auto& b) { DestroyNow(&b); }, "a created, b created, a enabled, b destroyed"},
        {"a enabled", [](auto& a, auto&) { DestroyNow(&a); }, "a created, b created, a enabled, a disabled, a destroyed, b enabled"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Expected);
        SceneObject* top = Make("top");
        // Holds the hooks back until both children exist, so that one switch below sets off the
        // whole sequence.
        top->SetActive(false);
        SceneObject& a = Record("a", top)->GetSceneObject();
        SceneObject& b = Record("b", top)->GetSceneObject();
        HookRecorder::Actions = {{one.When, [&](HookRecorder&) { one.Do(a, b); }}};
        top->SetActive(true);
        EXPECT_EQ(HookRecorder::Take(), one.Expected);
        // The action refers to a, b and one, which belong to this round, so it is taken away
        // before the tree goes.
        HookRecorder::Actions.clear();
        DestroyNow(top);
        Passes::RemoveDestroyed();
        // Drops the hooks of the clean-up, which would otherwise stand at the start of the next
        // case's text.
        HookRecorder::Take();
    }
}

TEST_F(HookTest, LastHooksStillFindEverythingAndMayMakeNewThings) {
    SceneObject* top = Make("top");
    HookRecorder* child = Record("child", top);
    Ref<HookRecorder> reference = child;
    Record("sibling", top);
    HookRecorder::Take();
    // While a last hook runs, nothing has been taken apart yet: references still lead to the
    // component, and the parent still has both children. IsEnabled tells the component's own
    // switch, which stays on although the disabled hook has run.
    HookRecorder::Actions["child destroyed"] = [&](HookRecorder& self) {
        EXPECT_TRUE(reference);
        EXPECT_TRUE(self.IsEnabled());
        EXPECT_EQ(self.GetSceneObject().Parent()->ChildCount(), 2);
        // Made below the tree that is being destroyed, so it goes in the same pass. The successor
        // is a root of its own and stays.
        Record("late", self.GetSceneObject().Parent());
        Record("successor");
    };
    // Marking twice has no further effect, and each hook is still noted once.
    Destroy(top);
    Destroy(top);
    EXPECT_EQ(SceneObject::Find("/top/child"), &child->GetSceneObject());
    Passes::RemoveDestroyed();
    // The whole tree is disabled before the first destroyed hook. The object made on the way gets
    // its own last hooks at the end.
    EXPECT_EQ(HookRecorder::Take(),
              "child disabled, sibling disabled, child destroyed, late created, late enabled, successor created, "
              "successor enabled, sibling destroyed, late disabled, late destroyed");
    EXPECT_FALSE(reference);
    EXPECT_FALSE(SceneObject::Find("top"));
    EXPECT_TRUE(SceneObject::Find("successor"));
}

TEST_F(HookTest, AnObjectMayEndInsideItsOwnHook) {
    HookRecorder* self = Record("self", Make("top"));
    // Keeps the component's memory for the checks after its destruction, when an ordinary
    // reference would be empty.
    Keep<HookRecorder> kept = self;
    HookRecorder::Actions["self frame"] = [](HookRecorder& recorder) {
        // The last hooks run before this call returns, inside the frame hook, so the component
        // already counts as destroyed on the next line.
        DestroyNow(recorder.GetSceneObject().Parent());
        EXPECT_TRUE(recorder.IsDestroyed());
        // Runs no hook any more but still sets the flag, which the last check of this test reads.
        recorder.SetEnabled(false);
        EXPECT_THROW(recorder.GetSceneObject(), MissingReference);
    };
    HookRecorder::Actions["self destroyed"] = [](HookRecorder& recorder) {
        // Asks again for what is already under way. It must not start the last hooks a second
        // time, or this action would call itself without end.
        DestroyNow(&recorder.GetSceneObject());
        EXPECT_FALSE(recorder.IsDestroyed()) << "its last hook still runs";
    };
    HookRecorder::Take();
    RunFrame();
    EXPECT_EQ(HookRecorder::Take(), "self started, self frame, self disabled, self destroyed");
    Passes::RemoveDestroyed();
    EXPECT_FALSE(kept->IsEnabled()) << "kept memory stays usable";
}

TEST_F(HookTest, KeptPartsOutliveWhatTheyHungOn) {
    SceneObject* top = Make("top");
    HookRecorder* child = Record("child", top);
    Keep<HookRecorder> kept = child;
    Keep<SceneObject> object = &child->GetSceneObject();
    Keep<Transform> place = &object->GetTransform();
    // Moves the parent away from the origin, so that a kept transform that still counted its
    // parent would give a wrong position.
    top->GetTransform().SetPosition({1, 2, 3});
    DestroyNow(top);
    Passes::RemoveDestroyed();
    place->SetLocalPosition({4, 5, 6});
    // Without its parent the local position is the position in the world. With the old parent at
    // (1, 2, 3) it would be (5, 7, 9).
    EXPECT_EQ(place->Position(), Vector3(4, 5, 6));
    EXPECT_EQ(place->Parent(), nullptr);
    EXPECT_EQ(place->ChildCount(), 0);
    EXPECT_THROW(place->SetParent(nullptr), MissingReference);
    EXPECT_EQ(kept->Name(), "");
    EXPECT_FALSE(kept->IsActiveAndEnabled());
    // These three calls do nothing harmful on a destroyed object and don't throw. AddComponent and
    // GetTransform below have no result to give and throw MissingReference.
    object->SetActive(false);
    object->SetParent(nullptr);
    object->KeepAcrossLoads();
    EXPECT_EQ(object->Root(), object.Get());
    EXPECT_EQ(object->FindChild("a"), nullptr);
    EXPECT_THROW(object->AddComponent<HookRecorder>(), MissingReference);
    EXPECT_THROW(object->GetTransform(), MissingReference);
}

TEST_F(HookTest, AnErrorEndsOneCallAndIsLogged) {
    const Logged logged(Log::Level::Exception);
    // The actions hold the hook's name by value, since the loop variable is gone by the time they
    // run.
    for (const char* hook : {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"})
        HookRecorder::Actions[std::string("bad ") + hook] = [hook](HookRecorder&) { throw std::runtime_error(hook); };
    SceneObject& bad = Record("bad")->GetSceneObject();
    Record("good");
    RunFrame();
    RunFrame();
    DestroyNow(&bad);
    // An error ends only the hook that threw it. The good component still gets its turn in the
    // same pass, and the bad one goes on to its frames although its start hook failed.
    EXPECT_EQ(HookRecorder::Take(),
              "bad created, bad enabled, good created, good enabled, bad started, good started, bad frame, good frame, "
              "bad late, good late, bad frame, good frame, bad late, good late, bad disabled, bad destroyed");
    // One line for each throw: created, enabled and started, two frames, two late ones, disabled
    // and destroyed make 9.
    ASSERT_EQ(logged.Lines.size(), 9u);
    EXPECT_THAT(logged.Lines[0], testing::StartsWith("exception: created"));
}

TEST_F(HookTest, OnesThatSwitchOneAnotherEndBeforeTheStackDoes) {
    const Logged logged(Log::Level::Exception);
    std::vector<SceneObject*> row;
    // Each object switches on the next from its enabled hook, so the calls nest one level deeper
    // with every object.
    for (int i = 0; i < 4000; ++i) {
        row.push_back(Make("next"));
        row.back()->SetActive(false);
        row.back()->AddComponent<HookRecorder>();
    }
    std::size_t reached = 0;
    HookRecorder::Actions["next enabled"] = [&](HookRecorder&) {
        // Takes 64 KiB of stack at each level, so all 4000 levels would need about 250 MiB. The
        // volatile writes before and after the nested call keep the array in use across it.
        volatile char locals[64 << 10];
        locals[0] = 1;
        if (++reached < row.size())
            row[reached]->SetActive(locals[0]);
        locals[1] = 1;
    };
    row[0]->SetActive(true);
    // The chain must stop before the last object. The single logged line shows that only the call
    // at the limit failed, not every level above it.
    EXPECT_LT(reached, row.size());
    EXPECT_EQ(logged.Lines.size(), 1u);
}

TEST_F(HookTest, PassesLookAtTheirComponentsAtEveryStep) {
    HookRecorder* a = Record("a");
    HookRecorder* b = Record("b");
    HookRecorder* c = Record("c");
    HookRecorder* d = Record("d");
    RunFrame();
    // The components were made in the order a, b, c, d. With a and c off, the next pass starts at
    // b, whose action then switches the others.
    c->SetEnabled(false);
    a->SetEnabled(false);
    HookRecorder::Take();
    HookRecorder::Actions["b frame"] = [&](HookRecorder&) {
        a->SetEnabled(true);   // its turn in this pass is over
        c->SetEnabled(true);   // its turn is still to come
        d->SetEnabled(false);  // loses its turn
    };
    Passes::Updates();
    // The enabled and disabled hooks run at once, inside b's frame hook. Only c still gets a frame
    // hook in this pass, and a has to wait for the next.
    EXPECT_EQ(HookRecorder::Take(), "b frame, a enabled, c enabled, d disabled, c frame");
    HookRecorder::Actions.clear();
    d->SetEnabled(true);
    HookRecorder::Take();
    Passes::Updates();
    EXPECT_EQ(HookRecorder::Take(), "a frame, b frame, c frame, d frame") << "in the order of making";
    // Taking one out of the middle must not disturb the order of the rest.
    DestroyNow(b);
    Passes::RemoveDestroyed();
    HookRecorder::Take();
    Passes::Updates();
    EXPECT_EQ(HookRecorder::Take(), "a frame, c frame, d frame");
}

TEST_F(HookTest, TheStartPassTakesWhatWasThereWhenItBegan) {
    HookRecorder* late = Record("late");
    // Made first but switched off before any start pass, so its start hook is still due when it is
    // enabled later.
    late->SetEnabled(false);
    Record("a");
    // Brings in two newcomers during the pass, one newly made and one enabled again. Neither is
    // started before the next pass.
    HookRecorder::Actions["a started"] = [&](HookRecorder&) {
        Record("made");
        late->SetEnabled(true);
    };
    HookRecorder::Take();
    Passes::Start();
    EXPECT_EQ(HookRecorder::Take(), "a started, made created, made enabled, late enabled");
    Passes::Start();
    // The order of making counts here too: "late" is older and starts first, although it was
    // enabled after "made".
    EXPECT_EQ(HookRecorder::Take(), "late started, made started");
    // Nothing is left to start, since a component gets this hook only once.
    Passes::Start();
    EXPECT_EQ(HookRecorder::Take(), "");
}

namespace {

// Sets both order numbers, for the frame and the late pass. The two classes below build on it to
// show what derived classes take over.
class EarlyRecorder : public HookRecorder {
    static const Class<EarlyRecorder> s_Class;
};
class EarlierRecorder : public EarlyRecorder {
    static const Class<EarlierRecorder> s_Class;
};
class InheritingRecorder : public EarlierRecorder {
    static const Class<InheritingRecorder> s_Class;
};
const Class<EarlyRecorder> EarlyRecorder::s_Class("EarlyRecorder", [](Builder<EarlyRecorder>& c) {
    c.Base<HookRecorder>();
    c.FrameOrder(-70);
    c.LateOrder(10);
});
const Class<EarlierRecorder> EarlierRecorder::s_Class("EarlierRecorder", [](Builder<EarlierRecorder>& c) {
    c.Base<EarlyRecorder>();
    // Replaces only the number for the frame. The 10 for the late pass still comes from
    // EarlyRecorder.
    c.FrameOrder(-100);
});
const Class<InheritingRecorder> InheritingRecorder::s_Class("InheritingRecorder", [](Builder<InheritingRecorder>& c) {
    // Gives no numbers, so it takes -100 for the frame from its base and 10 for the late pass from
    // the class above that.
    c.Base<EarlierRecorder>();
});

}  // namespace

TEST_F(HookTest, OrderNumbersComeBeforeTheOrderOfMakingAndHoldForDerivedClasses) {
    Record("plain");
    Make("early")->AddComponent<EarlyRecorder>();
    Make("inheriting")->AddComponent<InheritingRecorder>();
    Passes::Start();
    HookRecorder::Take();
    Passes::FirstUpdates();
    // The lower number goes first, -100 before -70, although "inheriting" was made later. The
    // plain recorder has no number and waits for Updates.
    EXPECT_EQ(HookRecorder::Take(), "inheriting frame, early frame");
    Passes::Updates();
    EXPECT_EQ(HookRecorder::Take(), "plain frame");
    Passes::LateUpdates();
    // Without a number "plain" comes before those with 10. The other two have the same number, so
    // the order of making decides between them.
    EXPECT_EQ(HookRecorder::Take(), "plain late, early late, inheriting late");
}

TEST_F(HookTest, NoticesReachActiveComponentsAndTheEndRunsAllLastHooks) {
    Record("kept")->GetSceneObject().KeepAcrossLoads();
    // A disabled component gets none of the three notices below, but it does get its destroyed
    // hook at the end.
    Record("off")->SetEnabled(false);
    HookRecorder::Take();
    Passes::TellPaused(true);
    Passes::TellPaused(false);
    Passes::TellQuit();
    EXPECT_EQ(HookRecorder::Take(), "kept paused, kept resumed, kept quit");
    // Makes a new object while everything is being destroyed. DestroyEverything must go on until
    // that one has had its last hooks too.
    HookRecorder::Actions["kept destroyed"] = [](HookRecorder&) { Record("service"); };
    Passes::DestroyEverything();
    // The object kept across loads goes after the others, although it was made first. "off" has no
    // disabled hook here because it already ran when it was switched off.
    EXPECT_EQ(HookRecorder::Take(),
              "off destroyed, kept disabled, kept destroyed, service created, service enabled, "
              "service disabled, service destroyed");
}
