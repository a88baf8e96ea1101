/*
 * Runs the game inside the test's own process, so that the tests can find its objects, run Lua in
 * it and advance it frame by frame. The fixture brings the player to the town with the guide's
 * cover on; the tests then tap, press keys or change scenes, and check which objects exist. Input
 * and scripts need frames to take effect, which is why Loop.Run or RunUntil comes between a step
 * and its check.
 */
#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/text/TextPic.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"
#include "tests/Logged.h"
#include "tests/sample/RunningGame.h"

#include <gmock/gmock.h>

namespace {

// Begins in the town after the old woman's first story: the player has her compass, and the guide's cover darkens the
// screen except for the compass.
class SampleGuide : public RunningGame {
protected:
    SampleGuide() {
        Enter();
        Script("Player.Remember('Stories', {['1'] = true})");
        Go("Town");
        RunUntil(IsCovered);
    }

    // Waits twice: first for a change of scene that may still be going on, then for the one asked
    // for here. The place is pasted into the Lua code, so it has to be a key of Places, such as
    // Town.
    void Go(const std::string& place) {
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
        Script("local Places = require 'Places/Places' Places.Go(Places." + place + ")");
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    }
    static bool IsCovered() { return SceneObject::Find("UI_Guide_Panel/Cover") != nullptr; }
    static bool HasTrail() { return SceneObject::Find("TrailArrow(Clone)") != nullptr; }
    // Gives the middle of an element on the screen. It takes the centre of the rectangle, not the
    // position of the transform, which lies at the pivot and may be off the middle. The element
    // must exist when this is called.
    static Vector2 Pixel(const char* element) {
        const RectTransform& place = *RectTransform::Of(&SceneObject::Find(element)->GetTransform());
        const Vector2 middle = place.GetRect().Center();
        return RectTransform::WorldToScreenPoint(place.TransformPoint({middle.x, middle.y, 0}), UIManager::GetInst()->UICamera());
    }
    // The frame between down and up lets the game see the finger before it lifts, and the 20
    // frames after that give pages and the guide time to react.
    void Tap(const char* element) {
        const Vector2 place = Pixel(element);
        InputFeed::FingerDown(0, place);
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(20);
    }
};

}  // namespace

TEST_F(SampleGuide, LeadsToTheHarbourAndLocksNobodyIn) {
    const Logged errors(Log::Level::Error);
    Tap("Things/Chat");
    EXPECT_FALSE(SceneObject::Find("Chat/Page")) << "only the compass can be pressed";

    // The compass, at which the guide points, disappears behind a page, moves when the screen gets another size, and is hidden.
    Script("require('Pages/Chat').OpenFor(SceneObject.Find 'Things/Chat')");
    Loop.Run(20);
    EXPECT_FALSE(IsCovered());
    Tap("Chat/Page/Close");
    EXPECT_TRUE(IsCovered());
    Screen::Resize(1000, 1000);
    Loop.Run(25);
    EXPECT_TRUE(IsCovered());
    EXPECT_LT((Pixel("Cover/Hole") - Pixel("Things/Compass")).Length(), 0.1f);
    SceneObject* const compass = SceneObject::Find("Things/Compass");
    compass->SetActive(false);
    Loop.Run(2);
    EXPECT_FALSE(IsCovered());
    compass->SetActive(true);
    Loop.Run(5);
    EXPECT_TRUE(IsCovered());

    Tap("Things/Compass");
    EXPECT_FALSE(SceneObject::Find("UI_Guide_Panel"));
    EXPECT_TRUE(HasTrail());
    Go("Meadow");
    EXPECT_FALSE(HasTrail());
    Go("Town");
    Loop.Run(20);
    EXPECT_TRUE(HasTrail());
    EXPECT_FALSE(IsCovered()) << "once is enough";
    Tap("Things/Compass");
    EXPECT_FALSE(HasTrail());
    // Raises the click directly, because Tap would run 21 frames, and the trail would be there
    // before the player leaves.
    Script("SceneObject.Find('Things/Compass'):GetComponent(Button).OnClick:Raise()");
    Go("Meadow");  // leaves before the trail appears
    EXPECT_FALSE(HasTrail());
    Go("Town");
    Loop.Run(20);
    EXPECT_TRUE(HasTrail());
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}

TEST_F(SampleGuide, LeavesTheTownLightWhenThereIsNoHole) {
    Script("Object.DestroyNow(SceneObject.Find('UI_Guide_Panel/Cover/Hole'))");
    SceneObject* const compass = SceneObject::Find("Things/Compass");
    compass->SetActive(false);
    Loop.Run(2);
    // Listens from here on, after the compass was hidden, so the single expected error comes from
    // showing it again without the hole.
    const Logged errors(Log::Level::Error);
    compass->SetActive(true);
    Loop.Run(5);
    EXPECT_FALSE(IsCovered());
    EXPECT_THAT(errors.Lines, testing::ElementsAre(testing::HasSubstr("m_transProxy")));
    Tap("Things/Compass");
    EXPECT_TRUE(HasTrail());
}

TEST_F(SampleGuide, EndsByKeysAndAlsoWhenItCantBeRemembered) {
    Script("Player.Remember = function() error 'the disk is full' end");
    const auto press = [this](KeyCode key) {
        InputFeed::Key({.Key = key});
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        Loop.Run(2);
    };
    UI_MessageBox_Manager::Tell("The link is lost.", [] { See("read"); });
    Loop.Run(2);
    press(KeyCode::Return);
    EXPECT_THAT(Happened(), testing::ElementsAre("read"));
    Loop.Run(5);
    Tap("Things/Chat");  // takes the keyboard focus from the compass, but the guide gives it back
    press(KeyCode::Right);
    press(KeyCode::Return);
    EXPECT_FALSE(SceneObject::Find("UI_Guide_Panel"));
    // In the first test, this tap opened nothing under the cover. Here it has to open the page, so
    // the guide has let go although Remember failed.
    Tap("Things/Chat");
    EXPECT_TRUE(SceneObject::Find("Chat/Page"));
}

// At the end of her first story, the old woman asks the player to come back from the isle and tell her about it.
TEST_F(SampleGuide, BackFromTheIsleThePlayerTellsWhatHeHasFound) {
    Go("Isle");
    Go("Town");
    // Npc_4 becomes the target before the walk starts, which ends 1.5 to her side. The dialogue
    // then has to open without a tap.
    Script(R"(
        local town, alma = GameTownSceneControl.GetInst(), SceneObject.Find('Npc_4')
        town:SetOwnPlayerTargetObj(alma)
        town:OwnPlayerGoto(alma.Transform.Position + alma.Transform.Right * 1.5)
    )");
    RunUntil(IsOpen("UI_Dialogue_Panel/Frame/3"));
    EXPECT_THAT(SceneObject::Find("Frame/Line")->Need<TextPic>().GetText(), testing::HasSubstr("You're back"));
}
