/*
 * Checks exactly which events the handlers get, and in which order. A test puts touches or mouse
 * moves into InputFeed and runs a frame. The EventSystem then asks Caster what lies under the
 * pointer, and Caster looks through the rectangles of the Area components. The handlers on the
 * objects found derive from Hearer, which records a text such as "down button", and InNextFrame
 * returns the texts of one frame. Hearer::OnHeard lets a test step in during an event.
 */
#include "engine/events/EventHandlers.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Rect.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;

// The order in which pointers cause events, frame by frame, through real frames.

namespace {

// Things under the pointer are rectangles on the screen here; the last one made lies in front.
struct Area : Behaviour {
    static const Class<Area> s_Class;
    Rect Pixels;
};

struct Caster : RayCaster {
    static const Class<Caster> s_Class;
    // The areas are given in pixels of the screen, so no camera is needed to find them.
    Camera* EventCamera() const override { return nullptr; }
    // Reports the areas under the point from front to back, and stops as soon as the visitor
    // returns false.
    void Cast(Vector2 point, const Visitor& visitor) override {
        std::vector<Component*> areas = SceneObject::FindComponents(Class<Area>::Info());
        // The highest id comes first, which puts the object made last in front. Without sorting,
        // the result would hang on the order in which FindComponents returns the areas.
        std::ranges::sort(areas, [](Component* a, Component* b) { return a->Id() > b->Id(); });
        for (Component* area : areas)
            if (static_cast<Area*>(area)->Pixels.Contains(point) && !visitor({.Object = &area->GetSceneObject(), .Caster = this}))
                return;
    }
};

// Base of handlers that record each event with the name of their object.
struct Hearer : Behaviour {
    // Shared by all hearers and kept from one test to the next, so the fixture clears it.
    // Callbacks that refer to local variables have to be removed before these go out of scope.
    static std::function<void(const std::string&)> OnHeard;
    void Hear(const char* event) {
        // The text is complete and recorded before OnHeard runs. The callback may destroy this
        // very object, so none of its members may be used after that call.
        const std::string text = std::string(event) + " " + Name();
        See(text);
        if (OnHeard)
            OnHeard(text);
    }
};
std::function<void(const std::string&)> Hearer::OnHeard;

struct Hover : Hearer, PointerEnterHandler, PointerExitHandler {
    static const Class<Hover> s_Class;
    void OnPointerEnter(PointerEvent&) override { Hear("enter"); }
    void OnPointerExit(PointerEvent&) override { Hear("exit"); }
};

struct Press : Hearer, PointerDownHandler, PointerUpHandler {
    static const Class<Press> s_Class;
    // A press is expected to come without movement. If there is one, the text differs and the
    // expected list no longer matches.
    void OnPointerDown(PointerEvent& event) override { Hear(Exactly(event.Delta, {}) ? "down" : "down, moving,"); }
    // Tells the end of a plain press from one that had turned into a drag.
    void OnPointerUp(PointerEvent& event) override { Hear(event.IsDragging ? "up, dragging," : "up"); }
};

struct Click : Hearer, PointerClickHandler {
    static const Class<Click> s_Class;
    void OnPointerClick(PointerEvent&) override { Hear("click"); }
};

struct Drag : Hearer, BeginDragHandler, DragHandler, EndDragHandler {
    static const Class<Drag> s_Class;
    void OnBeginDrag(PointerEvent&) override { Hear("begin drag"); }
    void OnDrag(PointerEvent&) override { Hear("drag"); }
    void OnEndDrag(PointerEvent&) override { Hear("end drag"); }
};

struct Drop : Hearer, DropHandler {
    static const Class<Drop> s_Class;
    // The joined string is a temporary that lives until Hear returns, so its c_str stays valid for
    // the call.
    void OnDrop(PointerEvent& event) override { Hear(("drop " + event.DraggedObject->Name() + " on").c_str()); }
};

struct Control : Hearer, SelectedByPress, SelectHandler, DeselectHandler {
    static const Class<Control> s_Class;
    // Lets a test turn a control into one that takes the press but refuses to be selected.
    bool CanBeSelected() const override { return IsUsable; }
    void OnSelect(UiEvent&) override { Hear("select"); }
    void OnDeselect(UiEvent&) override { Hear("deselect"); }
    bool IsUsable = true;
};

// Shared by the classes here whose described base is Behaviour. Hearer has no description of its
// own and is passed over. Caster needs a separate one, as its base is RayCaster.
template <class T> void Describe(Builder<T>& c) { c.template Base<Behaviour>(); }
const Class<Area> Area::s_Class("Test.Area", Describe);
const Class<Caster> Caster::s_Class("Test.Caster", [](Builder<Caster>& c) { c.Base<RayCaster>(); });
const Class<Hover> Hover::s_Class("Test.Hover", Describe);
const Class<Press> Press::s_Class("Test.Press", Describe);
const Class<Click> Click::s_Class("Test.Click", Describe);
const Class<Drag> Drag::s_Class("Test.Drag", Describe);
const Class<Drop> Drop::s_Class("Test.Drop", Describe);
const Class<Control> Control::s_Class("Test.Control", Describe);

class EventOrder : public testing::Test {
protected:
    EventOrder() {
        System = SceneObject::Create("Events")->AddComponent<EventSystem>();
        // In pixels: a finger that has moved 9 is still pressing, and at 10 it starts to drag.
        System->SetDragThreshold(10);
        System->GetSceneObject().AddComponent<Caster>();
        Hearer::OnHeard = nullptr;
        Loop.Run();
        // Throws away what was recorded during the first frame.
        Seen();
    }

    // Makes an object with an Area and one component for each type given, in that order. Objects
    // made later lie in front, so a child made after its parent covers it. Without types, the
    // object can be hit but handles nothing.
    template <class... T> static SceneObject* Make(const char* name, Rect pixels, SceneObject* parent = nullptr) {
        SceneObject* const object = SceneObject::Create(name);
        object->SetParent(parent);
        object->AddComponent<Area>()->Pixels = pixels;
        (object->AddComponent<T>(), ...);
        return object;
    }

    FrameLoop Loop;
    Ref<EventSystem> System;
};

// Runs a frame, and returns its events without the frame's number.
std::vector<std::string> InNextFrame(FrameLoop& loop) {
    // Empties the record first, so that events from earlier frames don't appear in the result.
    Seen();
    loop.Run();
    return Happened();
}

TEST_F(EventOrder, ATap) {
    Make<Hover, Press, Click, Control>("button", {0, 0, 100, 50});
    InputFeed::FingerDown(7, {50, 25});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button", "select button", "down button"));
    // A finger that rests causes no events.
    EXPECT_THAT(InNextFrame(Loop), IsEmpty());
    InputFeed::FingerUp(7);
    // The exit comes last, because a lifted finger is no longer over anything.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("up button", "click button", "exit button"));

    // A tap that is quicker than a frame causes all its events in that frame.
    InputFeed::FingerDown(7, {50, 25});
    InputFeed::FingerUp(7);
    // There is no select this time, as the button is still selected from the first tap.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button", "down button", "up button", "click button", "exit button"));
    EXPECT_THAT(InNextFrame(Loop), IsEmpty());

    // When a finger is lifted and another one lands elsewhere in the next frame, the distance between both doesn't count as movement.
    InputFeed::FingerDown(7, {50, 25});
    Loop.Run();
    InputFeed::FingerUp(7);
    Loop.Run();
    InputFeed::FingerDown(8, {10, 10});
    // From (50, 25) to (10, 10) is more than the threshold. If it counted, the text would be
    // "down, moving, button".
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button", "down button"));
    InputFeed::FingerUp(8);
    Loop.Run();

    // A finger that moves far is dragging even when nothing takes the drag; it may still click.
    InputFeed::FingerDown(7, {50, 25});
    InputFeed::FingerMove(7, {70, 25});
    InputFeed::FingerUp(7);
    // 20 pixels are past the threshold, but no object here handles drags, so the click isn't lost.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button", "down button", "up, dragging, button", "click button", "exit button"));
}

TEST_F(EventOrder, AFingerOnAButtonDragsTheListAroundIt) {
    SceneObject* const list = Make<Hover, Drag>("list", {0, 0, 300, 300});
    Make<Hover, Press, Click, Control>("button", {0, 0, 100, 50}, list);
    InputFeed::FingerDown(1, {50, 25});
    // The list is entered as well, since the button is its child; the child comes first. Only the
    // button handles presses.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button", "enter list", "select button", "down button"));
    InputFeed::FingerMove(1, {50, 34});
    EXPECT_THAT(InNextFrame(Loop), IsEmpty());  // not yet far enough
    // 35 - 25 = 10 pixels, which just reaches the threshold. The first drag event follows its
    // beginning in the same frame.
    InputFeed::FingerMove(1, {50, 35});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("begin drag list", "drag list"));
    EXPECT_THAT(InNextFrame(Loop), IsEmpty());
    // The button ends at 50, so the finger leaves it but remains on the list.
    InputFeed::FingerMove(1, {50, 80});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("drag list", "exit button"));
    InputFeed::FingerMove(1, {50, 30});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("drag list", "enter button"));
    InputFeed::FingerUp(1);
    // The finger is back over the button, but there is no click, because the list took the drag.
    // The press still ends at the button that got it.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("up, dragging, button", "end drag list", "exit button", "exit list"));
}

TEST_F(EventOrder, ALinkOnAButtonIsClickedAndNothingBehindWhatTakesThePress) {
    SceneObject* const button = Make<Press, Click>("button", {0, 0, 100, 50});
    Make<Click>("link", {0, 0, 50, 50}, button);
    Make<Press>("knob", {50, 0, 20, 50}, button);
    // The empty frame in front keeps one tap apart from the next.
    const auto tap = [&](Vector2 from, Vector2 to) {
        Loop.Run();
        InputFeed::FingerDown(1, from);
        InputFeed::FingerUp(1, to);
        return InNextFrame(Loop);
    };
    // The link handles clicks but no presses. The press therefore goes up to its parent, while the
    // click stays with the link.
    EXPECT_THAT(tap({20, 20}, {20, 20}), ElementsAre("down button", "up button", "click link"));
    // The knob handles presses but no clicks, and the click isn't passed on to the button behind
    // it.
    EXPECT_THAT(tap({60, 20}, {60, 20}), ElementsAre("down knob", "up knob"));
    // The knob covers x from 50 to 70, so this point is on the bare button.
    EXPECT_THAT(tap({80, 20}, {80, 20}), ElementsAre("down button", "up button", "click button"));
    // The finger starts on the link and is lifted over the bare button. Both halves of the press
    // go to the button, but what would be clicked differs between start and end, so no click
    // comes.
    EXPECT_THAT(tap({48, 20}, {90, 20}), ElementsAre("down button", "up, dragging, button"));
}

TEST_F(EventOrder, ACardIsDroppedOnATarget) {
    Make<Hover, Drop>("target", {200, 0, 100, 100});
    Make<Press, Click, Drag>("card", {0, 0, 100, 100});
    InputFeed::FingerDown(1, {50, 50});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("down card"));
    // This point is between the two areas, as the card ends at 100 and the target starts at 200.
    // The card's own area doesn't follow the finger.
    InputFeed::FingerMove(1, {150, 50});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("begin drag card", "drag card"));
    InputFeed::FingerMove(1, {250, 50});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("drag card", "enter target"));
    InputFeed::FingerUp(1);
    // The drop comes before the end of the drag, while the event still names the dragged object.
    // The card gets no click, because it handled the drag itself.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("up, dragging, card", "drop card on target", "end drag card", "exit target"));
}

TEST_F(EventOrder, WhatIsGoneByThenGetsNothingAndNothingTakesItsPlace) {
    // The list lies behind the card and handles the same events. If an event of the lost card went
    // to the list instead, it would show up in the record.
    SceneObject* const list = Make<Press, Click, Drag>("list", {0, 0, 300, 300});
    // Do runs as soon as the event When is heard, and Left is what should be recorded over all
    // three frames. Hiding or destroying the card ends its events at once. Disabling just its Drag
    // component stops the drag without "end drag", while the press goes on to its end and to a
    // click.
    const struct {
        const char* When;
        std::function<void(SceneObject*)> Do;
        std::vector<std::string> Left;
    } cases[] = {
        {"down card", [](SceneObject* card) { card->SetActive(false); }, {"down card"}},
        {"begin drag card", [](SceneObject* card) { DestroyNow(card); }, {"down card", "begin drag card"}},
        {"drag card",
         [](SceneObject* card) { card->GetComponent<Drag>()->SetEnabled(false); },
         {"down card", "begin drag card", "drag card", "up, dragging, card", "click card"}},
        {"up, dragging, card",
         [](SceneObject* card) { DestroyNow(card); },
         {"down card", "begin drag card", "drag card", "up, dragging, card"}},
    };
    for (const auto& scenario : cases) {
        // Some cases destroy the card before the end of the loop, so a plain pointer could dangle.
        const Ref<SceneObject> card = Make<Press, Click, Drag>("card", {0, 0, 100, 100}, list);
        Hearer::OnHeard = [&](const std::string& heard) {
            if (heard == scenario.When)
                scenario.Do(card.Get());
        };
        InputFeed::FingerDown(1, {50, 50});
        std::vector<std::string> all = InNextFrame(Loop);
        // 20 pixels start the drag, and the finger stays over the card.
        InputFeed::FingerMove(1, {70, 50});
        std::ranges::copy(InNextFrame(Loop), std::back_inserter(all));
        InputFeed::FingerUp(1);
        std::ranges::copy(InNextFrame(Loop), std::back_inserter(all));
        // What happens in this frame is left out of the comparison.
        Loop.Run();
        EXPECT_EQ(all, scenario.Left) << scenario.When;
        // The callback refers to the card and to this round's scenario, so it has to go before
        // they do.
        Hearer::OnHeard = nullptr;
        DestroyNow(card.Get());
    }
}

TEST_F(EventOrder, OnlyPressingControlsSelects) {
    SceneObject* const first = Make<Control>("first", {0, 0, 100, 100});
    SceneObject* const second = Make<Control>("second", {100, 0, 100, 100});
    // Lies over a corner of the first control and handles nothing itself.
    Make<>("label", {0, 0, 50, 50}, first);
    const auto tap = [&](Vector2 at) {
        InputFeed::FingerDown(1, at);
        InputFeed::FingerUp(1);
        std::vector<std::string> seen = InNextFrame(Loop);
        // Lets the tap come to rest, so that the next one starts in a fresh frame.
        Loop.Run();
        return seen;
    };
    // The tap hits the label, and the control that is its parent gets selected.
    EXPECT_THAT(tap({10, 10}), ElementsAre("select first"));
    EXPECT_EQ(System->Selected(), first);
    // This point is on the control itself, which is selected already, so nothing is reported.
    EXPECT_THAT(tap({60, 60}), IsEmpty());
    EXPECT_THAT(tap({150, 50}), ElementsAre("deselect first", "select second"));
    second->GetComponent<Control>()->IsUsable = false;
    // A control that can't be selected still takes the selection away from the one that had it,
    // here itself.
    EXPECT_THAT(tap({150, 50}), ElementsAre("deselect second"));
    EXPECT_EQ(System->Selected(), nullptr);
    tap({10, 10});
    // A tap on empty space deselects too.
    EXPECT_THAT(tap({500, 500}), ElementsAre("deselect first"));
}

TEST_F(EventOrder, TheMouseHoversAndEveryButtonPresses) {
    Make<Hover, Press, Click>("button", {0, 0, 100, 50});
    InputFeed::MouseMove({50, 25});
    // Unlike a finger, the mouse enters an object without pressing.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button"));
    InputFeed::MouseDown(PointerButton::Left, {50, 25});
    InputFeed::MouseUp(PointerButton::Left);
    // The mouse stays where it is after the button is released, so there is no exit as there is
    // with a finger.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("down button", "up button", "click button"));
    InputFeed::MouseDown(PointerButton::Right, {50, 25});
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("down button"));
    InputFeed::MouseUp(PointerButton::Right);
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("up button", "click button"));
    InputFeed::MouseLeave();
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("exit button"));
}

TEST_F(EventOrder, NothingComesWhileEventsAreSwitchedOff) {
    SceneObject* const button = Make<Hover, Press, Click, Drag>("button", {0, 0, 100, 50});
    InputFeed::FingerDown(1, {50, 25});
    Loop.Run();
    // A press or drag that has begun ends when events are disabled, but never as a tap.
    Seen();
    System->SetEnabled(false);
    // Both events come during SetEnabled itself, with the number of the frame that ran last. The
    // finger hasn't moved, but its press ends marked as dragging, and no click follows. There is
    // no "end drag", as no drag had begun.
    EXPECT_THAT(Seen(), ElementsAre("2 up, dragging, button", "2 exit button"));
    InputFeed::FingerUp(1);
    InputFeed::FingerDown(2, {50, 25});
    EXPECT_THAT(InNextFrame(Loop), IsEmpty());
    // While the one event system is disabled, there is no current one.
    EXPECT_EQ(EventSystem::Current(), nullptr);
    System->SetEnabled(true);
    // Finger 2 landed while events were off and is still down. It enters the button now, but its
    // press isn't made up for, so lifting it causes neither up nor click.
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("enter button"));
    InputFeed::FingerUp(2);
    EXPECT_THAT(InNextFrame(Loop), ElementsAre("exit button"));

    // Two handlers on the button got the press. Both get its end, although the first one then disables the event system.
    button->AddComponent<Press>();
    // This callback stays in place at the end of the test, and the fixture's constructor removes
    // it before the next one.
    Hearer::OnHeard = [this](const std::string& heard) {
        if (heard == "up button")
            System->SetEnabled(false);
    };
    InputFeed::FingerDown(1, {50, 25});
    InputFeed::FingerUp(1);
    Loop.Run(2);
    // The first "up" disables the system, which sends the exit at once, before the second handler
    // hears of the press's end. No click follows, and the second of the two frames adds nothing.
    EXPECT_THAT(Seen(), ElementsAre("6 enter button", "6 down button", "6 down button", "6 up button", "6 exit button", "6 up button"));
}

}  // namespace
