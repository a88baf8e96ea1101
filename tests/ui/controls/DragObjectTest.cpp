/*
 * Drives a draggable card with simulated fingers and checks where it goes and which callbacks hear
 * of it. The fixture puts the card on the UI root and defines script functions that record
 * callbacks and read the card's place. A test adds the drag component by script, then presses,
 * moves and releases; these steps feed the input and run a frame, so their effect can be checked
 * right after them. Fingers move in pixels and MyDragObject places the card in units, so distances
 * halve on the way.
 */
#include "client/ui/controls/MyDragObject.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

namespace {

// A card in the middle of a screen with two pixels per unit, and a finger that can drag it.
class DragObject : public ScriptFixture {
protected:
    DragObject() {
        // At two pixels per unit, the screen is 1334 by 750 units.
        Screen::SetResolution(2668, 1500);
        SceneObject* const root = &UIManager::GetInst()->GetSceneObject();
        Card = SceneObject::Create("card");
        Card->SetLayer(root->Layer());
        Card->SetParent(root, false);
        Card->AddComponent<Image>();
        State->Globals().Set("card", Card);
        // The callback made by hear adds one entry to the list: its name and then its arguments. A
        // table with an x is written as x,y, so Vector3(60, 35, 0) becomes 60,35. As ipairs stops
        // at the first nil, arguments after a nil are not recorded.
        Run(R"(
            heard = {}
            function hear(name)
                return function(...)
                    local words = {name}
                    for _, word in ipairs {...} do
                        words[#words + 1] = type(word) == 'table' and word.x and ('%g,%g'):format(word.x, word.y) or tostring(word)
                    end
                    heard[#heard + 1] = table.concat(words, ' ')
                end
            end
            function place() return ('%g,%g'):format(card.Transform.LocalPosition.x, card.Transform.LocalPosition.y) end
        )");
        Loop.Run(2);
    }
    // Empties the list as well, so a check sees just the calls since the last one.
    std::string Heard() { return Run("local now = table.concat(heard, ', ') heard = {} return now"); }
    std::string Place() { return Run("return place()"); }

    // Takes hold at the card's present position, so it also works after a drag has left the card
    // elsewhere.
    void Press() {
        const Vector3 pixel = UIManager::GetInst()->UICamera()->WorldToScreenPoint(Card->GetTransform().Position());
        Finger = {pixel.x, pixel.y};
        InputFeed::FingerDown(1, Finger);
        Loop.Run();
    }
    // Relative to where the finger is, so movements add up.
    void Move(Vector2 by) {
        Finger += by;
        InputFeed::FingerMove(1, Finger);
        Loop.Run();
    }
    void Release() {
        InputFeed::FingerUp(1);
        Loop.Run();
    }
    void Drag(Vector2 by) {
        Press();
        Move(by);
        Release();
    }

    FrameLoop Loop{0.1};
    SceneObject* Card = nullptr;
    Vector2 Finger;
};

}  // namespace

TEST_F(DragObject, FollowsTheFingerSidewaysAndGoesBack) {
    Run("drag = card:AddComponent(Motiva.MyDragObject) card.Transform.LocalPosition = Vector3(10, 20, 0)");
    // Without callbacks, a drag only puts the card on the line at a height of 60 units, where it stays.
    Drag({100, 30});
    EXPECT_EQ(Place(), "10,60");

    Run("card.Transform.LocalPosition = Vector3(10, 20, 0) drag.StartDragFunc, drag.StartFuncParam1 = hear('starts'), 'A' "
        "drag.DragUpFunc = hear('ends')");
    Press();
    // 100 pixels are 50 units, so x goes from 10 to 60 while y is held at 60. DragUpFunc gets the
    // height without that hold: 20 + 30 / 2 = 35.
    Move({100, 30});
    EXPECT_EQ(Place(), "60,60");
    Release();
    EXPECT_EQ(Heard(), "starts A, ends 60,35");
    EXPECT_EQ(Place(), "10,20");

    // With a DistanceFunc and no DragUpFunc, the card doesn't move sideways. After two movements, the DistanceFunc gets the position one
    // unit above the line.
    Run("drag.DragUpFunc = nil drag.DistanceFunc, drag.DistanceFuncParam1, drag.DistanceFuncParam2 = hear('was'), 1, false");
    Press();
    Move({100, 30});
    Move({100, 30});
    EXPECT_EQ(Place(), "10,60");
    Release();
    // StartDragFunc is still set from above, so it is heard again.
    EXPECT_EQ(Heard(), "starts A, was 10,61 1 false");
    EXPECT_EQ(Place(), "10,20");

    // If DragUpFunc clears itself, the card stays where the drag has put it. currPos keeps the value that the callback has set.
    Run("drag.DistanceFunc = nil drag.DragUpFunc = function() drag.DragUpFunc, drag.currPos = nil, Vector3(7, 7, 0) end");
    Drag({100, 0});
    EXPECT_EQ(Place(), "60,60");
    EXPECT_EQ(Run("return drag.currPos.x .. ' ' .. drag.DropGoBackTime"), "7 0.5");
}

TEST_F(DragObject, GoesBackToWhereTheFirstFingerFoundIt) {
    Run("drag = card:AddComponent(Motiva.MyDragObject) drag.DragUpFunc = hear('ends')");
    Press();
    Move({100, 0});
    // The card is at 50,60 by now, 120 pixels above the first finger, so a second finger 100
    // pixels above the first lands on it.
    InputFeed::FingerDown(2, Finger + Vector2{0, 100});
    Loop.Run();
    InputFeed::FingerMove(2, Finger + Vector2{40, 100});
    Loop.Run();
    EXPECT_EQ(Place(), "70,60");
    InputFeed::FingerUp(2);
    Loop.Run();
    Release();
    // The second finger's 40 pixels add 20 units to 50. Both releases report this place, and the
    // card returns to 0,0, not to the 50,60 where the second finger took it.
    EXPECT_EQ(Heard(), "ends 70,60, ends 70,60");
    EXPECT_EQ(Place(), "0,0");
}

TEST_F(DragObject, GoesBackWhenItIsHiddenMeanwhile) {
    Run("drag = card:AddComponent(Motiva.MyDragObject) drag.DragUpFunc = hear('ends')");
    Press();
    Move({100, 0});
    // The finger goes up while the card is hidden, yet the card has to be back in its old place
    // when it is shown.
    Run("card:SetActive(false)");
    Release();
    Run("card:SetActive(true)");
    EXPECT_EQ(Place(), "0,0");
    Run("card.Transform.LocalPosition = Vector3(7, 7, 0) card:SetActive(false)");
    EXPECT_EQ(Place(), "7,7") << "no finger is on it";
}

TEST_F(DragObject, TellsOnceThatItWasLetGo) {
    Run("drag = card:AddComponent(Motiva.MyDragObject) card:AddComponent(Button) drag.DestroyFunc, drag.DestroyFuncParam1, "
        "drag.DestroyFuncParam2 = hear('destroy'), 'a', 'b' drag.MouseUpFunc, drag.MouseUpParam = hear('up'), 'c'");
    // With both callbacks set, MouseUpFunc is called and DestroyFunc isn't, and this happens once
    // for two drags.
    Drag({50, 0});
    Drag({50, 0});
    EXPECT_EQ(Heard(), "up c");
    // Switching the component off and on arms it again. Without a MouseUpFunc, DestroyFunc gets
    // its turn.
    Run("drag.Enabled = false drag.Enabled = true drag.MouseUpFunc = nil");
    Drag({50, 0});
    Drag({50, 0});
    EXPECT_EQ(Heard(), "destroy a b");
    // Setting isTrigger to false arms it too, and a press without movement is enough.
    Run("drag.isTrigger = false drag.MouseUpFunc = hear('up')");
    Press();
    Release();
    EXPECT_EQ(Heard(), "up c");

    // An error in one callback keeps the later ones from being called. A callback may destroy the card.
    Logged.clear();
    Run("drag.isTrigger = false drag.MouseUpFunc = nil drag.DestroyFunc = function() error('bad', 0) end drag.DragUpFunc = hear('ends')");
    Drag({50, 0});
    EXPECT_EQ(Heard(), "");
    ASSERT_EQ(Logged.size(), 1u);
    // This callback destroys the card while the drag is ending. Card is a plain pointer, so
    // nothing below may use it.
    Card->GetComponent<MyDragObject>()->DestroyFunc = [this](const ScriptValue&, const ScriptValue&) { DestroyNow(Card); };
    Drag({50, 0});
    EXPECT_EQ(Logged.size(), 1u) << Logged.back().Text;
}

TEST_F(DragObject, APlainOneGoesWithTheFingersPixels) {
    Run("card:AddComponent(Motiva.uDragObject)");
    Press();
    Move({30, 40});
    Move({-10, 5});
    Release();
    // Pixels count as units here: 30 - 10 = 20 and 40 + 5 = 45, without the halving seen with
    // MyDragObject.
    EXPECT_EQ(Place(), "20,45");
}
