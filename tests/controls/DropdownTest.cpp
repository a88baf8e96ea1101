/*
 * Drives a dropdown with fed taps and keys and checks which entry it ends up with. The fixture
 * builds the control and its list template, and its listener passes each reported index to See as
 * a string. The tests feed input, run frames of the loop and then compare Happened with the
 * indexes they expect. Happened also empties the record, so a bare call drops what came before.
 * Places are given relative to Middle, with y growing upwards.
 */
#include "engine/controls/Dropdown.h"

#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/draw/SortingLayers.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A dropdown of 100 x 30 units. Its list, with lines of the same size, opens below it.
class DropdownTest : public UiTest {
protected:
    // The dropdown reaches 15 units above and below its centre. With its pivot on the upper edge,
    // the list starts at -15 and grows downwards, so the centres of its first three lines are at
    // -30, -60 and -90. The taps in the tests rely on these numbers.
    DropdownTest() {
        AddEvents();
        Choice = Add<Image>("choice", {}, {100, 30})->GetSceneObject().AddComponent<Dropdown>();
        RectTransform* const rect = &Choice->TargetGraphic()->GetRectTransform();
        Choice->SetCaption(Add<Text>("caption", {}, {100, 30}, rect));

        RectTransform& list = AddRect("list", {0, -15}, {100, 30}, rect);
        list.SetPivot({0.5f, 1});
        RectTransform& line = AddRect("line", {}, {100, 30}, &list);
        line.SetAnchors({0.5f, 1}, {0.5f, 1});
        line.SetPivot({0.5f, 1});
        line.GetSceneObject().AddComponent<Image>();
        line.GetSceneObject().AddComponent<DropdownItem>()->SetCaption(Add<Text>("text", {}, {100, 30}, &line));
        Choice->SetTemplate(&list);
        Choice->OnValueChanged.Add([](int index) { See(std::to_string(index)); });
        Loop.Run();
        Seen();
    }

    // Press and release are both fed before the next frame runs. The tests look at the result
    // after two frames.
    void Tap(Vector2 position) {
        InputFeed::FingerDown(1, position);
        InputFeed::FingerUp(1);
        Loop.Run(2);
    }

    // Presses a key. If it is the back key, returns whether anything has used it.
    bool Press(KeyCode key) {
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        Loop.Run();
        return EventSystem::Current()->HasUsedBackKey();
    }

    FrameLoop Loop;
    Dropdown* Choice;
};

}  // namespace

TEST_F(DropdownTest, ValuesAreClampedAndTold) {
    Choice->SetValue(2);
    EXPECT_THAT(Happened(), IsEmpty());  // nothing to choose from
    EXPECT_EQ(Choice->Value(), 0);
    Choice->Append({{"A"}, {"B"}});
    Choice->Append({{"C"}});
    EXPECT_EQ(Choice->Caption()->GetText(), "");
    Choice->RefreshCaption();
    EXPECT_EQ(Choice->Caption()->GetText(), "A");
    // The index is compared with the value before it is clamped. From 0, the index 0 is no news,
    // but -3 is, and is told as 0. Then 1 is told as 1, and both 9s as 2, the second one although
    // the value is 2 already. The last 2 equals the value and is not told.
    for (const int index : {0, -3, 1, 9, 9, 2})
        Choice->SetValue(index);
    EXPECT_THAT(Happened(), ElementsAre("0", "1", "2", "2"));
    EXPECT_EQ(Choice->Caption()->GetText(), "C");
}

TEST_F(DropdownTest, ListenersOfTheCaptionMayChangeTheList) {
    Choice->SetPicture(Add<Image>("picture"));
    Choice->Append({{"A"}, {"B"}});
    // The listener runs in the middle of SetValue, when the caption gets its new text. Adding
    // entries may move those that are stored, so what SetValue still needs of entry B has to
    // outlive that.
    Choice->Caption()->OnVerticesDirty.Add([this] { Choice->Append({{"more"}, {"and more"}, {"and even more"}}); });
    Choice->SetValue(1);
    EXPECT_EQ(Choice->Caption()->GetText(), "B");
    // Entry B has no picture, so the image for it is switched off.
    EXPECT_FALSE(Choice->Picture()->IsEnabled());
}

TEST_F(DropdownTest, AnEntryIsChosenFromTheList) {
    Choice->Append({{"A"}, {"B"}, {"C"}});
    // This panel covers the place where the list opens, but not the open list.
    Add<Image>("panel", {0, -100}, {300, 100});
    Tap(Middle);
    ASSERT_TRUE(Choice->IsOpen());
    // The centre of the third line: 15 to the lower edge of the dropdown, two lines of 30, and
    // half a line. The panel covers -50 to -150, so this place at -90 is on the panel, too, and
    // the list has to get the tap.
    Tap(Middle - Vector2{0, 15 + 75});
    EXPECT_FALSE(Choice->IsOpen());
    EXPECT_THAT(Happened(), ElementsAre("2"));
    EXPECT_EQ(Choice->Caption()->GetText(), "C");

    Tap(Middle);
    EXPECT_TRUE(Choice->IsOpen());
    Tap({20, 20});  // beside the list
    EXPECT_FALSE(Choice->IsOpen());
    Tap(Middle);
    // Switching the object off closes the list at once, but the backdrop is looked for after
    // another frame.
    Choice->GetSceneObject().SetActive(false);
    EXPECT_FALSE(Choice->IsOpen());
    Loop.Run();
    EXPECT_EQ(SceneObject::Find("Backdrop"), nullptr);
    EXPECT_THAT(Happened(), IsEmpty());
}

TEST_F(DropdownTest, KeysChooseFromTheListAndTheBackKeyOnlyClosesIt) {
    Choice->Append({{"A"}, {"B"}, {"C"}});
    Choice->SetValue(1);
    Happened();
    Choice->Select();
    // Return opens the list at the chosen entry B, Down goes on to C, and the second Return
    // chooses it.
    Press(KeyCode::Return);
    Press(KeyCode::Down);
    Press(KeyCode::Return);
    EXPECT_THAT(Happened(), ElementsAre("2"));
    EXPECT_FALSE(Choice->IsOpen());
    Press(KeyCode::Return);
    EXPECT_TRUE(Press(KeyCode::Escape));
    EXPECT_FALSE(Choice->IsOpen());
    // With the list closed, nothing uses the back key, so it is left for others.
    EXPECT_FALSE(Press(KeyCode::Escape));
    EXPECT_THAT(Happened(), IsEmpty());
}

TEST_F(DropdownTest, TheBackKeyClosesTheListWhateverWasTouchedInIt) {
    Choice->Append({{"A"}, {"B"}, {"C"}});
    RectTransform* const list = Choice->Template();
    // The list now reaches from -80 to 80, while its lines end at -50 and 50. A touch at -65 meets
    // the scrollbar and one at 65 the bare image of the list. Neither chooses an entry, so the
    // list stays open.
    list->SetSize(RectAxis::Horizontal, 160);
    list->GetSceneObject().AddComponent<Image>();
    Add<Image>("bar", {-65, 0}, {20, 30}, list)->GetSceneObject().AddComponent<Scrollbar>();
    for (const float touched : {-65.0f, 65.0f}) {
        SCOPED_TRACE(touched);
        Tap(Middle);
        Tap(Middle + Vector2{touched, -60});
        ASSERT_TRUE(Choice->IsOpen());
        EXPECT_TRUE(Press(KeyCode::Escape));
        EXPECT_FALSE(Choice->IsOpen());
        EXPECT_FALSE(Press(KeyCode::Escape));
    }
}

// Of ten lines, three are in view.
TEST_F(DropdownTest, EveryEntryOfALongListIsReached) {
    // The template becomes a scroll view: the list is the window, 90 high, and the line moves into
    // the content, which is as high as all the lines when the list is open.
    RectTransform* const list = Choice->Template();
    RectTransform& all = AddRect("all", {}, {100, 30}, list);
    all.SetAnchors({0.5f, 1}, {0.5f, 1});
    all.SetPivot({0.5f, 1});
    list->Child(0)->SetParent(&all, false);
    list->SetSize(RectAxis::Vertical, 90);
    list->GetSceneObject().AddComponent<RectMask>();
    auto* const view = list->GetSceneObject().AddComponent<ScrollRect>();
    view->SetContent(&all);
    view->SetHorizontal(false);
    for (char name = 'A'; name <= 'J'; ++name)
        Choice->Append({{std::string(1, name)}});

    const Vector2 lowest = Middle - Vector2{0, 15 + 75};
    Tap(Middle);
    // Ten lines are 300 high, of which 210 are out of view. Four drags of 70 make 280, enough to
    // reach the end.
    for (int i = 0; i < 4; ++i) {
        InputFeed::FingerDown(1, lowest);
        Loop.Run();
        InputFeed::FingerMove(1, lowest + Vector2{0, 70});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run(20);
    }
    ASSERT_TRUE(Choice->IsOpen());
    Tap(lowest);
    EXPECT_THAT(Happened(), ElementsAre("9"));
    // When the list opens again, the chosen entry is in view. Arrow keys scroll to each entry that they lead to.
    Tap(Middle);
    // If the list had opened at its start, this tap would choose the third entry and the value
    // would be 2.
    Tap(lowest);
    EXPECT_EQ(Choice->Value(), 9);
    Press(KeyCode::Return);
    for (int i = 0; i < 9; ++i)
        Press(KeyCode::Up);
    // The centre of the uppermost line in view. It is entry 0 if the nine steps up from entry 9
    // have scrolled the list back.
    Tap(Middle - Vector2{0, 15 + 15});
    // Choosing entry 9 again above was no change, so it is not told.
    EXPECT_THAT(Happened(), ElementsAre("0"));
}

// The dropdown is on a panel in a higher sorting layer, inside a mask that is hardly larger than the dropdown.
TEST_F(DropdownTest, TheListIsWholeAndInFrontWhereverTheControlStands) {
    SortingLayers::SetNames({"Default", "Panels"});
    Canvas* const panel = Add<Canvas>("panel", {}, {1334, 750});
    panel->SetOverridesSorting(true);
    panel->SetSortingLayerName("Panels");
    panel->GetSceneObject().AddComponent<CanvasCaster>();
    Add<Image>("back", {}, {1334, 750}, &panel->GetRectTransform());
    RectTransform& window = AddRect("window", {}, {120, 40}, &panel->GetRectTransform());
    window.GetSceneObject().AddComponent<RectMask>();
    Choice->GetTransform().SetParent(&window, false);
    Choice->Append({{"A"}, {"B"}, {"C"}});
    // The place of the dropdown, and where the third entry is from there. The screen ends at -375.
    // From -340 the list would reach down to -445, so it opens upwards, and the third entry is the
    // lowest, 15 + 15 above the centre. From -250 it reaches down to -355 and still fits below.
    for (const auto& [place, third] : {std::pair{0.0f, -90.0f}, {-340.0f, 30.0f}, {-250.0f, -90.0f}}) {
        SCOPED_TRACE(place);
        // Back to the first entry, so that choosing the third one is a change in each round.
        Choice->SetValue(0);
        Happened();
        window.SetAnchoredPosition({0, place});
        Loop.Run();
        Tap(Middle + Vector2{0, place});
        ASSERT_TRUE(Choice->IsOpen());
        Tap(Middle + Vector2{0, place + third});
        EXPECT_FALSE(Choice->IsOpen());
        EXPECT_THAT(Happened(), ElementsAre("2"));
    }
}
