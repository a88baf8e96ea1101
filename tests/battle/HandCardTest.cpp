/*
 * Plays fingers on a screen with scripted cards and compares what the script handlers heard. Down,
 * Move and Up feed one input event each and run the loop, so reactions are complete before the
 * next line. The handlers note their label and arguments through hear, and Heard returns the notes
 * since its last call, which is why some tests call it just to drop them. Lights, Icon and Copies
 * read the state of the scene from the script.
 */
#include "client/battle/ClickHandCard.h"
#include "client/battle/DragHandCard.h"
#include "client/battle/DropHandCard.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

// A card with the numbers 7 and 8, and two enemies far from it. Each enemy has a light: an object that is active while the card is over the
// enemy.
class HandCard : public ScriptPanel {
protected:
    HandCard() {
        Card = AddControl("card");
        for (const char* enemy : {"fox", "owl"}) {
            // The o of "owl" moves the second enemy 200 to the right. Set makes each enemy and its
            // light known to the scripts by name, as in fox and foxLight.
            SceneObject& place = Add<Image>(enemy, EnemyPlace + Vector2{enemy[0] == 'o' ? 200.0f : 0.0f, 0})->GetSceneObject();
            AddRect(enemy + std::string("Light"), {}, {}, RectTransform::Of(&place.GetTransform()));
            Set(enemy, &place);
            Set(enemy + std::string("Light"), place.Child(0));
        }
        // note builds a handler that records its label and whatever arguments it gets, so the 7
        // and 8 in the expected texts come from DragParam and DropParam. draggable is global,
        // because later tests call it for fresh drags and other cards. OnEnable is called by hand
        // since receivingObject is set after the component was added.
        Run(R"(
            front = panel.SceneObject
            local function note(what) return function(...) hear(what, ...) end end
            function draggable(card)
                local drag = card:AddComponent(DragHandCard)
                drag.DragParam, drag.DropParam = 7, 8
                drag.DragBeginFun, drag.DragEndFun, drag.OnDragStay = note('begins'), note('ends'), note('stays')
                drag:SetParent(front.Transform)
                return drag
            end
            for name, enemy in pairs {fox = fox, owl = owl} do
                local drop = enemy:AddComponent(DropHandCard)
                drop.receivingObject = enemy.Transform:Child(0).SceneObject
                drop.OnPointerEnterFun, drop.OnPointerExitFun, drop.GetDropFun = note(name .. ' lit'), note(name .. ' dark'), note(name .. ' hit')
                drop:OnEnable()
            end
            drag = draggable(card)
        )");
        Loop.Run();
    }
    // Controls are placed relative to the middle, fingers on the whole screen, hence Middle is
    // added for the second.
    static constexpr Vector2 EnemyPlace{0, 250};
    static constexpr Vector2 CardPlace = Middle + Vector2{-600, 0}, Fox = Middle + EnemyPlace, Owl = Fox + Vector2{200, 0};

    void Down(Vector2 place, int finger = 1) {
        InputFeed::FingerDown(finger, place);
        Loop.Run();
    }
    void Move(Vector2 place, int finger = 1) {
        InputFeed::FingerMove(finger, place);
        Loop.Run();
    }
    void Up(int finger = 1) {
        InputFeed::FingerUp(finger);
        Loop.Run();
    }
    std::string Icon() { return Run("local icon = drag.m_DraggingIcon return icon and icon.Name or 'none'"); }
    // Looks for the dragged copy by its name, so it also finds one that no component refers to any
    // more.
    std::string Copies() { return Run("return SceneObject.Find('card(Clone)') and 'some' or 'none'"); }
    std::string Lights() { return Run("return (foxLight.IsActive and 'fox' or '') .. (owlLight.IsActive and 'owl' or '')"); }

    SceneObject* Card = nullptr;
};

}  // namespace

TEST_F(HandCard, IsDroppedOnWhoLightsUp) {
    EXPECT_EQ(Lights(), "") << "whatever the template says";
    Down(CardPlace);
    // Touching the card isn't a drag yet; it begins with the first movement that is long enough.
    EXPECT_EQ(Heard(), "");
    Move(CardPlace + Vector2{20, 20});
    // The begin handler gets a third argument, the copy that follows the finger.
    EXPECT_EQ(Heard(), "begins 7 8 card(Clone), stays 7 8");
    Move(Fox);
    EXPECT_EQ(Heard(), "stays 7 8, fox lit 7 8");
    EXPECT_EQ(Lights(), "fox");
    EXPECT_EQ(Run("return drag.m_DraggingIcon.Transform.Position == fox.Transform.Position"), "True");
    Move(Owl);
    EXPECT_EQ(Heard(), "stays 7 8, fox dark 7 8, owl lit 7 8");
    EXPECT_EQ(Lights(), "owl");
    Up();
    // The hit comes before the end, and no "dark" is heard on a drop although the light goes out.
    EXPECT_EQ(Heard(), "owl hit 7 8, ends 7 8");
    // The lights give an empty text, the other two "none" each.
    EXPECT_EQ(Lights() + Icon() + Copies(), "nonenone");

    // Two drags that take only one frame each: the first ends on no enemy, the second on the fox.
    Drag(CardPlace, {100, 100}, 1);
    EXPECT_EQ(Heard(), "begins 7 8 card(Clone), stays 7 8, ends 7 8");
    Drag(CardPlace, Fox - CardPlace, 1);
    // Even within one frame the card must light the enemy before it can hit it.
    EXPECT_EQ(Heard(), "begins 7 8 card(Clone), stays 7 8, fox lit 7 8, fox hit 7 8, ends 7 8");
    EXPECT_EQ(Lights() + Copies(), "none");
}

TEST_F(HandCard, OthersThatAreDraggedHereCountForNothing) {
    // The stone has another drag component, so passing over the fox with it must neither call the
    // handlers nor switch on the light.
    AddControl("stone")->AddComponent("Motiva.uDragObject");
    Loop.Run();
    Drag(CardPlace + Vector2{100, 0}, Fox - CardPlace - Vector2{100, 0});
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(Lights(), "");
}

TEST_F(HandCard, FollowsTheFirstOfTwoFingers) {
    Down(CardPlace);
    Move(Fox);
    Heard();
    Down(CardPlace, 2);
    Move(Owl, 2);
    // Nothing was heard, so "fox" is the light alone: the second finger went to the owl, and the
    // card stayed.
    EXPECT_EQ(Heard() + Lights(), "fox");
    Up(2);
    EXPECT_EQ(Heard() + Lights(), "fox");
    Up();
    EXPECT_EQ(Heard(), "fox hit 7 8, ends 7 8");

    // The second finger doesn't get the card when the first has lifted.
    for (const int finger : {1, 2})
        Down(CardPlace, finger);
    for (const int finger : {1, 2})
        Move(Fox, finger);
    // The first finger lifts and ends the drag; what the second one does afterwards must go
    // unheard.
    Up();
    Heard();
    Move(Owl, 2);
    Up(2);
    EXPECT_EQ(Heard(), "");
}

TEST_F(HandCard, LeavesNothingOnTheScreenWhateverHappens) {
    // Each mishap strikes at another moment: errors in the handlers, a card or component switched
    // off during the drag, and a copy or card destroyed under it. The one that destroys the card
    // has to be last, because the next round would need the card again.
    for (const char* mishap : {
             "drag.DragBeginFun = function() error('bad', 0) end",
             "drag.DragEndFun = function() error('bad', 0) end",
             "drag.OnDragStay = function() card:SetActive(false) end",
             "drag.OnDragStay = function() drag.Enabled = false end",
             "drag.DragBeginFun = function(_, _, icon) Object.DestroyNow(icon) end",
             "drag.DragEndFun = function() Object.DestroyNow(card) end",
         }) {
        // A fresh component removes the handlers that the previous mishap replaced.
        Run("Object.DestroyNow(drag) card:SetActive(true) drag = draggable(card)");
        Run(mishap);
        Drag(CardPlace, {100, 100}, 2);
        EXPECT_EQ(Copies(), "none") << mishap;
    }
    // A script may keep what was dragged, to let it fly back.
    AddControl("other");
    // Lua evaluates the right side first, so kept gets the copy before the field becomes nil. With
    // the field empty, the end of the drag leaves the copy alone.
    Run("drag = draggable(other) drag.DragEndFun = function() kept, drag.m_DraggingIcon = drag.m_DraggingIcon, nil end");
    Loop.Run();
    Drag(CardPlace + Vector2{100, 0}, {100, 100});
    EXPECT_EQ(Run("return kept.Name"), "other(Clone)");
}

TEST_F(HandCard, MayItselfGoWithTheFinger) {
    // With isSelf there is no copy: the card moves, and the handler gets "card", not
    // "card(Clone)".
    Run("drag.isSelf = true");
    Down(CardPlace);
    Move(CardPlace + Vector2{0, 100});
    Run("card:SetActive(false)");
    Up();
    Run("card:SetActive(true)");
    Loop.Run();
    // Switching the card off cancels the drag: no "ends" is heard. The card stays where the finger
    // left it, so the next touch is 100 higher.
    EXPECT_EQ(Heard(), "begins 7 8 card, stays 7 8");
    Down(CardPlace + Vector2{0, 100});
    Move(Fox);
    EXPECT_EQ(Heard(), "begins 7 8 card, stays 7 8, fox lit 7 8");
    EXPECT_EQ(Run("return card.Transform.Parent == front.Transform"), "True");
    Up();
    EXPECT_EQ(Heard(), "fox hit 7 8, ends 7 8");
    // After the drop the card compares equal to nil, as a destroyed object does: a completed drag
    // uses up the card itself.
    EXPECT_EQ(Run("return card:__eq(nil)"), "True");
}

TEST_F(HandCard, IsTakenOutOfAListByADragAcrossIt) {
    auto* const view = Add<ScrollRect>("view", {0, -200}, {400, 100});
    view->SetVertical(false);
    RectTransform& window = AddRect("window", {}, {400, 100}, RectTransform::Of(&view->GetTransform()));
    RectTransform& row = AddRect("row", {}, {1000, 100}, &window);
    view->SetContent(&row);
    Set("inner", &Add<Image>("inner", {}, {100, 100}, &row)->GetSceneObject());
    // The list scrolls sideways, so a drag must go up or down: at least 30 that way and no more
    // than 20 across.
    Run("drag = draggable(inner) drag.hasScroll, drag.isDragX, drag.minDragOffset, drag.maxConstraintOffset = true, false, 30, 20 "
        "local click = inner:AddComponent(ClickHandCard) click.OnPointerClickFun = function() hear('clicked') end");
    Loop.Run();

    const Vector2 at = Middle + Vector2{0, -200};
    Down(at);
    // 40 up would be enough, but 25 across is too much, so the list scrolls by 25 instead.
    Move(at + Vector2{25, 40});
    EXPECT_EQ(Heard(), "");
    EXPECT_NEAR(row.LocalPosition().x, 25, 0.001);
    // Now 10 across and 35 up fit both limits and the drag begins. From here on the list keeps its
    // 25, even when the finger goes 100 sideways.
    Move(at + Vector2{10, 35});
    EXPECT_EQ(Heard(), "begins 7 8 inner(Clone), stays 7 8");
    Move(at + Vector2{100, 0});
    EXPECT_NEAR(row.LocalPosition().x, 25, 0.001);
    Up();
    EXPECT_EQ(Heard(), "stays 7 8, ends 7 8");
    Wait(1);

    // Scrolling the list is no click, although the card stays under the finger. On a slow phone, a whole drag may happen in one frame.
    view->SetNormalizedPosition({0.5f, 0});
    Drag(at, {40, 0});
    EXPECT_EQ(Heard(), "");
    // Centring the list again brings the card back under the starting point of the next drag.
    view->SetNormalizedPosition({0.5f, 0});
    Drag(at, {10, 60}, 1);
    EXPECT_EQ(Heard(), "begins 7 8 inner(Clone), stays 7 8, ends 7 8");
    // So small a movement neither scrolls nor drags and still counts as a click.
    Drag(at, {3, 1});
    EXPECT_EQ(Heard(), "clicked");
}

TEST_F(HandCard, AClickAlsoReachesWhatLiesBehind) {
    // From back to front: two buttons, a card, and a third button, which covers the edge of the card but isn't under the finger.
    const auto add = [this](const char* name, Vector2 place) { Set(name, &Add<Image>(name, place)->GetSceneObject()); };
    add("far", {0, -200});
    add("near", {0, -200});
    add("top", {0, -200});
    add("cover", {80, -200});
    // The numbers tell the events apart: 1 10 for Enter, 2 20 for Exit and 3 30 for Click.
    Run(R"(
        for name, button in pairs {far = far, near = near, cover = cover} do
            button:AddComponent(Button).OnClick = function() hear(name) end
        end
        click = top:AddComponent(ClickHandCard)
        click.receivingObject = foxLight
        foxLight:SetActive(true)
        click:OnEnable()
        for i, name in ipairs {'Enter', 'Exit', 'Click'} do
            click['OnPointer' .. name .. 'Param1'], click['OnPointer' .. name .. 'Param2'] = i, i * 10
            click['OnPointer' .. name .. 'Fun'] = function(...) hear(name, ...) end
        end
    )");
    Loop.Run();
    // The script switched the light on, and OnEnable has switched it off again.
    EXPECT_EQ(Lights(), "");
    Down(Middle + Vector2{0, -200});
    EXPECT_EQ(Heard() + Lights(), "Enter 1 10fox");
    Up();
    // The card passes on a submit event and a click. A button takes each of them for a click.
    EXPECT_EQ(Heard() + Lights(), "near, far, near, far, Click 3 30, Exit 2 20");

    // Now the far button destroys the card in the middle of the first round. The second round,
    // Click and Exit must then be dropped.
    Run("far:GetComponent(Button).OnClick = function() hear('closes') Object.DestroyNow(top) end");
    Down(Middle + Vector2{0, -200});
    Up();
    EXPECT_EQ(Heard(), "Enter 1 10, near, closes");
    // A handler that still used the destroyed card would show up in the log, not in what was
    // heard.
    for (const Log::Entry& entry : Logged())
        EXPECT_NE(entry.Kind, Log::Level::Exception) << entry.Text;
}

// The cards lie on top of each other and each passes clicks on. If a card reached that way passed
// its click on again, the count would double with each card, up to 2 to the power of 39.
TEST_F(HandCard, AClickReachesEachOfManyCardsOnce) {
    Run("clicks = 0");
    for (int i = 0; i < 40; ++i) {
        Set("next", &Add<Image>("next", {0, -200})->GetSceneObject());
        Run("local click = next:AddComponent(ClickHandCard) click.OnPointerClickFun = function() clicks = clicks + 1 end");
    }
    Loop.Run();
    Down(Middle + Vector2{0, -200});
    Up();
    EXPECT_EQ(Run("return clicks"), "40");
}
