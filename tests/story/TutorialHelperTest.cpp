/*
 * Tries out TutorialHelper on two screens laid over each other: it finds an object by name, guides
 * the player to it and lets only clicks on it through. Scripts set the target and the callbacks,
 * the frame loop moves the helper's parts after the target, and taps are fed in as finger input.
 * The checks read the callbacks from a Lua list and the places of the parts from their transforms.
 * Most searches and moves take some frames, so the number of frames after each step is part of
 * what is tested.
 */
#include "client/story/TutorialHelper.h"

#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "engine/ui/RectTransform.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::IsEmpty;

namespace {

// A screen with the button "Buy", and over it a screen with a TutorialHelper. Scripts note their callbacks in `heard`. Frames last 0.05 s.
class Lesson : public GameWithPacks {
protected:
    Lesson()
        : GameWithPacks({{"resources/Screen.lua", R"(
              return Object "Screen" {
                  RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
                  Object "Shop" {Object "Buy" {RectTransform {AnchoredPosition = {200, 100}, SizeDelta = {160, 80}}, Image, Button}},
              })"},
                         {"resources/Lesson.lua", R"(
              return Object "Lesson" {
                  RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
                  TutorialHelper {m_hollowMask = "Mask", m_transProxy = "Proxy", m_transBlock = "Block", m_forward = "Proxy", m_arrowParent = "Arrow"},
                  Object "Mask" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}}, VantorEngine.UI.HollowOutMask},
                  Object "Block" {RectTransform}, Object "Proxy" {RectTransform, BlockingGraphic, EventForward}, Object "Arrow" {RectTransform},
              })"}}) {
        // Has to come before the first frame; the waits in these tests are counted in frames of
        // this length.
        Clock::SetFixedFrameTime(0.05);
        Transform& root = UIManager::GetInst()->UICanvasObj()->NeedChild("GUIRoot").GetTransform();
        // The order matters: Lesson is copied last and so lies over Screen.
        for (const char* const screen : {"Screen", "Lesson"})
            SceneObject::Copy(Resources::Load<SceneObject>(screen), &root);
        Loop.Run(10);
        // note returns a callback that writes its own label and, if it got an argument, that
        // object's name. A search that gives up calls without one and is noted as plain 'found'.
        Run(R"(
            heard = {}
            function note(what)
                return function(...) table.insert(heard, what .. (select('#', ...) > 0 and ' ' .. (...).Name or '')) end
            end
            lesson = SceneObject.Find('Lesson(Clone)'):GetComponent(TutorialHelper)
            buy = SceneObject.Find('Buy')
            buy:GetComponent(Button).OnClick = note 'bought'
            lesson.FindAction, lesson.EventAction = note 'found', note 'taken'
        )");
    }

    // Runs a chunk of Lua code and then this many frames. Returns the callbacks that scripts have noted meanwhile.
    std::string Hear(const std::string& chunk, int frames = 3) {
        const std::string error = Run("heard = {} " + chunk);
        Loop.Run(frames);
        return error + Run("return table.concat(heard, ', ')");
    }
    // Taps at a place measured from the middle of the screen, pixel (667, 375), which matches the
    // local positions of the helper's parts. The finger goes down and up in different frames, so
    // that both are seen. Returns what was noted since it was lifted.
    std::string Tap(Vector2 place) {
        const Vector2 pixel = Vector2(667, 375) + place;
        InputFeed::FingerDown(0, pixel);
        Loop.Run();
        InputFeed::FingerUp(0);
        return Hear("", 6);  // longer than the pause between clicks, DelayLuaFun::Interval
    }
    static const RectTransform& Part(const char* name) {
        return *RectTransform::Of(&SceneObject::Find("Lesson(Clone)")->NeedChild(name).GetTransform());
    }
    static Vector2 Place(const char* part) { return {Part(part).LocalPosition().x, Part(part).LocalPosition().y}; }
};

}  // namespace

// The third argument of FindGameObject limits the search in seconds, and 0 sets no limit. The
// second delays it: with 0.5, nothing is found in 8 frames (0.4 s) but it is within 16.
TEST_F(Lesson, FindsWhatIsThereOrComesLater) {
    EXPECT_EQ(Hear("lesson:FindGameObject('Shop/Buy', 0, 0)"), "found Buy");
    EXPECT_EQ(Hear("lesson:FindGameObject('', 0, 0)"), "");
    EXPECT_EQ(Hear("lesson:FindGameObject('Sell', 0, 0.01)"), "found") << "nothing";
    EXPECT_EQ(Hear("lesson:FindGameObject('Sell', 0, 0.1)"), "") << "yet";
    EXPECT_EQ(Hear(""), "found");

    // An inactive object doesn't count as found, so this search is still waiting after 40 frames,
    // or 2 s. It goes on beside the next one and ends when the button is activated below.
    EXPECT_EQ(Hear("buy:SetActive(false) lesson:FindGameObject('Buy', 0, 0)", 40), "");
    EXPECT_EQ(Hear("lesson:FindGameObject('Buy', 0, 0, true)"), "found Buy") << "hidden or not";
    EXPECT_EQ(Hear("buy:SetActive(true)"), "found Buy");
    EXPECT_EQ(Hear("lesson:FindGameObject('Buy', 0.5, 0)", 8), "");
    EXPECT_EQ(Hear("", 8), "found Buy");

    // This search has no limit and nothing to find. It is still running when the next line asks
    // for 'Buy', which explains the two callbacks there.
    EXPECT_EQ(Hear("lesson:FindGameObject('Sell', 0, 0)"), "");
    EXPECT_EQ(Hear("lesson:FindGameObject('Buy', 0, 0)", 6), "found Buy, found Buy") << "both look for the latest";
    // The object that FindGameObject waits for is destroyed and made anew.
    EXPECT_EQ(Hear("sell = SceneObject('Sell') sell:SetActive(false) lesson:FindGameObject('Sell', 0, 0)"), "");
    EXPECT_EQ(Hear("Object.Destroy(sell)"), "");
    EXPECT_EQ(Hear("SceneObject('Sell')"), "found Sell");
    // A helper that is switched off stops looking, even for an object that is there.
    EXPECT_EQ(Hear("lesson:FindGameObject('Buy', 0, 0) lesson.SceneObject:SetActive(false)"), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Lesson, OnlyItsTargetTakesClicks) {
    constexpr Vector2 Buy{200, 100};
    Run("lesson:SetTarget(buy:GetComponent(RectTransform), false) lesson:ForwardEvent(buy) lesson:ArrowFollow(ElementSide.Bottom)");
    EXPECT_EQ(Place("Proxy"), Buy);
    EXPECT_EQ(Part("Proxy").Size(), Vector2(160, 80));
    EXPECT_EQ(Place("Block"), Buy);
    // Below the target: its middle at 100, less half its height of 80, less a gap of 25, gives 35.
    EXPECT_EQ(Place("Arrow"), Vector2(200, 100 - 40 - 25));
    EXPECT_EQ(Tap({0, 0}), "");
    EXPECT_EQ(Tap(Buy), "bought, taken");
    // The click still reaches the button, but EventAction was used up by the first one.
    EXPECT_EQ(Tap(Buy), "bought") << "and once is enough";
    Run("lesson.AnyClickAction = note 'anywhere'");
    EXPECT_EQ(Tap({0, 0}), "anywhere");

    // The target moves, shrinks, and is destroyed.
    Run("buy.Transform.AnchoredPosition = Vector2(-300, 0) buy.Transform.SizeDelta = Vector2(100, 50)");
    // Two frames are enough for the new position. The size is checked only after 22 more, about a
    // second.
    Loop.Run(2);
    EXPECT_EQ(Place("Proxy"), Vector2(-300, 0));
    Loop.Run(22);
    EXPECT_EQ(Part("Proxy").Size(), Vector2(100, 50));
    EXPECT_EQ(Place("Arrow"), Vector2(-300, -25 - 25));
    Run("lesson:ArrowFollow(ElementSide.IntToEnum(5))");
    // This side puts the arrow to the left: -300 less half the width of 100 less a gap of 35 gives
    // -385. The height stays as the bottom side had left it.
    EXPECT_EQ(Place("Arrow"), Vector2(-300 - 50 - 35, -25 - 25));
    Run("Object.Destroy(buy)");
    // With the target gone, the proxy keeps its last place and no error is logged.
    Loop.Run(30);
    EXPECT_EQ(Place("Proxy"), Vector2(-300, 0));
    // Letting go accepts nil for both target and receiver, and puts the arrow back to the origin.
    Run("lesson:ReleaseFollow() lesson:SetTarget(nil, true) lesson:ForwardEvent(nil)");
    EXPECT_EQ(Place("Arrow"), Vector2());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Lesson, PointsAtWhatStandsInTheScene) {
    auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
    eye->SetMain(true);
    eye->SetOrthographic(true);
    // Half the view is 375 units high, like half the screen in pixels, so one unit in the scene is
    // one pixel. The sign's position and size can then be expected unchanged.
    eye->SetOrthographicSize(375);
    EXPECT_EQ(Run(R"(
        sign = SceneObject('Sign'):AddComponent(RectTransform)
        sign.Position, sign.SizeDelta = Vector3(-200, 50, 10), Vector2(300, 100)
        lesson:SetTarget(sign, true)
    )"),
              "");
    // The values pass through the camera's projection, so they are compared with a tolerance.
    EXPECT_NEAR(Place("Proxy").x, -200, 0.1);
    EXPECT_NEAR(Place("Proxy").y, 50, 0.1);
    EXPECT_NEAR(Part("Proxy").Size().x, 300, 0.1);
    EXPECT_NEAR(Part("Proxy").Size().y, 100, 0.1);
    // With true as the second argument Block stays where it was, whereas false moved it onto the
    // button in OnlyItsTargetTakesClicks.
    EXPECT_EQ(Place("Block"), Vector2());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Lesson, HelpsScripts) {
    // Three frames make 0.15 s, too short for the wait of 0.2 s; the next three bring its
    // callback. A nil callback and a nil list are accepted.
    EXPECT_EQ(Hear(R"(
        lesson:Wait(0.2, note 'later')
        lesson:Wait(0.2, nil)
        lesson:CoypBatch({'Buy', 'Nobody', 'Buy'}, lesson.Transform)
        lesson:CoypBatch(nil, lesson.Transform)
    )"),
              "");
    EXPECT_EQ(Hear(""), "later");
    // Four children of the template and two copies of Buy. The unknown name is skipped, and a name
    // given twice is copied twice.
    EXPECT_EQ(Run("return lesson.Transform.ChildCount"), "6");
    // The first copy follows the four parts at index 4 and stands where the original stands,
    // although its parent is another.
    EXPECT_EQ(Run("return lesson.Transform:Child(4).Position == buy.Transform.Position"), "True");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Lesson, TellsScriptsWhatItsTemplateLacks) {
    // DestroyNow removes the mask before the next chunk runs. The error must name both the object
    // and the field, so that the template can be mended.
    Run("Object.DestroyNow(lesson.Transform:Find('Mask').SceneObject)");
    EXPECT_THAT(
        Run("lesson:SetTarget(buy.Transform, true)"), testing::HasSubstr("The TutorialHelper of \"Lesson(Clone)\" has no m_hollowMask."));
}
