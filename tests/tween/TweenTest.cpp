/*
 * Drives tweens frame by frame in a FrameLoop and checks where their targets stand after a known
 * number of frames, and in which frame their handlers were called. Tweens are started after a
 * first frame has run, then further frames are run and the values compared. Handlers report
 * through See, and Seen gives the reports with the number of the frame in front. With frames of
 * 1/60 s, a tween of 0.1 s started after frame 1 so reports in frame 7.
 */
#include "engine/tween/Tween.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Errors.h"
#include "engine/controls/Slider.h"
#include "engine/draw/Material.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <gmock/gmock.h>

#include <cmath>

using testing::ElementsAre;

namespace {

Transform& Place(const std::string& name = "Thing") { return SceneObject::Create(name)->GetTransform(); }

// The text is captured by value, because the handler runs in a later frame, when the argument may
// be gone.
Tween::DoneHandler Says(const std::string& what) {
    return [what](const Tween::Handle&) { See(what); };
}

// A record that isn't derived from Object. Scripts and tweens reach its offset only through a getter and a setter, which counts its calls.
struct View {
    Vector3 Offset{1, 2, 3};
    float Speed = 1;
    int Writes = 0;
    // Being const, it can be registered and looked up, but Tween::Property throws a TypeError for
    // it.
    const float Fixed = 1;
    Vector3 GetOffset() const { return Offset; }
    void SetOffset(const Vector3& offset) { Offset = offset, ++Writes; }
    static const Class<View> s_Class;
};
const Class<View> View::s_Class("Test.View", [](Builder<View>& c) {
    c.Property("offset", &View::GetOffset, &View::SetOffset);
    c.Variable("speed", &View::Speed);
    c.Variable("fixed", &View::Fixed);
    c.Variable("writes", &View::Writes);
});

// Registers nothing but its base, so "offset" and "speed" are found only if the search for a name
// goes on into the base class.
struct WideView : View {
    static const Class<WideView> s_Class;
};
const Class<WideView> WideView::s_Class("Test.WideView", [](Builder<WideView>& c) { c.Base<View>(); });

}  // namespace

TEST(Tween, MovesEveryKindOfValueToItsTarget) {
    FrameLoop loop(0.25);
    loop.Run();
    Transform& thing = Place();
    Transform& parent = Place("Parent");
    parent.SetPosition({10, 0, 0});
    thing.SetParent(&parent);
    thing.SetPosition({0, 0, 0});
    thing.SetEulerAngles({0, 350, 0});
    RectTransform& element = RectTransform::OfOrMake(*SceneObject::Create("Element"));
    Material& material = *new Material;
    material.SetMainColor({0, 0, 0, 1});
    AudioSource& sound = *SceneObject::Create("Sound")->AddComponent<AudioSource>();

    for (const Tween::Handle& tween :
         {Tween::WorldPosition(thing, {4, 8, 0}, 1), Tween::WorldRotation(thing, Quaternion::Euler(0, 30, 0), 1),
          Tween::LocalScale(thing, {3, 3, 1}, 1), Tween::AnchoredPosition(element, {40, -4}, 1),
          Tween::MaterialColor(material, "_Color", {1, 0.5f, 0, 0}, 1), Tween::Volume(sound, 0, 1)})
        tween->SetEasing(Easing::Linear)->Start();
    EXPECT_EQ(thing.Position(), (Vector3{0, 0, 0}));

    loop.Run();
    EXPECT_EQ(thing.Position(), (Vector3{1, 2, 0}));
    // From 350 to 30 degrees it is 40 by way of 360, so a quarter is 10 and ends at 360, which
    // reads as 0. The long way back would give 270.
    EXPECT_NEAR(thing.EulerAngles().y, 0, 0.01);  // the shorter way, past 360
    EXPECT_EQ(thing.LocalScale(), (Vector3{1.5f, 1.5f, 1}));
    EXPECT_EQ(element.AnchoredPosition(), (Vector2{10, -1}));
    EXPECT_EQ(material.MainColor(), (Color{0.25f, 0.125f, 0, 0.75f}));
    EXPECT_EQ(sound.Volume(), 0.75f);
    loop.Run(3);
    EXPECT_EQ(thing.Position(), (Vector3{4, 8, 0}));
    EXPECT_NEAR(thing.EulerAngles().y, 30, 0.01);
    EXPECT_EQ(element.AnchoredPosition(), (Vector2{40, -4}));
    EXPECT_EQ(sound.Volume(), 0);
}

// A bar that fills: players see each step, and listeners hear of it.
TEST(Tween, WritesRegisteredPropertiesThroughTheirSetters) {
    FrameLoop loop;
    loop.Run();
    Slider& bar = *SceneObject::Create("Bar")->AddComponent<Slider>();
    std::vector<float> heard;
    bar.OnValueChanged.Add([&](float value) { heard.push_back(value); });
    Tween::Property(bar, "Value", 0.9f, 1)->SetEasing(Easing::Linear)->OnDone(Says("full"))->Start();
    // At 1/60 s a frame, 1 s is 60 frames. After 59 the tween can't be done, after 61 it must be,
    // whichever side of 1 s the rounded sum falls on in the 60th.
    loop.Run(59);
    EXPECT_THAT(Seen(), ElementsAre());
    loop.Run(2);
    EXPECT_EQ(Seen().size(), 1u);
    EXPECT_EQ(bar.Value(), 0.9f);
    EXPECT_GE(heard.size(), 60u);

    const auto view = std::make_shared<WideView>();
    Tween::Property(view, "offset", Vector3{1, 2, 7}, 0.05f)->SetEasing(Easing::Linear)->Start();
    Tween::Property(view, "speed", 10, 0.05f)->SetEasing(Easing::Linear)->Start();
    loop.Run(3);
    EXPECT_EQ(view->Offset, (Vector3{1, 2, 7}));
    EXPECT_EQ(view->Speed, 10);
    // 0.05 s is three frames, so the setter runs once in each of them, and not in Start as well.
    EXPECT_EQ(view->Writes, 3);

    // Wrong names and types are refused when the tween is made, not when it is started.
    EXPECT_THROW(Tween::Property(bar, "valu", 1, 1), KeyError);
    EXPECT_THROW(Tween::Property(bar, "Value", Vector3{}, 1), TypeError);
    EXPECT_THROW(Tween::Property(bar, "Interactable", 1, 1), TypeError);
    EXPECT_THROW(Tween::Property(view, "fixed", 1, 1), TypeError);
    EXPECT_THROW(Tween::Property(view, "writes", 1, 1), TypeError);
}

// 20 legs of 0.1 s are 6 frames each, so after frame 1 the last one ends in frame 121. If each of
// the 19 handovers cost a frame, it would be frame 140, beyond the end of the run.
TEST(Tween, LegsThatFollowEachOtherLoseNoFrame) {
    FrameLoop loop;
    loop.Run();
    Transform& icon = Place();
    int legs = 0;
    // The first handler makes a new tween, which then starts itself again until the count is 20,
    // so both ways of going on have to keep the time. The repeated legs have no distance left, but
    // still take their full 0.1 s.
    Tween::WorldPosition(icon, {1, 0, 0}, 0.1f)
        ->OnDone([&](const Tween::Handle&) {
            if (++legs < 20)
                Tween::WorldPosition(icon, {legs + 1.0f, 0, 0}, 0.1f)
                    ->OnDone([&](const Tween::Handle& leg) {
                        if (++legs < 20)
                            leg->Start();
                        else
                            See("there");
                    })
                    ->Start();
        })
        ->Start();
    loop.RunTo(130);
    EXPECT_THAT(Seen(), ElementsAre("121 there"));
}

// A tween that takes no time ends in the next Tween::RunFrame, never inside Start, and can't hang the game by starting itself again.
TEST(Tween, WithoutDurationEndsInTheFirstPass) {
    FrameLoop loop;
    loop.Run();
    Transform& thing = Place();
    for (const float seconds : {0.0f, -1.0f, std::nanf("")}) {
        thing.SetPosition({0, 0, 0});
        int ends = 0;
        const Tween::Handle tween =
            Tween::WorldPosition(thing, {1, 0, 0}, seconds)->OnDone([&](const Tween::Handle& ended) { ++ends, ended->Start(); })->Start();
        EXPECT_EQ(thing.Position(), (Vector3{0, 0, 0}));
        loop.Run();
        EXPECT_EQ(thing.Position(), (Vector3{1, 0, 0}));
        loop.Run(2);
        EXPECT_EQ(ends, 3);
        // The tween starts itself again at each end, and its handler refers to `ends`, which dies
        // with this round of the loop. So it has to be stopped here.
        tween->Stop();
    }
}

TEST(Tween, OfTwoTheNewerWinsWhateverBecomesOfTheOther) {
    FrameLoop loop(0.25);
    loop.Run();
    Transform& thing = Place();
    const auto to = [&](float x) { return Tween::WorldPosition(thing, {x, 0, 0}, 1)->SetEasing(Easing::Linear); };
    const Tween::Handle old = to(4)->Start(), young = to(-4)->Start();
    loop.Run();
    EXPECT_EQ(thing.Position().x, -1);
    old->Start();  // begins again where the object is, and is now the newer one
    loop.Run();
    // The old tween now goes from -1 to 4, so a quarter of the way is 1.25 and x becomes 0.25. The
    // young one is at -2 in this frame, but is overwritten.
    EXPECT_EQ(thing.Position().x, -1 + 1.25f);
    old->Stop();
    old->Stop();
    loop.Run();
    // The young tween has kept its own start and time all along: three quarters of the way from 0
    // to -4.
    EXPECT_EQ(thing.Position().x, -3);
    young->Stop();
    loop.Run();
    EXPECT_EQ(thing.Position().x, -3);
}

TEST(Tween, EndsSilentlyWithWhatItMovesButNotWhenThatIsSwitchedOff) {
    FrameLoop loop;
    loop.Run();
    Transform &gone = Place(), &hidden = Place();
    Tween::WorldPosition(gone, {1, 0, 0}, 0.1f)->OnDone(Says("gone"))->Start();
    Tween::WorldPosition(hidden, {1, 0, 0}, 0.1f)->OnDone(Says("hidden"))->Start();
    Tween::WorldPosition(hidden, {1, 0, 0}, 0.1f)->OnDone(Says("stopped"))->Start()->Stop();
    Slider& bar = *SceneObject::Create("Bar")->AddComponent<Slider>();
    // The tween's own write calls this listener, which destroys the slider in the middle of the
    // step. The tween then has to end without calling its handler and without an error.
    bar.OnValueChanged.Add([&](float) { DestroyNow(&bar.GetSceneObject()); });
    Tween::Property(bar, "Value", 1, 0)->OnDone(Says("bar"))->Start();
    const Logged logged;
    loop.Run(2);
    Destroy(&gone.GetSceneObject());
    hidden.GetSceneObject().SetActive(false);
    loop.Run(10);
    EXPECT_EQ(hidden.Position(), (Vector3{1, 0, 0}));
    EXPECT_THAT(Seen(), ElementsAre("7 hidden"));
    EXPECT_THAT(logged.Lines, ElementsAre());
}

TEST(Tween, FollowsGameTimeUnlessToldOtherwise) {
    FrameLoop loop(0.25);
    loop.Run();
    Transform &scaled = Place(), &unscaled = Place(), &even = Place();
    EXPECT_EQ(Tween::DefaultEasing(), Easing::QuarticIn);
    Clock::SetTimeScale(0.5f);
    Tween::WorldPosition(scaled, {1, 0, 0}, 1)->Start();
    Tween::WorldPosition(unscaled, {1, 0, 0}, 1)->SetUnscaled()->Start();
    Tween::SetDefaultEasing(Easing::Linear);
    Tween::WorldPosition(even, {1, 0, 0}, 1)->Start();
    loop.Run(2);
    // Two frames are 0.5 s, or 0.25 s of game time at half speed. QuarticIn gives 0.25^4 = 1/256
    // and, unscaled, 0.5^4 = 1/16. The default set later doesn't touch these two tweens; the third
    // is linear and stands at 1/4.
    EXPECT_EQ(scaled.Position().x, 1 / 256.0f);
    EXPECT_EQ(unscaled.Position().x, 1 / 16.0f);
    EXPECT_EQ(even.Position().x, 1 / 4.0f);
    Clock::SetTimeScale(0);
    loop.Run(8);
    EXPECT_EQ(even.Position().x, 1 / 4.0f);
    EXPECT_EQ(unscaled.Position().x, 1);
}

TEST(Tween, ErrorsInHandlersAreLoggedAndTheOthersGoOn) {
    FrameLoop loop;
    loop.Run();
    Transform& thing = Place();
    const Logged logged;
    Tween::WorldPosition(thing, {}, 0)->OnDone([](const Tween::Handle&) { throw std::runtime_error("bad"); })->Start();
    Tween::WorldPosition(thing, {}, 0)->OnDone(Says("good"))->Start();
    loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("2 good"));
    EXPECT_THAT(logged.Lines, ElementsAre(testing::StartsWith("exception: bad")));
}

TEST(Tween, DelayedActionsRunOnceUnlessTheirOwnerIsGone) {
    FrameLoop loop;
    loop.Run();
    SceneObject &owner = *SceneObject::Create("Owner"), &gone = *SceneObject::Create("Gone");
    // 0.05 s is three frames after frame 1, hence 4. An action without delay runs in the next
    // frame, and so does one that it asks for itself, even with a negative delay: 2, then 3.
    Tween::CallLater(0.05f, [] { See("0.05 s"); });
    Tween::CallLater(0, {&owner, [] {
                             See("0 s");
                             Tween::CallLater(-1, [] { See("after it"); });
                         }});
    Tween::CallLater(0.05f, {&gone, [] { See("never"); }});
    EXPECT_THAT(Seen(), ElementsAre());
    owner.SetActive(false);
    Destroy(&gone);
    loop.Run(10);
    EXPECT_THAT(Seen(), ElementsAre("2 0 s", "3 after it", "4 0.05 s"));
}

// A component that starts a slide of 0.3 s may count the time itself. When it has counted more than 0.3 s, the tween has to have ended,
// whatever the frame times are: else the next slide would begin before the page has arrived.
TEST(Tween, IsOverWhenWhoeverBeganItHasCountedItsTime) {
    FrameLoop loop;
    Witness* carousel = Witness::Create("Carousel");
    Transform& page = Place();
    loop.Run();
    unsigned seed = 1;
    int slides = 0, late = 0;
    for (int slide = 0; slide < 200; ++slide) {
        bool isMoving = true, isOver = false;
        float counted = 0;
        Tween::WorldPosition(page, {slide * 1.0f, 0, 0}, 0.3f)->OnDone([&](const Tween::Handle&) { isMoving = false; })->Start();
        carousel->Do("updates", [&] {
            counted += Clock::DeltaTime();
            if (isOver || !(counted > 0.3f))
                return;
            isOver = true;
            ++slides;
            // Counts a slide as late if its handler hasn't run yet. For none to be late, the tween
            // must already have taken in the frame whose DeltaTime was just added.
            late += isMoving;
        });
        while (!isOver) {
            // The sequence is fixed, so the frame times, from 0.001 to 0.050 s, are the same in
            // each run. The first step gives seed = 1015568748, whose upper half is 15496; modulo
            // 50 that is 46, hence 0.047 s.
            seed = seed * 1664525 + 1013904223;
            Clock::SetFixedFrameTime(0.001 + (seed >> 16) % 50 * 0.001);
            loop.Run();
        }
        // The action refers to variables of this round, so it has to be taken off before they go.
        carousel->Do("updates", nullptr);
        loop.Run();
    }
    EXPECT_EQ(slides, 200);
    EXPECT_EQ(late, 0);
}

// OnDone also takes a function of a script, which is called with the tween.
TEST_F(ScriptFixture, HearWhenATweenHasEnded) {
    FrameLoop loop;
    loop.Run();
    Run("function Ended(...) Result = select('#', ...) .. tostring((...) ~= nil) end");
    Tween::WorldPosition(Place(), {}, 0)->OnDone(State->Find("Ended").As<ScriptFunction>())->Start();
    loop.Run();
    EXPECT_EQ(Run("return Result"), "1true");
}
