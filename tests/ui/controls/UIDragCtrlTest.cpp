/*
 * Drags an interface element with fingers and checks what its callbacks report and where it ends
 * up. The fixture sets up a camera in front of three objects with colliders, and callbacks that
 * write what happens into the list that Heard returns. The tests move fingers to the pixels where
 * the camera sees those objects and then compare the list. The order of the moves matters, since
 * an object is reported when it is new under the finger, not on every move.
 */
#include "client/ui/controls/UIDragCtrl.h"

#include "client/ui/panels/UIManager.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Layers.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/BoxCollider2D.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

// An element "head" that a finger drags into a scene. The drag reports the two stones there, which are in the layer
// Water, and not the flower, which is in another layer.
class DragIntoTheScene : public ScriptPanel {
protected:
    DragIntoTheScene() {
        Root->GetSceneObject().SetTag("GUIRoot");
        UIManager::GetInst();
        Sight = SceneObject::Create("Eye")->AddComponent<Camera>();
        Sight->SetMain(true);
        Sight->GetTransform().SetPosition({0, 0, -10});
        AddStone("left", {-2, 0, 0}, Layers::Water);
        AddStone("right", {2, 0, 0}, Layers::Water);
        AddStone("flower", {0, 2, 0}, Layers::Default);
        Head = RectTransform::Of(&AddControl<UIDragCtrl>("head")->GetTransform());
        // FstParam comes back as the first argument of the callbacks, here who. thing is nil when
        // the finger has left an object for empty space. The Button tells whether a drag also
        // counts as a click.
        Run(R"(
            drag = head:GetComponent(UIDragCtrl)
            drag.SweepLayer, drag.FstParam = Layers.MaskOfNames('Water'), 'Ada'
            drag.OnDragBegin = function(who) hear(who, 'begins') end
            drag.OnSweepObject = function(who, thing) hear(who, 'over', thing and thing.Name) end
            drag.OnDragEnd = function(who) hear(who, 'ends') end
            head:AddComponent(Button).OnClick = function() hear('clicked') end
        )");
        Loop.Run();
    }
    void AddStone(const char* name, const Vector3& place, int layer) {
        SceneObject* const stone = SceneObject::Create(name);
        stone->SetLayer(layer);
        stone->GetTransform().SetPosition(place);
        stone->AddComponent<BoxCollider>();
        Set(name, stone);
    }
    // Stones stand in world units and fingers in pixels, so a finger's way to a stone goes through
    // the camera.
    Vector2 PixelOf(const Vector3& place) const { return static_cast<Vector2>(Sight->WorldToScreenPoint(place)); }
    void Move(Vector2 place, int finger = 1) {
        InputFeed::FingerMove(finger, place);
        Loop.Run();
    }

    // Measured from the middle of the screen.
    static constexpr Vector2 HeadPlace{-600, 0};
    Camera* Sight = nullptr;
    RectTransform* Head = nullptr;
};

}  // namespace

TEST_F(DragIntoTheScene, TellsWhatIsUnderTheFinger) {
    // The grip is 10 pixels off the element's place in both directions. The drag keeps this
    // offset: the element moves by the finger's way, and its middle doesn't jump to the finger.
    const Vector2 grip = Middle + HeadPlace + Vector2{10, 10};
    InputFeed::FingerDown(1, grip);
    Loop.Run();
    Move(grip + Vector2{20, 0});
    EXPECT_EQ(Heard(), "Ada begins");
    // Both places lie on the same stone, which is reported once.
    Move(PixelOf({-2, 0, 0}));
    Move(PixelOf({-2, 0.2f, 0}));
    EXPECT_EQ(Heard(), "Ada over left");
    const Vector2 way = PixelOf({-2, 0.2f, 0}) - grip;
    EXPECT_NEAR(Distance(Head->AnchoredPosition(), HeadPlace + way), 0, 0.01) << "it stays under the finger";
    Move(PixelOf({2, 0, 0}));
    EXPECT_EQ(Heard(), "Ada over right");

    // The drag ignores a second finger on the element.
    InputFeed::FingerDown(2, PixelOf({2, 0, 0}));
    Loop.Run();
    Move(PixelOf({-2, 0, 0}), 2);
    InputFeed::FingerUp(2);
    Loop.Run();
    EXPECT_EQ(Heard(), "");

    // The flower is in the layer Default, outside the mask in SweepLayer, so it counts as nothing.
    Move(PixelOf({0, 2, 0}));
    EXPECT_EQ(Heard(), "Ada over nil");
    Move(PixelOf({2, 0, 0}));
    // The stone vanishes under the finger. The next move has to report nil, though the finger is
    // still where the stone was.
    Run("Object.DestroyNow(right)");
    Move(PixelOf({2, 0.2f, 0}));
    EXPECT_EQ(Heard(), "Ada over right, Ada over nil");
    Move(PixelOf({-2, 0, 0}));
    Release();
    EXPECT_EQ(Heard(), "Ada over left, Ada ends") << "and it is no click";

    // Each drag reports the stone anew, also when the last one ended because the element became inactive.
    Drag(PixelOf({-2, 0, 0}), {20, 0});
    EXPECT_EQ(Heard(), "Ada begins, Ada over left, Ada ends");
    InputFeed::FingerDown(1, PixelOf({-2, 0, 0}));
    Loop.Run();
    // This callback hides the element while the drag is calling it. No end is heard then, but the
    // next drag begins and reports anew.
    Run("drag.OnSweepObject = function() hear('over') head:SetActive(false) end");
    Move(PixelOf({-2, 0.4f, 0}));
    Release();
    Run("head:SetActive(true)");
    Loop.Run();
    Drag(PixelOf({-2, 0, 0}), {20, 0});
    EXPECT_EQ(Heard(), "Ada begins, over, Ada begins, over");
}

TEST_F(DragIntoTheScene, EndsWithTheFingerThatBegan) {
    // The second round of the loop shows that an error in this callback doesn't leave the drag
    // unfinished.
    Run("drag.OnDragEnd = function() hear('ends') error('bad', 0) end");
    for (int time = 0; time < 2; ++time) {
        // The first round leaves the element over a stone, so it is put back under the fingers.
        Head->SetAnchoredPosition(HeadPlace);
        const Vector2 grip = Middle + HeadPlace;
        for (const int finger : {1, 2})
            InputFeed::FingerDown(finger, grip);
        Loop.Run();
        Move(PixelOf({-2, 0, 0}));
        // Finger 1 moved first, so the drag belongs to it, and the stone under finger 2 isn't
        // reported.
        Move(PixelOf({2, 0, 0}), 2);
        Release();
        EXPECT_EQ(Heard(), "Ada begins, Ada over left, ends");
        const Vector2 place = Head->AnchoredPosition();
        // Finger 2 is still down but must not take over: nothing is heard, and the element stays.
        Move(PixelOf({2, 0.2f, 0}), 2);
        InputFeed::FingerUp(2);
        Loop.Run();
        EXPECT_EQ(Heard(), "");
        EXPECT_EQ(Head->AnchoredPosition(), place);
    }
}

TEST_F(DragIntoTheScene, GoesAlongWithoutAnyCameraToLookThrough) {
    // Without this camera no stone is reported, but the element still follows the finger, and the
    // drag begins and ends as usual.
    DestroyNow(&Sight->GetSceneObject());
    Drag(Middle + HeadPlace, {300, 100});
    EXPECT_EQ(Heard(), "Ada begins, Ada ends");
    EXPECT_NE(Head->AnchoredPosition(), HeadPlace);
}

TEST_F(DragIntoTheScene, FindsAreasOfTheInterface) {
    SceneObject& slot = AddRect("slot", {0, 100}).GetSceneObject();
    slot.SetLayer(Layers::UI);
    slot.AddComponent<BoxCollider2D>()->SetSize({100, 100});
    Run("drag.UseUICamera, drag.SweepLayer = true, Layers.MaskOfNames('UI')");
    // From -600,0 the finger goes by 600,100 to 0,100, the middle of the slot. The mask now holds
    // the layer UI alone.
    Drag(Middle + HeadPlace, {600, 100}, 2);
    EXPECT_EQ(Heard(), "Ada begins, Ada over slot, Ada ends");
}
