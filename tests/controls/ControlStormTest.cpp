/*
 * Runs rounds that each revive a few controls, choose a frame time, feed some input and run one
 * frame. Events raised by that frame reach Act, which may change a random control and so raise
 * further events inside the first. Controls and Panel are weak references, which read as null once
 * their object is destroyed, so each use has to check them or accept null. When the panel is gone,
 * the next round builds a new one. The test passes if nothing crashes and the listeners were
 * called often enough.
 */
#include "engine/base/Random.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/InputField.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/Slider.h"
#include "engine/controls/ToggleGroup.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

// Sends random fingers, mouse events and keys to controls at changing frame rates, while their listeners change, disable and destroy the
// controls.

namespace {

class ControlStorm : public UiTest {
protected:
    ControlStorm() { AddEvents(); }

    // Makes a ScrollRect with controls of most kinds in it.
    void Build() {
        Image* const back = Add<Image>("view", {}, {800, 500});
        Panel = &back->GetSceneObject();
        // The content is taller than the view, 900 against 500, so there is something to scroll.
        RectTransform& content = AddRect("content", {}, {800, 900}, &back->GetRectTransform());
        auto* const view = Panel->AddComponent<ScrollRect>();
        view->SetContent(&content);
        auto* const group = content.GetSceneObject().AddComponent<ToggleGroup>();
        const auto add = [&](const char* name, float x, float y) {
            return &Add<Image>(name, {x, y}, {200, 100}, &content)->GetSceneObject();
        };
        const auto addText = [](SceneObject* object) {
            SceneObject* const child = SceneObject::Create("text");
            child->SetParent(object, false);
            return child->AddComponent<Text>();
        };
        auto* const slider = add("slider", -250, 150)->AddComponent<Slider>();
        auto* const handle = &AddRect("handle", {}, {40, 40}, RectTransform::Of(&slider->GetTransform()));
        slider->SetHandle(handle);
        auto* const bar = add("bar", 0, 150)->AddComponent<Scrollbar>();
        view->SetVerticalBar(bar);
        auto* const field = add("field", 250, 150)->AddComponent<InputField>();
        field->SetTextComponent(addText(&field->GetSceneObject()));
        // The upper bound of Random::Integer is exclusive, so this picks one of the line types 0,
        // 1 and 2.
        field->SetLineType(static_cast<InputLineType>(Random::Integer(0, 3)));
        auto* const dropdown = add("dropdown", -250, -50)->AddComponent<Dropdown>();
        SceneObject* const list = &Add<Image>("list", {0, -100}, {200, 60}, RectTransform::Of(&dropdown->GetTransform()))->GetSceneObject();
        Add<Image>("item", {}, {200, 40}, RectTransform::Of(&list->GetTransform()))->GetSceneObject().AddComponent<DropdownItem>();
        dropdown->SetTemplate(RectTransform::Of(&list->GetTransform()));
        dropdown->Append({{.Caption = "one"}, {.Caption = "two"}, {.Caption = "three"}});
        Toggle* const toggles[] = {add("a", 0, -50)->AddComponent<Toggle>(), add("b", 250, -50)->AddComponent<Toggle>()};
        for (Toggle* const toggle : toggles) {
            toggle->SetGroup(group);
            toggle->OnValueChanged.Add([this](bool) { Act(); });
        }
        view->OnValueChanged.Add([this](Vector2) { Act(); });
        slider->OnValueChanged.Add([this](float) { Act(); });
        bar->OnValueChanged.Add([this](float) { Act(); });
        field->OnValueChanged.Add([this](const std::string&) { Act(); });
        field->OnEndEdit.Add([this](const std::string&) { Act(); });
        dropdown->OnValueChanged.Add([this](int) { Act(); });
        // Replaces the references of an earlier build. The order doesn't matter, as Act picks by
        // chance.
        Controls = {view, slider, bar, field, dropdown, toggles[0], toggles[1], group};
    }

    // Called by all listeners. Sometimes changes a control that is chosen at random.
    void Act() {
        ++Heard;
        // Goes on in one call of four. As changes raise events that lead back here, the depth
        // limit stops the recursion: at most four changes are nested.
        if (m_Depth > 3 || Random::Integer(0, 4) > 0)
            return;
        ++m_Depth;
        Behaviour* const control = Controls[Random::Integer(0, static_cast<int>(Controls.size()))].Get();
        // The chosen control may have been destroyed by an earlier change.
        if (control)
            Change(*control);
        --m_Depth;
    }
    // May destroy the control it is given, even while one of that control's own events is running.
    void Change(Behaviour& control) {
        // Six of 24 numbers destroy or switch something, the other 18 go on to the changes for the
        // control's type. The destroying cases return at once, because the reference to the
        // control is no longer valid after them.
        switch (Random::Integer(0, 24)) {
        case 0: return DestroyNow(&control);
        case 1: return DestroyNow(&control.GetSceneObject());
        case 2: return Destroy(&control.GetSceneObject());
        case 3: return DestroyNow(Panel.Get());
        case 4: return control.SetEnabled(!control.IsEnabled());
        case 5: return control.GetSceneObject().SetActive(!control.GetSceneObject().IsActive());
        default: break;
        }
        // Of the selectable controls that get here, a quarter switch their interactable state and
        // a quarter of the rest, 3 in 16, are selected. The remaining 9 in 16 get a change of
        // their value.
        if (auto* const selectable = dynamic_cast<Selectable*>(&control)) {
            if (Random::Integer(0, 4) == 0)
                return selectable->SetInteractable(!selectable->IsInteractable());
            if (Random::Integer(0, 4) == 0)
                return selectable->Select();
        }
        // The view also gets vertical positions outside 0 to 1, and the field gets texts from
        // empty up to 199 characters.
        if (auto* const track = dynamic_cast<TrackControl*>(&control))
            track->SetValue(Random::Float(0, 1));
        else if (auto* const toggle = dynamic_cast<Toggle*>(&control))
            toggle->SetOn(!toggle->IsOn());
        else if (auto* const group = dynamic_cast<ToggleGroup*>(&control))
            group->SwitchAllOff();
        else if (auto* const view = dynamic_cast<ScrollRect*>(&control))
            view->SetNormalizedPosition({Random::Float(0, 1), Random::Float(-1, 2)});
        else if (auto* const field = dynamic_cast<InputField*>(&control))
            Random::Integer(0, 2) ? field->SetText(std::string(Random::Integer(0, 200), 'x')) : field->Deactivate();
        else if (auto* const dropdown = dynamic_cast<Dropdown*>(&control))
            Random::Integer(0, 2) ? dropdown->Close() : dropdown->Open();
    }

    // Feeds one random input and keeps no record of earlier ones. Fingers may thus be lifted
    // without having been down, or go down twice, and the controls have to bear it.
    void Poke() {
        // Covers the area of the view, which is 800 wide and 500 high around the middle.
        const Vector2 at = Middle + Vector2{Random::Float(-400, 400), Random::Float(-250, 250)};
        const int finger = Random::Integer(0, 3);
        constexpr KeyCode keys[] = {KeyCode::Return, KeyCode::Escape,    KeyCode::Left,   KeyCode::Right, KeyCode::Up,
                                    KeyCode::Down,   KeyCode::Backspace, KeyCode::Delete, KeyCode::Space};
        switch (Random::Integer(0, 10)) {
        case 0:
        case 1: InputFeed::FingerDown(finger, at); break;
        case 2:
        case 3: InputFeed::FingerMove(finger, at); break;
        case 4:
        case 5: InputFeed::FingerUp(finger); break;
        case 6: InputFeed::Key({.Key = keys[Random::Integer(0, static_cast<int>(std::size(keys)))]}); break;
        case 7: InputFeed::Text("a你\xF0\x90\x90\x80"); break;
        case 8: InputFeed::MouseWheel({0, Random::Float(-3, 3)}); break;
        case 9: InputFeed::MouseMove(at); break;
        }
    }

    FrameLoop Loop;
    int Heard = 0;
    Ref<SceneObject> Panel;
    std::vector<Ref<Behaviour>> Controls;

private:
    int m_Depth = 0;
};

}  // namespace

TEST_F(ControlStorm, NothingBreaks) {
    // A fixed seed makes a failing run repeatable.
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000);
    for (int round = 0; round < rounds; ++round) {
        // Starts afresh every 200 rounds even if the panel survives, since single controls may
        // have been destroyed in it. DestroyNow also gets a null panel here, when a listener has
        // already destroyed it.
        if (!Panel || round % 200 == 0) {
            DestroyNow(Panel.Get());
            Build();
        }
        // Switches about one control in twenty back on. Without this, controls that Change has
        // disabled would stay so until the next build, and fewer events would be heard.
        for (const Ref<Behaviour>& control : std::vector(Controls))
            if (control && Random::Integer(0, 20) == 0) {
                control->GetSceneObject().SetActive(true);
                if (control)  // a listener may have destroyed the control
                    control->SetEnabled(true);
            }
        const double frameSeconds[] = {1 / 60.0, 1 / 20.0, 0.25};
        Clock::SetFixedFrameTime(frameSeconds[Random::Integer(0, 3)]);
        // With up to four inputs before one frame, a finger can go down, move and be lifted within
        // that frame.
        for (int i = Random::Integer(0, 5); i > 0; --i)
            Poke();
        Loop.Run();
    }
    // Guards against a storm that passes because nothing happened: 3000 rounds need more than 750
    // calls.
    EXPECT_GT(Heard, rounds / 4);
}
