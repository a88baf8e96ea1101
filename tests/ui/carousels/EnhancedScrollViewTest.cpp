/*
 * Checks a ring of pages that turns by one place at a time, through scripts or fingers. Build
 * makes the pages and notes their poses in Places before it adds the component, so Places stays
 * the fixed list of poses that pages move between. Pages() reads the ring back as letters in that
 * order, and Heard returns what the callbacks were given. A turn needs an InitScroll before it. It
 * reports the page that leaves the centre when it begins, and the page that has arrived when it
 * ends.
 */
#include "client/ui/carousels/EnhancedScrollView.h"

#include "engine/base/Random.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/model/MeshRenderer.h"
#include "engine/physics/BoxCollider.h"
#include "tests/Fuzz.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::HasSubstr;

namespace {

// Pages on a circle in front of the camera, the first one nearest to it. 100 pixels are a centimetre. The pages take
// 0.3 s, or six frames, to their next places. In the seventh frame, the ring reports the end of the turn.
class PageRing : public ScriptPanel {
protected:
    PageRing() {
        // An inch is 2.54 cm, so 254 dots per inch are 100 per centimetre.
        Screen::SetDpi(254);
        auto* const camera = SceneObject::Create("Camera")->AddComponent<Camera>();
        camera->GetTransform().SetLocalPosition({0, 0, -10});
        camera->SetMain(true);
        Build(5);
    }
    void Build(int pages) {
        SceneObject* const ring = SceneObject::Create("Ring");
        // A test may build another ring, so the poses of the last one have to go.
        Places.clear();
        for (int i = 0; i < pages; ++i) {
            SceneObject* const page = SceneObject::Create(std::string(1, static_cast<char>('A' + i)));
            page->SetParent(ring);
            // Five pages stand 72 degrees apart. The first is at z = -3, seven units from the
            // camera at -10.
            const float angle = 360.0f / static_cast<float>(pages) * static_cast<float>(i);
            page->GetTransform().SetPosition(Quaternion::Euler(0, angle, 0) * Vector3(0, 0, -3));
            page->GetTransform().SetRotation(Quaternion::Euler(0, angle, 0));
            // Each page has a material of its own with a different red, 0, 0.1, 0.2 and so on, so
            // Pages() can tell whether the colour has moved along with the page.
            auto* const material = new Material(Shader::Find("Model/Page"));
            material->SetMainColor({0.1f * static_cast<float>(i), 0, 0, 1});
            page->AddComponent<MeshRenderer>()->SetSharedMaterial(material);
            page->AddComponent<BoxCollider>();
            Places.push_back(ItemPose::Of(*page));
        }
        Ring = ring->AddComponent<EnhancedScrollView>();
        Set("ring", Ring.Get());
        Run("ring.CenterFunc = hear ring.ClickFunc = hear");
    }
    // Returns the names of the pages in the order of Places, which begins with the centre. "?" stands for a place where
    // no page has arrived with its position, rotation and colour.
    std::string Pages() const {
        std::string text;
        for (const ItemPose& place : Places) {
            char found = '?';
            for (int i = 0; i < Ring->GetTransform().ChildCount(); ++i) {
                const SceneObject& page = Ring->GetTransform().Child(i)->GetSceneObject();
                const ItemPose pose = ItemPose::Of(page);
                // A page between two places equals neither, so a ring in the middle of a turn
                // gives question marks.
                if (pose.Position == place.Position && pose.Rotation == place.Rotation && std::abs(pose.Tint->r - place.Tint->r) < 1e-5f)
                    found = page.Name().front();
            }
            text += found;
        }
        return text;
    }
    float Gray(const char* page) const {
        // The material is looked up at each call, as the ring may have given the page a copy in
        // the meantime.
        return Ring->GetSceneObject().FindChild(page)->GetComponent<Renderer>()->SharedMaterial()->GetFloat("_Gray");
    }
    // This is empty once the ring has been destroyed, which tells the random test to build
    // another.
    Ref<EnhancedScrollView> Ring;
    std::vector<ItemPose> Places;
    static constexpr int Turn = 7;
};

}  // namespace

TEST_F(PageRing, TurnsByOnePage) {
    Run("ring:StartSliding(SlideType.Left)");
    EXPECT_EQ(Heard(), "") << "it has no pages yet";
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'})");
    EXPECT_EQ(Pages(), "ABCDE");
    // The second call comes while the ring is turning and is dropped, so there is one event, and E
    // arrives instead of B.
    Run("ring:StartSliding(SlideType.Right) ring:StartSliding(SlideType.Left)");
    EXPECT_EQ(Heard(), "A false 0");
    Loop.Run(Turn - 1);
    EXPECT_EQ(Pages(), "EABCD");
    EXPECT_EQ(Heard(), "");
    Loop.Run();
    EXPECT_EQ(Heard(), "E true 4");
    Run("ring:StartSliding(SlideType.Up)");
    Loop.Run(3);
    EXPECT_EQ(Pages(), "?????");
    Loop.Run(Turn - 3);
    EXPECT_EQ(Pages(), "DEABC") << "once more the same way";

    Run("ring.CanSlide = false ring:StartSliding(0)");
    Loop.Run(Turn);
    // Both events belong to the turn with SlideType.Up. The call that CanSlide refuses adds none.
    EXPECT_EQ(Heard(), "E false 4, D true 3");
    EXPECT_EQ(Pages(), "DEABC");

    // A callback at the end of a turn may begin the next one.
    Run("ring.CanSlide = true ring.CenterFunc = function(page, done) if done and page.Name ~= 'A' then ring:StartSliding(0) end end "
        "ring:StartSliding(0)");
    // Each page other than A that arrives starts another turn. Whichever way the ring goes, A is
    // at most three turns away from D.
    Loop.Run(3 * Turn);
    EXPECT_EQ(Pages(), "ABCDE");
}

// The first turn begins when the tweens of the frame have run already, but the ring's update hasn't. So the pages only
// move from the next frame on, and the turn mustn't end before they have arrived.
TEST_F(PageRing, TurnsOnAsSoonAsItHasArrived) {
    // The fixture's ring is replaced, so that the witness exists before the ring does and gets its
    // update first.
    DestroyNow(&Ring->GetSceneObject());
    Witness* const early = Witness::Create("early");
    early->SetLoud();
    Build(5);
    // The function starts three turns in all: the witness calls it for the first, arriving pages
    // for the others. The centre goes from A to E, D and C.
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}) turns = 0 "
        "function turn(_, hasArrived) if hasArrived and turns < 3 then turns = turns + 1 ring:StartSliding(SlideType.Right) end end "
        "ring.CenterFunc = turn");
    // At 0.11 s a frame, a turn of 0.3 s needs three frames, or 0.33 s, so it doesn't end exactly
    // with a frame.
    Clock::SetFixedFrameTime(0.11);
    Loop.Run();
    early->Do("updates", [&] { Run("if turns == 0 then turn(nil, true) end"); });
    Loop.Run(20);
    EXPECT_EQ(Pages(), "CDEAB");
}

TEST_F(PageRing, BeginsWithAnyPage) {
    // The second argument is the index of the page that begins in the centre, counted from 0, so 3
    // is D.
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}, 3)");
    EXPECT_EQ(Pages(), "DEABC");
    EXPECT_EQ(Run("return ring.centerIndex"), "0") << "from before it was turned";
    // GetCenterObj brings centerIndex up to date, and its call stands before the field is read.
    EXPECT_EQ(Run("return ring:GetCenterObj().Name .. ring.centerIndex"), "D3");
    // There is no page 7. The index isn't wrapped round to 2 either, which would bring C to the
    // centre; the ring stays as it was.
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}, 7)");
    EXPECT_EQ(Pages(), "DEABC");
    Run("ring:StartSliding(0)");
    Loop.Run(3);
    // The pages go to their new places at once, and the turn that was broken off mustn't move them
    // in later frames.
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}, 1)");
    EXPECT_EQ(Pages(), "BCDEA") << "in the middle of a turn";
    Loop.Run(Turn);
    EXPECT_EQ(Pages(), "BCDEA");

    // A list with an unknown name leaves the pages where they are, and the call after it doesn't
    // turn them.
    Run("ring:InitScroll({'A', 'nobody', 'C'}) ring:StartSliding(0)");
    Loop.Run(Turn);
    EXPECT_EQ(Pages(), "BCDEA");
    EXPECT_THAT(Run("ring:InitScroll()"), HasSubstr("invalid arguments to method: EnhancedScrollView.InitScroll"));
    Heard();
    // With an empty list there is no page in the centre, but a turn still reports its beginning
    // and its end, with nil and -1.
    Run("ring:InitScroll({}) ring:StartSliding(0)");
    Loop.Run(Turn);
    EXPECT_EQ(Heard(), "nil false -1, nil true -1");
}

TEST_F(PageRing, FollowsFingers) {
    // Without CenterFunc, the list of events holds clicks alone.
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}) ring.CenterFunc = nil");
    // Each drag begins with the pages as the last one left them. 200 pixels, or 2 cm, are too
    // short; 350, or 3.5 cm, turn the ring by one page. The last drag goes its whole way in one
    // frame and has to count as well.
    const struct {
        Vector2 Way;
        int Frames;
        const char* Pages;
    } drags[] = {{{200, 0}, 3, "ABCDE"}, {{350, 0}, 3, "EABCD"}, {{-350, 0}, 3, "ABCDE"}, {{0, 350}, 3, "BCDEA"}, {{400, 0}, 1, "ABCDE"}};
    for (const auto& drag : drags) {
        SCOPED_TRACE(ToText(drag.Way) + ToText(drag.Frames));
        Drag({600, 100}, drag.Way, drag.Frames);
        Loop.Run(Turn);
        EXPECT_EQ(Pages(), drag.Pages);
    }
    EXPECT_EQ(Heard(), "");

    const auto tap = [this](Vector2 place) {
        Drag(place, {});
        Wait(0.3);
        return Heard();
    };
    EXPECT_EQ(tap(Middle), "A");
    // Places[1] is next to the centre, so this tap is aimed at a side page.
    const Vector3 side = Camera::Main()->WorldToScreenPoint(Places[1].Position);
    EXPECT_EQ(tap({side.x, side.y}), "") << "not in the centre";
    EXPECT_EQ(tap({20, 20}), "");
    // A second finger ends a drag, which then doesn't turn the ring. The next tap counts again.
    InputFeed::FingerDown(1, {300, 100});
    Loop.Run();
    for (const float x : {500.0f, 700.0f}) {
        InputFeed::FingerMove(1, {x, 100});
        Loop.Run();
    }
    InputFeed::FingerDown(2, {900, 100});
    Loop.Run();
    InputFeed::FingerUp(1);
    InputFeed::FingerUp(2);
    Wait(0.5);
    Heard();
    EXPECT_EQ(Pages(), "ABCDE");
    EXPECT_EQ(tap(Middle), "A");
    Run("ring:HideColliders()");
    EXPECT_EQ(tap(Middle), "");
    Run("ring:ShowColliders()");
    // The image covers the middle of the screen and has to keep drags from the ring as well as
    // taps.
    AddRect("cover").GetSceneObject().AddComponent<Image>();
    EXPECT_EQ(tap(Middle), "") << "something is before it";
    Drag(Middle, {400, 0});
    Loop.Run(Turn);
    EXPECT_EQ(Pages(), "ABCDE");
    DestroyNow(SceneObject::Find("cover"));

    // With dragOffset at 1, 150 pixels, or 1.5 cm, are enough, where 200 were too few before. The
    // first of the two drags is made while the ring is disabled, and a single turn is expected.
    Run("ring.dragOffset = 1 ring.Enabled = false");
    Drag({600, 100}, {150, 0});
    Run("ring.Enabled = true");
    Drag({600, 100}, {150, 0});
    Loop.Run(Turn);
    EXPECT_EQ(Pages(), "EABCD");
}

TEST_F(PageRing, GraysPages) {
    Run("ring:SetPageGrayState('B', true) ring:SetPageGrayState('nobody', true)");
    EXPECT_EQ(Gray("B"), 1);
    Run("ring:SetPageGrayState('B', false)");
    EXPECT_EQ(Gray("B"), 0);
}

// Materials are assets, which stay in memory when their scene is left. So the ring may only change copies of them.
TEST_F(PageRing, BeginsEachVisitWithTheSameColours) {
    SceneObject* const visit = SceneObject::Copy(&Ring->GetSceneObject());
    // Scripts now use the copy, while Ring is still the original. So Pages() and Gray() below show
    // whether the copy's turn and its gray page have changed the materials of the original.
    Set("ring", visit->GetComponent<EnhancedScrollView>());
    Run("ring:SetPageGrayState('B', true) ring:InitScroll({'A', 'B', 'C', 'D', 'E'}, 2) ring:StartSliding(1)");
    Loop.Run(Turn);
    Destroy(visit);
    EXPECT_EQ(Pages(), "ABCDE");
    EXPECT_EQ(Gray("B"), 0);
}

// The ring's callbacks turn, hide or destroy the ring and its pages at random, or throw.
TEST_F(PageRing, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // Some indices are out of range on purpose: five names come with 4 or 5, three names with 0 to
    // 3. Destroying a page needs one value of 16 and one of 6, so it happens about once in 96
    // calls, and so does destroying the ring.
    const char* const begin = R"(
        act = storm(function()
            local what, where = math.random(16), math.random(0, 5)
            if what < 4 then ring:InitScroll(where > 3 and {'A', 'B', 'C', 'D', 'E'} or {'A', 'B', 'C'}, where)
            elseif what < 8 then ring:StartSliding(where % 4)
            elseif what == 8 then ring.SceneObject:SetActive(not ring.SceneObject.IsActive)
            elseif what == 9 then ring.CanSlide = where > 0
            elseif what == 10 then ring:HideColliders()
            elseif what == 11 then ring:ShowColliders()
            elseif what == 12 and where == 0 then SceneObject.DestroyNow(ring.SceneObject.Transform:Child(0).SceneObject)
            elseif what == 13 and where == 0 then SceneObject.DestroyNow(ring.SceneObject)
            elseif what == 14 then ring.playTime = where / 10 end
            return what == 15
        end)
        ring.CenterFunc, ring.ClickFunc = act, act
    )";
    Run(begin);
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        // A ring that was built with a single page is replaced in the next round.
        if (!Ring || Ring->GetTransform().ChildCount() < 2) {
            DestroyNow(Ring ? &Ring->GetSceneObject() : nullptr);
            Build(Random::Integer(1, 6));
            // Build has set the callbacks to hear, so the random ones have to be put in again.
            Run(begin);
        }
        switch (Random::Integer(0, 7)) {
        case 0: Drag(Middle, {Random::Float(-900, 900), Random::Float(-90, 90)}, Random::Integer(1, 4)); break;
        case 1: Drag(Middle, {}); break;
        case 2: Run("act()"); break;
        // The script may have hidden the ring, and this brings it back so that its turns can go
        // on.
        case 3: Ring->GetSceneObject().SetActive(true); break;
        default: Loop.Run();
        }
    }
    DestroyNow(Ring ? &Ring->GetSceneObject() : nullptr);
    // A new ring has to turn like the very first one, so the random calls mustn't leave anything
    // behind that reaches beyond their own rings.
    Build(5);
    Run("ring:InitScroll({'A', 'B', 'C', 'D', 'E'}) ring:StartSliding(1)");
    Loop.Run(Turn);
    EXPECT_EQ(Pages(), "EABCD");
    DestroyNow(&Ring->GetSceneObject());
    // Two frames after the last ring has gone, no destroyed object may still be kept, not even one
    // from a turn that was broken off.
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
