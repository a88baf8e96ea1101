/*
 * Drives controls with fed input and with code, frame by frame, and checks the events, looks and
 * selection that result. Listeners and an overridden state method report through See, and Happened
 * returns what was reported since its last call and clears it, so the order of these checks
 * matters. Input is only queued when it is fed, and takes effect in the next frame that Loop runs.
 * Calls such as SetInteractable tell the new state without a frame. Places of fingers are given
 * from the middle of the screen, where most controls stand.
 */
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/controls/ToggleGroup.h"
#include "engine/draw/Sprite.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Records the states that OnStateChanged gets.
class LoudButton : public Button {
protected:
    // Lets the button show the state first, then reports it. The names are indexed by the value of
    // the state, so they have to keep the order of ControlState.
    void OnStateChanged(ControlState state, bool instant) override {
        Button::OnStateChanged(state, instant);
        constexpr const char* names[] = {"normal", "highlighted", "pressed", "disabled"};
        See(std::string(names[static_cast<int>(state)]) + (instant ? " at once" : ""));
    }

private:
    static const Class<LoudButton> s_Class;
};
const Class<LoudButton> LoudButton::s_Class("Test.LoudButton", [](Builder<LoudButton>& c) { c.Base<Button>(); });

class ControlsTest : public UiTest {
protected:
    // Runs one frame with the event system before a test adds its controls.
    ControlsTest() {
        AddEvents();
        Loop.Run();
    }
    // Adds the image before the control, on the same object. The tests rely on the control taking
    // that image as its target graphic, since none of them sets one.
    template <class T> T* AddControl(const char* name, Vector2 position = {}, Vector2 size = {100, 100}) {
        return Add<Image>(name, position, size)->GetSceneObject().template AddComponent<T>();
    }
    LoudButton* AddButton() {
        LoudButton* const button = AddControl<LoudButton>("button");
        button->OnClick.Add([] { See("click"); });
        return button;
    }

    // Lifts the finger in a later frame than it went down, so that the pressed state can be seen
    // between the two.
    void Tap(Vector2 position) {
        InputFeed::FingerDown(1, position);
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run();
    }

    FrameLoop Loop;
};

}  // namespace

TEST_F(ControlsTest, AButtonTellsItsStatesAndClicks) {
    LoudButton* const button = AddButton();
    EXPECT_THAT(Happened(), ElementsAre("normal at once"));
    Loop.Run();
    Tap(Middle);
    // Going down, the finger first enters the button and then presses it. Lifted, it releases and
    // clicks the button, and then no longer rests on it, which leads back to normal.
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "pressed", "highlighted", "click", "normal"));

    // A finger presses the button, moves away, back, and away again.
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    // The button reaches 50 to each side, so 200 is well outside. A held finger that returns
    // presses the button again without highlighting it first.
    for (const float x : {200, 0, 200}) {
        InputFeed::FingerMove(1, Middle + Vector2{x, 0});
        Loop.Run();
    }
    InputFeed::FingerUp(1);
    Loop.Run();
    // There is no click, because the finger was lifted outside.
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "pressed", "normal", "pressed", "normal"));

    // The right mouse button neither presses nor clicks. The mouse only highlights the button by
    // resting on it.
    InputFeed::MouseDown(PointerButton::Right, Middle);
    InputFeed::MouseUp(PointerButton::Right);
    Loop.Run(2);
    InputFeed::MouseLeave();
    Loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "normal"));

    // The button is still selected, so the Return key clicks it.
    EXPECT_TRUE(button->IsSelected());
    InputFeed::Key({.Key = KeyCode::Return});
    Loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("click"));
}

TEST_F(ControlsTest, AButtonThatCannotBeUsedIsDisabledAndSilent) {
    CanvasGroup* const group = Root->GetSceneObject().AddComponent<CanvasGroup>();
    LoudButton* const button = AddButton();
    Loop.Run();
    // Drops the report of the first state, so that the next check starts empty.
    Happened();
    button->SetInteractable(false);
    Tap(Middle);
    button->OnClick();  // raised by code, the event still reaches its listeners
    EXPECT_THAT(Happened(), ElementsAre("disabled", "click"));
    button->SetInteractable(true);
    // The group is on the root, above the button, and disables it although the button itself is
    // interactable.
    group->SetInteractable(false);
    Tap(Middle);
    group->SetInteractable(true);
    EXPECT_THAT(Happened(), ElementsAre("normal", "disabled", "normal"));

    // A button becomes inactive while a finger presses it, and the finger is lifted. Active again, the button is in its normal state.
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    button->GetSceneObject().SetActive(false);
    Loop.Run();
    InputFeed::FingerUp(1);
    Loop.Run();
    button->GetSceneObject().SetActive(true);
    // Neither a click nor a highlighted state follows, as the press was forgotten when the object
    // became inactive.
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "pressed", "normal at once"));

    // A button that is disabled and enabled again under a resting mouse is highlighted at once. If its object was inactive for a
    // frame, the button is only highlighted a frame later.
    InputFeed::MouseMove(Middle);
    Loop.Run();
    button->SetEnabled(false);
    Loop.Run();
    button->SetEnabled(true);
    button->GetSceneObject().SetActive(false);
    button->GetSceneObject().SetActive(true);
    // The first entry comes from the mouse, the second from enabling the component, the third from
    // activating the object with no frame between.
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "highlighted at once", "highlighted at once"));
    button->GetSceneObject().SetActive(false);
    Loop.Run();
    button->GetSceneObject().SetActive(true);
    Loop.Run();
    InputFeed::MouseLeave();
    Loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("normal at once", "highlighted", "normal"));

    // A listener may destroy the button that was clicked.
    button->OnClick.Add([button] { DestroyNow(&button->GetSceneObject()); });
    Tap(Middle);
    // The last "normal" of a usual tap is missing, because the button no longer exists when the
    // finger leaves it.
    EXPECT_THAT(Happened(), ElementsAre("highlighted", "pressed", "highlighted", "click"));
}

TEST_F(ControlsTest, TheTargetGraphicShowsTheState) {
    LoudButton* const button = AddButton();
    Image* const image = button->TargetImage();
    image->SetColor({1, 0, 0, 1});
    Loop.Run();
    button->SetInteractable(false);
    // The fade starts from the full tint and moves only when frames run, so right after the call
    // nothing is to be seen yet.
    EXPECT_EQ(image->Tint(), Color::White);
    Loop.Run(4);
    // After four frames the fade is still under way. Ten frames later it has arrived.
    EXPECT_LT(image->Tint().a, 0.9f);
    EXPECT_GT(image->Tint().a, 0.6f);
    Loop.Run(10);
    EXPECT_EQ(image->Tint(), button->Colors().Disabled);
    // The fade changes only the tint. The image's own colour stays as it was set.
    EXPECT_EQ(image->GetColor(), Color(1, 0, 0, 1));

    StateSprites sprites;
    sprites.Disabled = new Sprite;
    sprites.Pressed = new Sprite;
    button->SetSprites(sprites);
    button->SetTransition(Transition::SpriteSwap);
    // Leaving the colour transition takes its tint back, and the sprite for the current state
    // appears without waiting for a change of state.
    EXPECT_EQ(image->Tint(), Color::White);
    EXPECT_EQ(image->OverrideSprite(), sprites.Disabled.Get());
    button->SetInteractable(true);
    // No sprite is given for the normal state, so the image shows its own again.
    EXPECT_EQ(image->OverrideSprite(), nullptr);
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    EXPECT_EQ(image->OverrideSprite(), sprites.Pressed.Get());
    button->SetTransition(Transition::Animation);
    // The finger still presses the button, but the sprite belongs to the transition that was just
    // left.
    EXPECT_EQ(image->OverrideSprite(), nullptr);
}

TEST_F(ControlsTest, TheAnimatorShowsTheState) {
    // Writes a controller with four states, each with a transition to the other three. The
    // condition of a transition has the name of its target, so the button leads the animator to a
    // state by that state's name.
    PackedContent content({{"resources/Start.lua", "return {}"}, {"resources/Look.lua", R"(
        local names, states = {"Normal", "Highlighted", "Pressed", "Disabled"}, {}
        for i, name in ipairs(names) do
            states[i] = {Name = name, Transitions = {}}
            for _, other in ipairs(names) do
                if other ~= name then table.insert(states[i].Transitions, {To = other, If = {other}}) end
            end
        end
        return AnimatorController {States = states})"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    Button* const button = AddControl<Button>("button");
    auto* const animator = button->GetSceneObject().AddComponent<Animator>();
    animator->SetController(Resources::Load<AnimatorController>("Look"));
    button->SetTransition(Transition::Animation);
    // Runs two frames before it looks, which gives both the input and the animator time to act.
    const auto state = [&] {
        Loop.Run(2);
        return animator->CurrentState().Name;
    };
    EXPECT_EQ(state(), "Normal");
    InputFeed::FingerDown(1, Middle);
    EXPECT_EQ(state(), "Pressed");
    InputFeed::FingerUp(1);
    EXPECT_EQ(state(), "Normal");
    button->SetInteractable(false);
    EXPECT_EQ(state(), "Disabled");
    button->GetSceneObject().SetActive(false);
    button->GetSceneObject().SetActive(true);
    // The controller starts in "Normal", so after its object was inactive the button's state has
    // to be shown once more.
    EXPECT_EQ(state(), "Disabled");
}

TEST_F(ControlsTest, ArrowKeysLeadToTheNearestControlThatCanBeUsed) {
    Button* const left = AddControl<Button>("left", {-300, 0});
    Button* const off = AddControl<Button>("off", {-150, 0});
    Button* const middle = AddControl<Button>("middle");
    Button* const above = AddControl<Button>("above", {20, 200});
    off->SetInteractable(false);
    Loop.Run();
    middle->Select();
    // Sends the key down and up, runs a frame and returns the name of the selected object, or an
    // empty text if there is none.
    const auto press = [this](KeyCode key) {
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        Loop.Run();
        SceneObject* const selected = EventSystem::Current()->Selected();
        return selected ? selected->Name() : "";
    };
    // "off" is nearer, at -150, but can't be used, so the way leads past it to -300.
    EXPECT_EQ(press(KeyCode::Left), "left");
    // Nothing lies below, so the selection stays.
    EXPECT_EQ(press(KeyCode::Down), "left");
    EXPECT_EQ(press(KeyCode::Right), "middle");
    EXPECT_EQ(press(KeyCode::Up), "above");
    // Explicit navigation replaces the search: Down leads to "left", and Right, which isn't given,
    // leads nowhere even if a control lies there.
    above->SetNavigation({.Mode = NavigationMode::Explicit, .Down = left});
    EXPECT_EQ(press(KeyCode::Right), "above");
    EXPECT_EQ(press(KeyCode::Down), "left");
    left->SetInteractable(false);
    // A selected control that can no longer be used loses the selection at once.
    EXPECT_EQ(EventSystem::Current()->Selected(), nullptr);
}

TEST_F(ControlsTest, KeysPressNothingThatIsCovered) {
    Button* const buy = AddControl<Button>("buy");
    buy->OnClick.Add([] { See("bought"); });
    Slider* const slider = AddControl<Slider>("slider", {0, 200});
    // A canvas over the full screen that is sorted on its own. Its caster and the shade cover
    // "buy" and the slider, but not "close", which becomes a part of it.
    Canvas* const wait = Add<Canvas>("wait", {}, {1334, 750});
    wait->SetOverridesSorting(true);
    wait->GetSceneObject().AddComponent<CanvasCaster>();
    Add<Image>("shade", {}, {1334, 750}, &wait->GetRectTransform());
    Button* const close = AddControl<Button>("close", {0, -200});
    close->GetTransform().SetParent(&wait->GetTransform());
    // Selects the control by code, which works even if it is covered, and returns the name of what
    // is selected after the key.
    const auto press = [this](Selectable* control, KeyCode key) {
        control->Select();
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        Loop.Run(2);
        return EventSystem::Current()->Selected()->Name();
    };
    press(buy, KeyCode::Return);
    press(slider, KeyCode::Right);
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_EQ(slider->Value(), 0);
    // The slider lies above "buy" but is covered, so Up leads nowhere. Down finds "close", which
    // is on the covering canvas itself.
    EXPECT_EQ(press(buy, KeyCode::Up), "buy");
    EXPECT_EQ(press(buy, KeyCode::Down), "close");
    wait->GetSceneObject().SetActive(false);
    const Image* const page = Add<Image>("page", {}, {300, 200});  // covers "buy" on the same canvas
    press(buy, KeyCode::Return);
    EXPECT_THAT(Happened(), IsEmpty());
    page->GetSceneObject().SetActive(false);
    // With nothing above it, the same key now clicks the button, so the silence before came from
    // the cover alone.
    press(buy, KeyCode::Return);
    EXPECT_THAT(Happened(), ElementsAre("bought"));
}

TEST_F(ControlsTest, OfAGroupOneToggleIsOn) {
    ToggleGroup* const group = Add<ToggleGroup>("group", {0, 300});
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        // The toggles are called "a", "b" and "c" and stand 110 apart with a width of 100, so a
        // tap hits exactly one.
        toggles[i] = AddControl<Toggle>(std::string(1, static_cast<char>('a' + i)).c_str(), {110.0f * i, 0});
        toggles[i]->SetGroup(group);
        const Toggle* const toggle = toggles[i];
        toggles[i]->OnValueChanged.Add([toggle](bool on) {
            // The toggle has to hold its new value already when its listeners are told.
            EXPECT_EQ(toggle->IsOn(), on);
            See(toggle->Name() + (on ? " on" : " off"));
        });
    }
    Loop.Run();
    Tap(Middle);
    EXPECT_THAT(Happened(), ElementsAre("a on"));
    Tap(Middle);  // unless the group has AllowsNone, a click doesn't switch its toggle off
    // Setting a toggle on that is on already changes nothing and raises no event.
    toggles[0]->SetOn(true);
    EXPECT_THAT(Happened(), IsEmpty());
    Tap(Middle + Vector2{110, 0});
    // The old toggle goes off before the new one reports that it is on.
    EXPECT_THAT(Happened(), ElementsAre("a off", "b on"));
    toggles[2]->SetOn(true);
    EXPECT_THAT(Happened(), ElementsAre("b off", "c on"));
    group->SetAllowsNone(true);
    Tap(Middle + Vector2{220, 0});
    EXPECT_THAT(Happened(), ElementsAre("c off"));

    // A toggle that is on when it becomes active switches the others of its group off.
    toggles[0]->GetSceneObject().SetActive(false);
    // While its object is inactive, "a" doesn't take part in the group. So it can be on together
    // with "b" until it becomes active.
    toggles[0]->SetOn(true);
    toggles[1]->SetOn(true);
    toggles[0]->GetSceneObject().SetActive(true);
    EXPECT_THAT(Happened(), ElementsAre("a on", "b on", "b off"));

    // While a group switches its toggles off, a listener may destroy one of them.
    toggles[0]->OnValueChanged.Add([&](bool) { DestroyNow(&toggles[1]->GetSceneObject()); });
    toggles[2]->SetOn(true);
    // "b" is destroyed while the group is still at work, and "c" has to report its change all the
    // same.
    EXPECT_THAT(Happened(), ElementsAre("a off", "c on"));
}

TEST_F(ControlsTest, ASliderFollowsFingerKeysAndCode) {
    Slider* const slider = AddControl<Slider>("slider", {}, {200, 20});
    RectTransform& handle = AddRect("handle", {}, {20, 20}, &slider->TargetGraphic()->GetRectTransform());
    handle.GetSceneObject().AddComponent<Image>();
    RectTransform& fill = AddRect("fill", {}, {0, 0}, &slider->TargetGraphic()->GetRectTransform());
    slider->SetHandle(&handle);
    slider->SetFill(&fill);
    slider->OnValueChanged.Add([slider](float value) {
        EXPECT_EQ(slider->Value(), value);
        See(std::to_string(std::lround(value * 100)));
    });
    Loop.Run();
    // The second 0.5 changes nothing. 7 is cut to 1, which makes the following 1 silent, and -1 is
    // cut to 0. NAN raises no event.
    for (const float value : {0.5f, 0.5f, 7.0f, 1.0f, -1.0f, NAN})
        slider->SetValue(value);
    EXPECT_THAT(Happened(), ElementsAre("50", "100", "0"));
    slider->SetValue(0.25f);
    // The track reaches from -100 to 100, so 0.25 puts the handle at -100 + 0.25 * 200 = -50, and
    // the fill is 0.25 * 200 = 50 wide.
    EXPECT_EQ(handle.LocalPosition().x, -50);
    EXPECT_EQ(fill.Size().x, 50);

    InputFeed::FingerDown(1, Middle + Vector2{50, 0});  // beside the handle
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{80, 0});
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{500, 40});
    Loop.Run();
    InputFeed::FingerUp(1);
    Loop.Run();
    // The 25 is still from SetValue. Beside the handle the finger makes it jump, to (50 + 100) /
    // 200 = 0.75. At 80 the value is 0.9, and beyond the end of the track it stays at 1.
    EXPECT_THAT(Happened(), ElementsAre("25", "75", "90", "100"));

    // Held at its edge, the handle doesn't jump.
    InputFeed::FingerDown(1, Middle + Vector2{95, 0});
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{75, 0});
    Loop.Run();
    InputFeed::FingerUp(1);
    Loop.Run();
    // The handle's middle is at 100, and the finger holds it 5 to the left of that. At 75 the
    // middle is therefore at 80, which is 0.9.
    EXPECT_THAT(Happened(), ElementsAre("90"));

    // A second finger takes the handle over. Once that finger is lifted, the first one moves the handle on from where it is.
    InputFeed::FingerDown(1, Middle + Vector2{80, 0});
    InputFeed::FingerDown(2, Middle + Vector2{-50, 0});
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{70, 0});
    Loop.Run();
    InputFeed::FingerUp(2);
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{60, 0});
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{70, 0});
    Loop.Run();
    InputFeed::FingerUp(1);
    Loop.Run();
    // The second finger brings the handle to -50, which is 0.25, and the first one's move to 70 is
    // ignored meanwhile. Its move to 60 only takes hold again. The next 10 to the right add 10 /
    // 200 = 0.05, which makes 0.3.
    EXPECT_THAT(Happened(), ElementsAre("25", "30"));
    slider->SetValue(0.9f);
    Happened();

    // The slider is still selected from the touches, so the key reaches it and takes a step of
    // 0.1.
    InputFeed::Key({.Key = KeyCode::Left});
    Loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("80"));
    slider->SetDirection(TrackDirection::RightToLeft);
    // Now counted from the right, 0.8 puts the handle at 100 - 160 = -60. The fill is 160 wide and
    // ends at the right edge, so its middle is at 100 - 80 = 20. The value comes from float steps,
    // hence the tolerance.
    EXPECT_NEAR(handle.LocalPosition().x, -60, 1e-4f);
    EXPECT_NEAR(fill.LocalPosition().x, 20, 1e-4f);
}
