/*
 * Runs tweens with fixed frame times and checks their values, their listeners and how they switch
 * themselves off. Begin takes or adds a tween on an object and shows the start value, or the end
 * value if the duration is 0. Each step then adds the frame time divided by the duration to a
 * factor, which the easing turns into the value. A tween played once ends when its factor goes
 * beyond 1, not when it reaches it. The last tests do the same through Lua.
 */
#include "client/anim/tweens/elements/uTweenAlpha.h"
#include "client/anim/tweens/elements/uTweenColor.h"
#include "client/anim/tweens/places/uTweenLocalPosition.h"
#include "client/anim/tweens/places/uTweenWorldPosition.h"
#include "client/anim/tweens/uTweenFloat.h"
#include "client/anim/tweens/uTweenVector3.h"
#include "engine/object/Class.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/Print.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;

namespace {

SceneObject& Thing() { return *SceneObject::Create("Thing"); }

// Notes the message that a tween sends to its eventReceiver at its end.
class Postbox : public Behaviour {
public:
    void Arrived(uTweener* tween) { See("message " + std::to_string(tween == uTweener::current.Get())); }

private:
    static const Class<Postbox> s_Class;
};
// The tween finds the method by the text in callWhenFinished, so the name registered here must
// equal the one that the test sets.
const Class<Postbox> Postbox::s_Class("Test.Postbox", [](Builder<Postbox>& c) {
    c.Base<Behaviour>();
    c.Function("Arrived", &Postbox::Arrived);
});

Callback<void()> Says(const std::string& what) {
    return [what] { See(what); };
}

}  // namespace

TEST(Tweener, GoesItsWayOnceAndTellsEverybody) {
    FrameLoop loop(0.25);
    loop.Run();
    SceneObject& thing = Thing();
    uTweenFloat& tween = *uTweenFloat::Begin(thing, 2, 4, 1, 0);
    tween.AddOnFinished(Says("finished"));
    tween.SetActionOnFinished([] { throw std::runtime_error("bad"); });
    tween.onActionWhenFinished.Add(Says("action"));
    tween.eventReceiver = &Thing();
    tween.eventReceiver->AddComponent<Postbox>();
    tween.callWhenFinished = "Arrived";
    EXPECT_EQ(tween.Value(), 2);
    std::vector<float> values;
    tween.onUpdate = [&] { values.push_back(tween.Value()); };
    // The loop has run one frame before, so these are frames 2 to 5. A step is a quarter of the
    // way from 2 to 4, thus 0.5. The fourth step brings the factor to exactly 1, and only the
    // fifth goes beyond it and ends the tween, which is why 4 is noted twice.
    loop.Run(4);
    // In the first frame, the tween takes two steps: one in OnStarted, and one in OnFrame.
    EXPECT_THAT(values, ElementsAre(2.5f, 3, 3.5f, 4, 4));
    EXPECT_THAT(Seen(), ElementsAre("5 finished", "5 action", "5 message 1"));
    EXPECT_FALSE(tween.IsEnabled());
    EXPECT_FALSE(uTweener::current);

    // Begin takes the same tween again. The tween keeps its listeners, but no longer sends the message.
    EXPECT_EQ(uTweenFloat::Begin(thing, 0, 1, 0.1f, 0), &tween);
    loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("6 finished", "6 action"));
    // With a duration of 0, Begin sets the end value at once, and the listeners of the tween's end aren't called.
    uTweenFloat::Begin(thing, 0, 7, 0, 0);
    EXPECT_EQ(tween.Value(), 7);
    loop.Run();
    EXPECT_THAT(Seen(), ElementsAre());
}

TEST(Tweener, WaitsForItsDelayAfterEverySwitchingOn) {
    FrameLoop loop(0.25);
    loop.Run();
    uTweenFloat& tween = *uTweenFloat::Begin(Thing(), 0, 8, 2, 0.5f);
    int updates = 0;
    tween.onUpdate = [&] { ++updates; };
    // Two frames of 0.25 s use up the delay. The third moves the tween by 0.25 / 2 of the way to
    // 8, which is 1. Switching it off and on starts the delay anew but keeps the factor, so after
    // two more silent frames the value goes on to 2.
    loop.Run(2);
    EXPECT_EQ(updates, 0);
    loop.Run();
    EXPECT_EQ(tween.Value(), 1);
    tween.SetEnabled(false);
    tween.SetEnabled(true);
    loop.Run(2);
    EXPECT_EQ(tween.Value(), 1);
    loop.Run();
    EXPECT_EQ(tween.Value(), 2);

    // Without ignoreTimeScale, the tween follows game time, which stands still while the time scale is 0.
    tween.ignoreTimeScale = false;
    Clock::SetTimeScale(0);
    tween.ResetToBeginning();
    loop.Run(5);
    EXPECT_EQ(tween.Value(), 0);
}

TEST(Tweener, PlaysInAnyDirectionAndStyle) {
    FrameLoop loop(0.25);
    loop.Run();
    uTweenFloat& tween = *uTweenFloat::Begin(Thing(), 0, 1, 1, 0);
    loop.Run();
    // Puts the tween at a factor, runs frames and returns the new factor, which shows what a step
    // of 0.25 does near either end.
    const auto after = [&](float factor, int frames) {
        tween.SetTweenFactor(factor);
        loop.Run(frames);
        return tween.TweenFactor();
    };
    tween.style = uTweener::Style::Loop;
    // Loop keeps what goes over the end: 0.875 + 0.25 = 1.125 becomes 0.125. PingPong folds it
    // back: 1.125 becomes 0.875 and the direction reverse; then 0.125 - 0.25 = -0.125 becomes
    // 0.125 and the direction forward.
    EXPECT_FLOAT_EQ(after(0.875f, 1), 0.125f);
    tween.style = uTweener::Style::PingPong;
    EXPECT_FLOAT_EQ(after(0.875f, 1), 0.875f);
    EXPECT_EQ(tween.GetDirection(), Direction::Reverse);
    EXPECT_FLOAT_EQ(after(0.125f, 1), 0.125f);
    EXPECT_EQ(tween.GetDirection(), Direction::Forward);

    // Toggle turns the tween round. Only at its start, it always goes forward.
    tween.style = uTweener::Style::Once;
    tween.Toggle();
    EXPECT_EQ(tween.GetDirection(), Direction::Reverse);
    EXPECT_EQ(after(0.125f, 1), 0);
    EXPECT_FALSE(tween.IsEnabled());
    tween.Toggle();
    tween.duration = 0.5f;
    EXPECT_EQ(tween.AmountPerDelta(), 2);
    EXPECT_EQ(after(0, 1), 0.5f);
    // Play takes a step at once. A reset goes to where the tween's last direction starts: at 0 for forward, at 1 for reverse.
    tween.PlayReverse();
    EXPECT_EQ(tween.Value(), 0);
    tween.PlayForward();
    // With true as the second argument, the tween is reset before it turns. Its last direction was
    // forward, so it goes to 0, and the step in reverse leaves the way at once and ends it.
    tween.Play(false, true);
    EXPECT_EQ(tween.Value(), 0);
    EXPECT_FALSE(tween.IsEnabled());
    tween.ResetToBeginning();
    EXPECT_EQ(tween.Value(), 1);

    // A loop in reverse doesn't begin again: it stays at the value 0, and enabled. With a duration of 0, Play shows the end of its
    // direction at once.
    tween.style = uTweener::Style::Loop;
    tween.PlayReverse();
    loop.Run(9);
    EXPECT_EQ(tween.Value(), 0);
    EXPECT_TRUE(tween.IsEnabled());
    tween.style = uTweener::Style::Once;
    tween.duration = 0;
    tween.PlayForward();
    EXPECT_EQ(tween.Value(), 1);
    tween.PlayReverse();
    EXPECT_EQ(tween.Value(), 0);
}

TEST(Tweener, ItsCurveShapesItsOwnResult) {
    FrameLoop loop;
    uTweenFloat& tween = *uTweenFloat::Begin(Thing(), 0, 1, 1, 0);
    tween.method = EaseType::none;
    tween.Sample(0.3f, false);
    EXPECT_FLOAT_EQ(tween.Value(), 0.3f);
    // The keys give two straight lines, from (0, 0) to (0.5, 0.8) with slope 1.6 and on to (1, 1)
    // with slope 0.4. The curve is applied to its own result: 0.5 gives 0.8, and 0.8 gives 0.8 +
    // 0.3 * 0.4 = 0.92.
    tween.animationCurve = Curve({{0, 0, 1.6f, 1.6f}, {0.5f, 0.8f, 1.6f, 0.4f}, {1, 1, 0.4f, 0.4f}});
    tween.Sample(0.5f, false);
    EXPECT_FLOAT_EQ(tween.Value(), 0.92f);
}

TEST(Tweener, BeginTakesTheFirstOfGroupZero) {
    FrameLoop loop;
    SceneObject& thing = Thing();
    uTweenFloat* const grouped = thing.AddComponent<uTweenFloat>();
    grouped->tweenGroup = 2;
    uTweenFloat* const free = thing.AddComponent<uTweenFloat>();
    EXPECT_EQ(uTweenFloat::Begin(thing, 0, 1, 1, 0), free);
    // Now no tween is in group 0, so Begin adds a third one. With the component that the object
    // started with, that makes four.
    free->tweenGroup = 1;
    EXPECT_NE(uTweenFloat::Begin(thing, 0, 1, 1, 0), grouped);
    EXPECT_EQ(thing.Components().size(), 4u);
    EXPECT_FALSE(grouped->TweenFactor());
}

// A listener may begin the tween again, end it once more, destroy its object, or throw.
TEST(Tweener, ListenersMayUseAndDestroyIt) {
    FrameLoop loop(0.25);
    loop.Run();
    SceneObject& thing = Thing();
    uTweenFloat& tween = *uTweenFloat::Begin(thing, 0, 1, 0, 0);
    int ends = 0;
    tween.SetActionOnFinished([&] {
        // The first two ends begin the tween again, the third doesn't. PlayForward then ends it
        // once more inside its own listener, and this nested end must not call the listener again,
        // or ends would go beyond 3.
        if (++ends < 3)
            uTweenFloat::Begin(thing, 0, 1, 0.25f, 0);
        tween.PlayForward();
    });
    tween.PlayForward();
    EXPECT_EQ(ends, 1);
    loop.Run(6);
    EXPECT_EQ(ends, 3);

    // An exception from onFinished reaches the caller and keeps the action from being called, so
    // ends stays at 3. One from onUpdate, further down, doesn't prevent the end, and ends becomes
    // 4.
    tween.onFinished = [] { throw std::runtime_error("bad"); };
    EXPECT_THROW(tween.PlayForward(), std::runtime_error);
    EXPECT_FALSE(uTweener::current);

    tween.onFinished = nullptr;
    uTweenFloat::Begin(thing, 0, 1, 0.1f, 0);
    tween.onUpdate = [] { throw std::runtime_error("bad"); };
    loop.Run();
    EXPECT_EQ(ends, 4);
    EXPECT_FALSE(tween.IsEnabled());

    uTweenFloat::Begin(thing, 0, 1, 0.1f, 0);
    // The object is gone after onUpdate, yet the listener of the end is still called: ends goes
    // from 4 to 5.
    tween.onUpdate = [&] { DestroyNow(&thing); };
    loop.Run();
    EXPECT_EQ(ends, 5);
    EXPECT_FALSE(uTweener::current);
}

TEST(Tweener, MovesThingsInTheWorldAndInTheirParent) {
    FrameLoop loop(0.25);
    loop.Run();
    SceneObject &thing = Thing(), &parent = Thing();
    parent.GetTransform().SetPosition({0, 5, 0});
    thing.SetParent(&parent);
    Transform& place = thing.GetTransform();
    uTweenWorldPosition& world = *uTweenWorldPosition::Begin(thing, {0, 0, 0}, {10, 0, 0}, 1, 0);
    EXPECT_EQ(place.Position(), (Vector3{0, 0, 0}));
    loop.Run();
    EXPECT_EQ(place.Position(), (Vector3{5, 0, 0}));
    world.SetStartToCurrentValue();
    EXPECT_EQ(world.from, (Vector3{5, 0, 0}));
    world.SetCurrentValueToEnd();
    EXPECT_EQ(place.Position(), (Vector3{10, 0, 0}));
    // Otherwise both tweens would set the position of the same object in the frames below.
    world.SetEnabled(false);

    // An easing may carry the object beyond the end of its way for a while.
    uTweenLocalPosition& local = *uTweenLocalPosition::Begin(thing, {0, 0, 0}, {0, 0, 1}, 1, 0);
    local.method = EaseType::easeOutBack;
    loop.Run();
    EXPECT_GT(place.LocalPosition().z, 1.05f);
    loop.Run(3);
    EXPECT_EQ(place.LocalPosition(), (Vector3{0, 0, 1}));
    EXPECT_EQ(place.Position(), (Vector3{0, 5, 1}));

    uTweenVector3& read = *uTweenVector3::Begin(thing, {0, 0, 0}, {2, 4, 6}, 1, 0);
    read.Sample(0.5f, false);
    EXPECT_EQ(read.Value(), (Vector3{1, 2, 3}));
}

// An image with two child images, one of them inactive, all with the same colour and alpha 1, so a
// changed alpha shows which of them a tween has touched. Members are set up in their order below:
// the loop first, then the images.
class GraphicTween : public testing::Test {
protected:
    GraphicTween() {
        for (Image* image : {Panel, Shown, Hidden})
            image->SetColor({1, 0.5f, 0, 1});
        Shown->GetSceneObject().SetParent(&Panel->GetSceneObject());
        Hidden->GetSceneObject().SetParent(&Panel->GetSceneObject());
        Hidden->GetSceneObject().SetActive(false);
        Loop.Run();
    }
    std::vector<float> Alphas() const { return {Panel->GetColor().a, Shown->GetColor().a, Hidden->GetColor().a}; }

    FrameLoop Loop{0.25};
    Image* const Panel = Thing().AddComponent<Image>();
    Image* const Shown = Thing().AddComponent<Image>();
    Image* const Hidden = Thing().AddComponent<Image>();
};

TEST_F(GraphicTween, ColoursAnObjectAndAllThatIsActiveBelow) {
    uTweenColor& tween = *Panel->GetSceneObject().AddComponent<uTweenColor>();
    EXPECT_EQ(tween.Value(), Color::White);
    tween.includeChildren = true;
    uTweenColor::Begin(Panel->GetSceneObject(), Color::Clear, Color::Black, 0.5f, 0);
    // The inactive image isn't touched, not even after it is switched on below: the tween keeps to
    // the images that it found at Begin, and goes on when one of them is destroyed.
    EXPECT_THAT(Alphas(), ElementsAre(0, 0, 1));
    Hidden->GetSceneObject().SetActive(true);
    DestroyNow(Panel);
    tween.method = EaseType::easeOutElastic;  // goes beyond its end, the colour doesn't
    Loop.Run();
    EXPECT_EQ(Shown->GetColor(), Color::Black);
    EXPECT_EQ(Hidden->GetColor(), (Color{1, 0.5f, 0, 1}));

    uTweenColor::Begin(Thing(), Color::Clear, Color::Black, 0, 0)->target = &Shown->GetSceneObject();
}

TEST_F(GraphicTween, FadesGraphicsAndNothingElseOfThem) {
    uTweenAlpha* tween = uTweenAlpha::Begin(Panel->GetSceneObject(), 0, 1);
    EXPECT_THAT(Alphas(), ElementsAre(0, 1, 1));
    Loop.Run();
    EXPECT_THAT(Alphas(), ElementsAre(0.5f, 1, 1));
    EXPECT_EQ(Panel->GetColor(), (Color{1, 0.5f, 0, 0.5f}));
    tween->method = EaseType::easeOutBack;
    Loop.Run();
    // Unlike the colour tween, the alpha tween doesn't limit its value: at a factor of 0.75,
    // easeOutBack gives about 1.064.
    EXPECT_GT(Panel->GetColor().a, 1);

    tween = Shown->GetSceneObject().AddComponent<uTweenAlpha>();
    tween->includeChildren = true;
    uTweenAlpha::Begin(Shown->GetSceneObject(), 1, 0.25f, 0);
    EXPECT_EQ(Shown->GetColor().a, 0.25f);
    EXPECT_FALSE(tween->IsEnabled());
}

TEST_F(GraphicTween, FadesACanvasGroupAsOne) {
    auto* const group = Panel->GetSceneObject().AddComponent<CanvasGroup>();
    uTweenAlpha& tween = *uTweenAlpha::Begin(Panel->GetSceneObject(), 0.5f, 0, 1, 0.25f);
    EXPECT_EQ(group->Alpha(), 0.5f);
    EXPECT_THAT(Alphas(), ElementsAre(0.5f, 1, 1));
    // One frame for the delay and two steps of 0.25 bring the group from 0.5 halfway to 0. The
    // image got the start value at Begin but doesn't change in these frames, nor after the group
    // is destroyed: the tween doesn't turn to the image instead.
    Loop.Run(3);
    EXPECT_EQ(group->Alpha(), 0.25f);
    EXPECT_THAT(Alphas(), ElementsAre(0.5f, 1, 1));
    DestroyNow(group);
    Loop.Run(3);
    EXPECT_EQ(tween.Value(), 0);
    EXPECT_THAT(Alphas(), ElementsAre(0.5f, 1, 1));
}

TEST_F(GraphicTween, ACanvasGroupIsThereAfterOneLongFrame) {
    auto* const group = Panel->GetSceneObject().AddComponent<CanvasGroup>();
    group->SetAlpha(0);
    auto* const tween = Panel->GetSceneObject().AddComponent<uTweenAlpha>();  // without Begin, as in a template
    // The frame is longer than the whole tween, so the group must be found before the tween ends
    // in that same frame, or it would stay at alpha 0.
    tween->to = 1;
    tween->duration = 0.1f;
    Loop.Run();
    EXPECT_EQ(group->Alpha(), 1);
    EXPECT_FALSE(tween->IsEnabled());
}

class TweenerScript : public ScriptFixture {
protected:
    TweenerScript() {
        Loop.Run();
        State->Globals().Set("thing", &Object);
        State->Globals().Set("hear", ScriptValue());
        // hear(what) returns a listener that adds its text to the global heard, so one string
        // tells who was called and in which order.
        State->DoString("heard = '' function hear(what) return function() heard = heard .. what end end");
    }
    FrameLoop Loop{0.25};
    SceneObject& Object = Thing();
};

TEST_F(TweenerScript, BeginsAndControlsTweens) {
    Run("tween = Motiva.uTweenWorldPosition.Begin(thing, Vector3(0, 0, 0), Vector3(4, 0, 0))");
    EXPECT_EQ(Run("return tween.duration .. ' ' .. tween.delay .. ' ' .. tween.value.x .. ' ' .. tween.to.x"), "1 0 0 4");
    // f is kept in a global because RemoveOnFinished needs the very function that was added. What
    // is left is g, then the actions a and b in the order of adding.
    Run("f = hear('f') tween:AddOnFinished(f) tween:AddOnFinished(hear('g')) tween:RemoveOnFinished(f) "
        "tween:SetActionOnFinished(hear('a')) tween.onActionWhenFinished = tween.onActionWhenFinished + hear('b')");
    Loop.Run(4);
    EXPECT_EQ(Run("return heard"), "gab");
    EXPECT_EQ(Object.GetTransform().Position(), (Vector3{4, 0, 0}));

    // A tween can take over the listeners of another one; nil removes them.
    Run("heard = '' other = Motiva.uTweenFloat.Begin(thing, 0, 1, 0, 0) other:SetOnFinished(tween.onFinished) "
        "tween:SetOnFinished(nil) tween:SetActionOnFinished(nil) tween.tweenFactor = 1 other:Play(true) tween:Play(true, false)");
    EXPECT_EQ(Run("return heard .. tween.onFinished.Count"), "g0");

    EXPECT_EQ(Run("tween.method = Motiva.EaseType.easeOutBack tween.style = Motiva.uTweener.Style.PingPong "
                  "return tween.method + tween.style"),
              "30");
    EXPECT_EQ(Run("tween.callWhenFinished = 'Arrived' local name = tween.callWhenFinished tween.callWhenFinished = nil "
                  "return tween.callWhenFinished == nil and name"),
              "Arrived");
    EXPECT_EQ(Run("return tween.direction == Motiva.Direction.Forward and tween.amountPerDelta"), "1");
    EXPECT_EQ(Run("other.to = 5 other:SetCurrentValueToEnd() return other.value"), "5");
    EXPECT_EQ(Run("return Motiva.uTweener.current == nil"), "True");
    EXPECT_EQ(Run("local tween = Motiva.uTweenAlpha.Begin(thing, 0, 1, 2) tween.includeChildren = true "
                  "return tween.duration .. tostring(tween.includeChildren) .. tween.value"),
              "2true0");
}

TEST_F(TweenerScript, HearsOfWrongArguments) {
    for (const std::string name : {"Alpha", "LocalPosition", "WorldPosition"})
        for (const std::string arguments : {"thing, 0", "thing, 0, 1, 1, 0, 0", "thing, 'x', 1", "nil, 0, 1"})
            EXPECT_EQ(
                Run("Motiva.uTween" + name + ".Begin(" + arguments + ")"), "invalid arguments to method: Motiva.uTween" + name + ".Begin");
    EXPECT_EQ(Run("Motiva.uTweenFloat.Begin(thing, 0, 1)"), "no overload for method takes '3' arguments");
    EXPECT_EQ(Run("tween = Motiva.uTweenFloat.Begin(thing, 0, 1, 1, 0) tween.amountPerDelta = 1"),
              "Motiva.uTweenFloat doesn't let scripts write 'amountPerDelta'");
}

// When onUpdate throws at a tween's end, onActionWhenFinished is called all the same. Here both play the other tween, whose end calls two
// more callbacks. Each level catches the stack overflow and goes on with its next callback. Without a limit to such overflows, the calls
// would double with each level, and the game would hang.
TEST_F(TweenerScript, ThatBeginEachOtherComeToAnEnd) {
    // With a duration of 0, PlayForward reaches the end within the call, so both callbacks of a
    // tween run before it returns, and the calls nest without a frame between them.
    Run("a, b = Motiva.uTweenFloat.Begin(thing, 0, 1, 0, 0), Motiva.uTweenFloat.Begin(SceneObject.New('other'), 0, 1, 0, 0) "
        "local function playA() a:PlayForward() end "
        "local function playB() b:PlayForward() end "
        "a.onUpdate, a.onActionWhenFinished, b.onUpdate, b.onActionWhenFinished = playB, playB, playA, playA "
        "playA()");
    EXPECT_THAT(Logged.at(0).Text, testing::HasSubstr("stack overflow"));
    // After the overflow, a must still play and call its listener, so the broken-off calls may
    // leave nothing behind that blocks it.
    EXPECT_EQ(Run("a.onUpdate, a.onActionWhenFinished = nil, hear('again') a:PlayForward() return heard"), "again");
}
