/*
 * Runs a game loop frame by frame and checks in which frame, and in which order within it, things
 * happen. Witness objects and the helpers here note events through See, and Seen hands over the
 * notes since it was last called, each with its frame number. So a test first runs some frames and
 * drops their notes with a bare Seen(), then sets something off, runs on and compares the whole
 * list. The lists show the phases of a frame: new scenes, starts, events, tweens, updates,
 * routines, late updates, destruction, end of frame.
 */
#include "tests/frame/Witness.h"

#include "engine/audio/AudioListener.h"
#include "engine/events/EventHandlers.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/object/SceneBuilder.h"
#include "engine/object/Scenes.h"
#include "engine/tween/Tween.h"

#include <gmock/gmock.h>

#include <utility>

using testing::ElementsAre;

namespace {

// Routines that wait, and note when they go on.
Routine After(std::string what, Wait wait) {
    co_await wait;
    See(what);
}

Routine AfterTrue(std::string what) {
    co_await Until([] { return true; });
    See(what);
}

// Runs its Action once, when the EventSystem next sends OnUpdateSelected to the selected object. That is before the frame's updates.
struct ActsByEvent : Behaviour, UpdateSelectedHandler {
    static const Class<ActsByEvent> s_Class;
    std::function<void()> Action;
    void OnUpdateSelected(UiEvent&) override {
        // Action is emptied before the call, so it can't run a second time, and the local copy
        // keeps the function alive while it runs.
        if (const auto action = std::exchange(Action, nullptr))
            action();
    }
};
const Class<ActsByEvent> ActsByEvent::s_Class("Test.ActsByEvent", [](Builder<ActsByEvent>& c) { c.Base<Behaviour>(); });

// Notes each step of a tween.
struct Bar : Behaviour {
    static const Class<Bar> s_Class;
    float Value() const { return 0; }
    void SetValue(float) { See(Name() + " moves"); }
    static void Move(const std::string& name) {
        // The tween is so short that it takes just two steps, which the lists below show as two
        // "moves" in successive frames.
        Tween::Property(*SceneObject::Create(name)->AddComponent<Bar>(), "value", 1, 0.02f)->Start();
    }
};
const Class<Bar> Bar::s_Class("Test.Bar", [](Builder<Bar>& c) {
    c.Base<Behaviour>();
    // The name has to match the one that Move gives to Tween::Property.
    c.Property("value", &Bar::Value, &Bar::SetValue);
});

// Scenes with one object each, named after the scene, that has a Witness and an AudioListener.
class OneObjectScenes : public Scenes::Source {
public:
    // Tests declare this object ahead of their FrameLoop. Locals are destroyed in reverse order,
    // so the source is still set while the loop is torn down.
    OneObjectScenes() { Scenes::SetSource(this); }
    ~OneObjectScenes() override { Scenes::SetSource(nullptr); }

    bool Has(std::string_view name) override { return name != "Nowhere"; }
    void Build(std::string_view name, Scene& into) override {
        SceneBuilder builder(&into);
        SceneObject& object = *builder.AddObject(std::string(name));
        builder.AddComponent(object, Class<Witness>::Info());
        builder.AddComponent(object, Class<AudioListener>::Info());
        builder.Finish();
    }
};

}  // namespace

// One update attaches a component, replaces a panel and starts five routines.
TEST(FrameOrder, WhatAnUpdateBeginsGoesOnInItsOwnPhase) {
    FrameLoop loop;
    Witness* actor = Witness::Create("Actor");
    // A loud Witness also notes its updates and late updates. The panels below aren't loud, so
    // they show up only when they are created, enabled, started, disabled or destroyed.
    actor->SetLoud();
    SceneObject& oldPanel = Witness::Create("Old panel")->GetSceneObject();
    loop.RunTo(9);
    Seen();

    actor->Do("updates", [&] {
        // The action removes itself first, or it would run again in the next update.
        actor->Do("updates", nullptr);
        Witness::Create("Newcomer")->SetLoud();
        See("attached");
        Destroy(&oldPanel);
        Witness::Create("New panel");
        // Only the end of frame comes in frame 10 itself. The next three waits are over in frame
        // 11, between updates and late updates, and not in the order they began: "0 s" comes
        // before "nothing", though it was started after it. The wait of 0.05 s lasts until frame
        // 13.
        actor->StartRoutine(After("end of frame", EndOfFrame()));
        actor->StartRoutine(After("nothing", NextFrame()));
        actor->StartRoutine(After("0 s", Seconds(0)));
        actor->StartRoutine(AfterTrue("true"));
        actor->StartRoutine(After("0.05 s", Seconds(0.05f)));
        See("done");
    });
    loop.RunTo(13);
    EXPECT_THAT(
        Seen(),
        ElementsAre("10 Actor updates", "10 Newcomer is created", "10 Newcomer is enabled", "10 attached", "10 New panel is created",
                    "10 New panel is enabled", "10 done", "10 Actor updates late", "10 Old panel is disabled", "10 Old panel is destroyed",
                    "10 end of frame", "11 Newcomer starts", "11 New panel starts", "11 Actor updates", "11 Newcomer updates", "11 0 s",
                    "11 nothing", "11 true", "11 Actor updates late", "11 Newcomer updates late", "12 Actor updates", "12 Newcomer updates",
                    "12 Actor updates late", "12 Newcomer updates late", "13 Actor updates", "13 Newcomer updates", "13 0.05 s",
                    "13 Actor updates late", "13 Newcomer updates late"));
}

// A tween that starts in an event takes its first step in the same frame, before the updates of components with the default FrameOrder.
// One that starts in such an update takes its first step in the next frame.
TEST(FrameOrder, TweensStepBetweenEventsAndUpdates) {
    FrameLoop loop;
    Witness* actor = Witness::Create("Actor");
    EventSystem* events = SceneObject::Create("Events")->AddComponent<EventSystem>();
    SceneObject* button = SceneObject::Create("Button");
    loop.RunTo(9);
    Seen();
    // The event comes before the tweens of frame 10, so "Clicked" moves in 10 and 11. "Updated"
    // begins after them and moves in 11 and 12.
    button->AddComponent<ActsByEvent>()->Action = [] {
        See("click");
        Bar::Move("Clicked");
    };
    events->Select(button);
    actor->Do("updates", [&] {
        actor->Do("updates", nullptr);
        See("update");
        Bar::Move("Updated");
    });
    loop.RunTo(13);
    EXPECT_THAT(
        Seen(), ElementsAre("10 click", "10 Clicked moves", "10 update", "11 Clicked moves", "11 Updated moves", "12 Updated moves"));
}

TEST(FrameOrder, WaitsForSecondsLastWhileTimeStandsStill) {
    FrameLoop loop;
    Witness* actor = Witness::Create("Actor");
    loop.RunTo(9);
    Seen();
    actor->Do("updates", [&] {
        actor->Do("updates", nullptr);
        // NextFrame counts frames and goes on regardless. Seconds(0) and CallLater with 0 count
        // game time, so even a wait of nothing lasts until time moves again, here from frame 10 to
        // 21.
        Clock::SetTimeScale(0);
        actor->StartRoutine(After("nothing", NextFrame()));
        actor->StartRoutine(After("0 s", Seconds(0)));
        actor->CallLater("call", 0, [] { See("call"); });
    });
    loop.RunTo(20);
    EXPECT_THAT(Seen(), ElementsAre("11 nothing"));
    Clock::SetTimeScale(1);
    loop.RunTo(21);
    EXPECT_THAT(Seen(), ElementsAre("21 0 s", "21 call"));
}

TEST(FrameOrder, AnAdditiveSceneIsHiddenBeforeItStartsOrIsDrawn) {
    OneObjectScenes scenes;
    FrameLoop loop;
    Witness* actor = Witness::Create("Actor");
    actor->SetLoud();
    loop.RunTo(19);
    Seen();
    // A coroutine reaches captured variables through its lambda, not through its own copies. This
    // lambda captures nothing and is static, so the routine can go on long after this statement.
    static const auto load = []() -> Routine {
        co_await NextFrame();
        See("asks");
        const std::shared_ptr<Operation> operation = Scenes::LoadAdditive("Cave");
        EXPECT_FALSE(Scenes::IsLoaded("Cave"));
        co_await operation;
        See("hides");
        // The scene came at the beginning of frame 22 and would start in 23. The routine goes on
        // after the updates of 22, which leaves it time to hide the object before that.
        Scenes::Find("Cave")->Roots().front()->SetActive(false);
    };
    actor->StartRoutine(load());
    loop.RunTo(22);
    EXPECT_THAT(Seen(), ElementsAre("20 Actor updates", "20 asks", "20 Actor updates late", "21 Actor updates", "21 Actor updates late",
                                    "22 Cave is created", "22 Cave is enabled", "22 Actor updates", "22 hides", "22 Cave is disabled",
                                    "22 Actor updates late"));

    loop.RunTo(39);
    Seen();
    static const auto show = []() -> Routine {
        co_await NextFrame();
        Scenes::Find("Cave")->Roots().front()->SetActive(true);
    };
    // Hiding only put the start off: the object is enabled in frame 40 and starts in 41, one frame
    // later, as a new object does.
    actor->StartRoutine(show());
    loop.RunTo(41);
    EXPECT_THAT(Seen(), ElementsAre("40 Actor updates", "40 Cave is enabled", "40 Actor updates late", "41 Cave starts", "41 Actor updates",
                                    "41 Actor updates late"));
}

// The game has an AudioListener of its own. The manager hears of an additive scene in time to disable the scene's own listeners in the
// updates of its first frame.
TEST(FrameOrder, ListenersOfAnAdditiveSceneAreSilencedInTheUpdatesOfItsFirstFrame) {
    OneObjectScenes scenes;
    FrameLoop loop;
    AudioListener* own = SceneObject::Create("AudioListener")->AddComponent<AudioListener>();
    Witness* manager = Witness::Create("Manager");
    // Being static, this can be used by a listener that captures nothing, and it still exists if
    // that listener is called after the test.
    static Scene* arrived = nullptr;
    Scenes::AddLoadedListener([](Scene& scene, SceneLoadMode) { arrived = &scene; });
    // This action stays in place for all updates. The exchange makes sure that an arrived scene is
    // dealt with once.
    manager->Do("updates", [&] {
        if (Scene* scene = std::exchange(arrived, nullptr))
            for (SceneObject* root : scene->Roots()) {
                AudioListener* listener = root->GetComponent<AudioListener>();
                // The scene's listener has taken over from the game's own by now. Once it is
                // disabled, the game's own is current again, as the last line of the test checks.
                EXPECT_EQ(AudioListener::Current(), listener);
                listener->SetEnabled(false);
                See("silences " + listener->Name());
            }
    });
    loop.RunTo(19);
    Seen();
    static const auto load = []() -> Routine {
        co_await NextFrame();
        co_await Scenes::LoadAdditive("Cave");
        See("done");
    };
    manager->StartRoutine(load());
    loop.RunTo(23);
    EXPECT_THAT(Seen(), ElementsAre("22 Cave is created", "22 Cave is enabled", "22 silences Cave", "22 done", "23 Cave starts"));
    EXPECT_EQ(AudioListener::Current(), own);
}

TEST(FrameOrder, AReplacingSceneComesBetweenFramesAndStartsInTheNext) {
    OneObjectScenes scenes;
    FrameLoop loop;
    Witness* old = Witness::Create("Old");
    loop.RunTo(9);
    Seen();
    // The action needn't remove itself here, since Old is destroyed before the updates of frame
    // 11. Replace only asks for the change: the rest of the update still runs.
    old->Do("updates", [&] {
        Scenes::Replace("Cave");
        See("goes on");
    });
    loop.RunTo(11);
    EXPECT_THAT(Seen(), ElementsAre("10 goes on", "11 Old is disabled", "11 Old is destroyed", "11 Cave is created", "11 Cave is enabled",
                                    "11 Cave starts"));
}

TEST(FrameOrder, AClosedPanelSendsNothingThatWasDueInTheSameFrame) {
    FrameLoop loop;
    EventSystem* events = SceneObject::Create("Events")->AddComponent<EventSystem>();
    Witness* panel = Witness::Create("Panel");
    panel->SetLoud();
    loop.RunTo(27);
    // Both are due in frame 30, just as 0.05 s begun in frame 10 end in frame 13 in the first
    // test.
    panel->StartRoutine(After("reveal", Seconds(0.05f)));
    panel->CallLater("reply", 0.05f, [] { See("reply"); });
    loop.RunTo(29);
    Seen();
    panel->GetSceneObject().AddComponent<ActsByEvent>()->Action = [&] {
        See("closes");
        // Destroy takes effect at the end of the frame, so the panel still gets both its updates.
        // Its routine and its delayed call must be dropped at once all the same.
        Destroy(&panel->GetSceneObject());
    };
    events->Select(&panel->GetSceneObject());
    loop.RunTo(31);
    EXPECT_THAT(
        Seen(), ElementsAre("30 closes", "30 Panel updates", "30 Panel updates late", "30 Panel is disabled", "30 Panel is destroyed"));
}
