/*
 * Throws random input at one screen for many rounds and expects no exception in the log. Build
 * makes a fresh copy of the screen, lists its objects and components in Parts and hangs Act on
 * their events. A round revives some parts, picks a frame time, pokes at the screen and runs one
 * frame. Events then reach Act, which now and then passes a random part to Change, and that can
 * raise further events, so controls may be changed or destroyed in the middle of their own
 * callbacks. A reference in Parts becomes null when its part is destroyed.
 */
#include "client/anim/tweens/uTweener.h"
#include "client/ui/controls/UI_Item_Container.h"
#include "client/ui/fitting/UIScreenAdapter.h"
#include "client/ui/scrollers/UIAutoScrollText.h"

#include "engine/base/Random.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

// Random touches on a screen with many kinds of controls, whose listeners change, hide and destroy random parts of it.

namespace {

class ScreenStorm : public ControlScreen {
protected:
    void Build() {
        // Screen is null here if a listener has destroyed it. The globals of the scripts are not
        // renewed: they were set for the copy that Open made.
        DestroyNow(Screen.Get());
        Screen = SceneObject::Copy(Resources::Load<SceneObject>("Screen"), Root);
        Parts.clear();
        Collect(*Screen);
        for (const Ref<Object>& part : std::vector(Parts)) {
            if (auto* const button = dynamic_cast<Button*>(part.Get()))
                button->OnClick.Add([this] { Act(); });
            if (auto* const toggle = dynamic_cast<Toggle*>(part.Get()))
                toggle->OnValueChanged.Add([this](bool) { Act(); });
            if (auto* const track = dynamic_cast<TrackControl*>(part.Get()))
                track->OnValueChanged.Add([this](float) { Act(); });
            if (auto* const tween = dynamic_cast<uTweener*>(part.Get()))
                tween->onUpdate = [this] { Act(); };
        }
    }
    // Lists the object itself first, so Parts has at least the screen after Build. The transform
    // is left out, so Change doesn't get to disable or destroy it.
    void Collect(SceneObject& object) {
        Parts.emplace_back(&object);
        for (Component* const component : object.Components())
            if (component != &object.GetTransform())
                Parts.emplace_back(component);
        for (int i = 0; i < object.ChildCount(); ++i)
            Collect(*object.Child(i));
    }
    // The upper bound of Random::Integer is excluded, or the index could pass the end. The result
    // is null for a part that has been destroyed.
    Object* Any() { return Parts[static_cast<std::size_t>(Random::Integer(0, static_cast<int>(Parts.size())))].Get(); }
    // Components and destroyed parts don't count, so it tries ten times and gives null if no
    // object turns up.
    SceneObject* AnyObject() {
        for (int i = 0; i < 10; ++i)
            if (auto* const object = dynamic_cast<SceneObject*>(Any()))
                return object;
        return nullptr;
    }

    // Heard counts the calls that do nothing, too. One call in six goes on to change a part, and
    // the change may come back here through another event. The depth bounds this recursion: no
    // more than four changes can be nested.
    void Act() {
        ++Heard;
        if (m_Depth > 3 || Random::Integer(0, 6) > 0)
            return;
        ++m_Depth;
        if (Object* const part = Any())
            Change(*part);
        --m_Depth;
    }
    // One part in twelve is destroyed, half of those by DestroyNow in the middle of the current
    // callback. Otherwise the first matching case ends the method, so the general case for
    // Behaviour has to stay last.
    void Change(Object& part) {
        if (Random::Integer(0, 12) == 0)
            return Random::Integer(0, 2) ? DestroyNow(&part) : Destroy(&part);
        if (auto* const object = dynamic_cast<SceneObject*>(&part))
            return object->SetActive(!object->IsActive());
        if (auto* const slot = dynamic_cast<UI_Item_Container*>(&part)) {
            slot->setContent(SceneObject::Find("berry"));
            // AnyObject may give null here, or the slot's own object.
            slot->changeContent(AnyObject());
            return slot->onChoosed();
        }
        if (auto* const ticker = dynamic_cast<UIAutoScrollText*>(&part))
            return ticker->AddText("news");
        if (auto* const adapter = dynamic_cast<UIScreenAdapter*>(&part))
            return adapter->AdaptScreen(&*Screen);
        if (auto* const track = dynamic_cast<TrackControl*>(&part))
            return track->SetValue(Random::Float(0, 1));
        if (auto* const behaviour = dynamic_cast<Behaviour*>(&part))
            behaviour->SetEnabled(!behaviour->IsEnabled());
    }
    // The range covers the places that At gives the elements, from -400 to 350 across and from
    // -150 to 150 up. Nothing keeps the fingers in order: one may move or go up without having
    // come down, or come down twice.
    void Poke() {
        Vector2 at = Middle + Vector2{Random::Float(-450, 450), Random::Float(-200, 200)};
        const int finger = Random::Integer(0, 3);
        switch (Random::Integer(0, 4)) {
        case 0: InputFeed::FingerDown(finger, at); break;
        case 1: InputFeed::FingerMove(finger, at); break;
        case 2: InputFeed::FingerUp(finger); break;
        // A tap at an object's present place, with both halves before the same frame. If AnyObject
        // gives null, the random place is used.
        default:
            if (const SceneObject* const object = AnyObject())
                at = RectTransform::WorldToScreenPoint(object->GetTransform().Position(), Eye);
            InputFeed::FingerDown(finger, at);
            InputFeed::FingerUp(finger);
        }
    }

    int Heard = 0;
    std::vector<Ref<Object>> Parts;

private:
    int m_Depth = 0;
};

// Open pastes this text into a table constructor, which takes only expressions, so the local
// helpers need a function around them. Many elements refer to others by name: "left" is a button
// of the view's scroller and also the bornPoint of the news, so destroying it affects both.
constexpr const char* Everything = R"(
    Repeat(1, function()
        local function At(x, y) return RectTransform {AnchoredPosition = {x, y}, SizeDelta = {120, 90}} end
        local function Tab(name, x)
            return Object(name) {At(x, 150), Image, Button, Motiva.uButtonScale, TabItem {TabPage = "page " .. name}}
        end
        return {
            Object "tabs" {
                RectTransform, TabNavigator {_Selectable = {"one", "two"}, FirstSelect = "one"}, Tab("one", -400), Tab("two", -250),
                Object "page one" {RectTransform, RectFixedScale {StandSize = {1, 2}}}, Object "page two" {RectTransform},
            },
            Object "card" {
                At(-100, 150), Image, Motiva.uPlayTween {playDirection = "Toggle", inCludeChildren = true}, Motiva.uTweenScale {duration = 0.3},
                Object "worm" {RectTransform, Motiva.uTweenPath {path = {{0, 0, 0}, {90, 0, 0}, {90, 90, 0}}, style = "PingPong"}},
            },
            Object "bar" {At(50, 150), Image, Slider {Fill = "fill"}, Motiva.uSliderColors, Object "fill" {RectTransform, Image}},
            Object "switch" {
                At(200, 150), Image, Toggle, Motiva.ToggleActiveObjects {actives = {"card", "slot"}, inactives = {"view", "news"}},
            },
            Object "lamp" {At(350, 150), Image, VantorEngine.UI.SpriteButton {_otherSprites = {{Image = "berry", State = {Pressed = "Lit"}}}}},
            Object "berry" {At(-400, 0), Image {Sprite = "Own"}, UIImageMirror {_direction = "Quater"}, UIScreenAdapter},
            Object "slot" {
                At(-250, 0), UI_Item_Container {BottomImage = "plate", TopMarkImage = "ring"}, Object "plate" {RectTransform}, Object "ring" {RectTransform},
            },
            Object "left" {At(-100, -150), Image, Button}, Object "right" {At(50, -150), Image, Button},
            Object "view" {
                At(0, 0), Image, ScrollRect {Content = "items", HorizontalBar = "scroll"},
                UI_ScrollerCtrl {button_L = "left", button_R = "right", obj_Content = "items"},
                BottomScrollViewLayout {scrollRect = "view", anchorObject = "card"},
                Object "items" {
                    RectTransform {SizeDelta = {900, 90}}, GridLayoutGroup, AutoLayoutGridView {col = 3, row = 1},
                    Object "a" {RectTransform, Image}, Object "b" {RectTransform, NoDrawBlock}, Object "c" {RectTransform},
                },
            },
            Object "scroll" {At(200, -150), Image, Scrollbar},
            Object "news" {
                RectTransform, UIAutoScrollText {chatText = "line", content = "news", bornPoint = "left", gonePoint = "right", tempText = {"a", "b"}},
                Object "line" {RectTransform, Text},
            },
        }
    end))";

}  // namespace

TEST_F(ScreenStorm, NothingBreaks) {
    // Seeded before the first draw of the test, so that a storm can be repeated with its seed. A
    // failure prints its round.
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000);
    Open(Everything);
    // Starts after Open, so messages from the opening don't count.
    const ::Logged log(Log::Level::Exception);
    for (int round = 0; round < rounds; ++round) {
        // Round 0 builds too, because the copy that Open made has no listeners. 3000 rounds give
        // at least 60 builds, and more if the screen is destroyed in between.
        if (!Screen || round % 50 == 0)
            Build();
        // Change also hides objects. Once the screen itself is hidden, no touch could reach a part
        // that would show it again.
        for (const Ref<Object>& part : std::vector(Parts)) {
            if (auto* const object = dynamic_cast<SceneObject*>(part.Get()); object && Random::Integer(0, 20) == 0)
                object->SetActive(true);
            if (auto* const behaviour = dynamic_cast<Behaviour*>(part.Get()); behaviour && Random::Integer(0, 20) == 0)
                behaviour->SetEnabled(true);
        }
        // The longest frame, 4 seconds, exceeds the 0.3 seconds of the card's tween, which can
        // then run from start to end at once.
        const double frameSeconds[] = {1 / 60.0, 1 / 20.0, 0.25, 4};
        Clock::SetFixedFrameTime(frameSeconds[Random::Integer(0, 4)]);
        for (int i = Random::Integer(0, 5); i > 0; --i)
            Poke();
        Loop.Run();
        ASSERT_THAT(log.Lines, testing::IsEmpty()) << round;
    }
    // Guards against a storm that touches nothing: with 3000 rounds, Act must have been called
    // more than 750 times.
    EXPECT_GT(Heard, rounds / 4);
    DestroyNow(Screen.Get());
    Loop.Run(2);
    // Nothing may keep a destroyed object by now, although Parts is still filled with references
    // to the last copy.
    EXPECT_EQ(ObjectTable::KeptDestroyed(), std::vector<std::string>());
}
