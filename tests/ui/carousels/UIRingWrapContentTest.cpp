/*
 * Checks a ring of items that is turned by a finger and keeps objects only for the items in or
 * near its view, filled by a Lua callback. The fixture builds the ring with its template, and
 * Items describes the result as sorted names with their angles on the screen. Turn drags a finger
 * along the ring and leaves it down, and LetGo lifts it and runs frames until the ring has
 * settled. The tests cover the calls that change the list, the return to its ends, two fingers,
 * slow frames and callbacks that fail or destroy things.
 */
#include "client/ui/carousels/UIRingWrapContent.h"

#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "tests/Fuzz.h"
#include "tests/ui/panels/ScriptPanel.h"

#include <cmath>
#include <set>

using testing::HasSubstr;

namespace {

// Four items of 30 degrees are in view, counterclockwise from the right.
class ItemRing : public ScriptPanel {
protected:
    ItemRing() { Build(); }
    void Build() {
        RectTransform& view = Add<Image>("ring", {}, {400, 400})->GetRectTransform();
        Content = &AddRect("content", {}, {400, 400}, &view);
        // Build also runs after a script has destroyed the ring. The template lies outside the
        // ring and may still be there, so it is used again and a second "Item" isn't made.
        Ref<SceneObject> item = SceneObject::Find("Item");
        if (!item)
            item = &AddRect("Item", {600, 0}, {20, 20}).GetSceneObject();
        Turned = view.GetSceneObject().AddComponent<UIRingWrapContent>();
        FieldJson::Read(Json::Parse(R"({"m_Radius": 150, "m_OneItemAngle": 25, "m_ItemOffsetAngle": 5, "m_Content": )" +
                                    ToText(Content.Id()) + R"(, "m_ItemPrefab": )" + ToText(item->Id()) + "}"),
                        Class<UIRingWrapContent>::Info(), Turned.Get());
        Set("ring", Turned.Get());
        Run("ring.onInitializeItemLuaSelf = {name = 'self'} ring.onInitializeItemLua = hear");
    }
    // Returns the items that have objects, each as "name@angle" with its angle on the screen, and checks that they stand upright.
    std::string Items() const {
        // The set sorts the items by name, so the text doesn't depend on the order of the
        // children, which may change as the ring turns.
        std::set<std::string> items;
        for (int i = 0; i < Content->ChildCount(); ++i) {
            const Transform& item = *Content->Child(i);
            const Vector3 way = item.Position() - Content->Position();
            const int angle = static_cast<int>(std::lround(std::atan2(way.y, way.x) * Math::RadiansToDegrees));
            items.insert(item.Name() + "@" + ToText(angle));
            EXPECT_LT(Angle(item.Rotation(), Quaternion::Identity), 0.01f);
        }
        std::string text;
        for (const std::string& item : items)
            text += (text.empty() ? "" : " ") + item;
        return text;
    }
    // Returns the point of the ring that is so many degrees clockwise from the top, in pixels.
    static Vector2 At(float angle) {
        // 0 gives the top, 90 the right and -90 the left, so a growing angle turns the ring
        // clockwise. The angles in Items grow the other way, from the right.
        const float radians = angle * Math::DegreesToRadians;
        return Middle + Vector2{150 * std::sin(radians), 150 * std::cos(radians)};
    }
    void Turn(float from, float to) {
        InputFeed::FingerDown(1, At(from));
        Loop.Run();
        for (int i = 1; i <= 10; ++i) {
            InputFeed::FingerMove(1, At(from + (to - from) * static_cast<float>(i) / 10));
            Loop.Run();
        }
    }
    void LetGo() {
        InputFeed::FingerUp(1);
        Loop.Run(40);
    }

    Ref<RectTransform> Content;
    // Becomes null when a script destroys the ring, which is how the random test knows that it
    // must build another.
    Ref<UIRingWrapContent> Turned;
};

}  // namespace

TEST_F(ItemRing, ShowsItemsInView) {
    Run("ring:InitItem(1000)");
    EXPECT_EQ(Run("ring:InitItem(2 ^ 31 - 1)"), "A list can't have 2147483647 items");
    EXPECT_EQ(Heard(), "self Item0 0, self Item1 1, self Item2 2, self Item3 3");
    EXPECT_EQ(Items(), "Item0@0 Item1@30 Item2@60 Item3@90");

    // The finger goes 110 degrees in ten steps of 11, and the ring turns by 99, as the first step
    // only begins the drag. Item 2 goes from 60 to 60 - 99 = -39 and item 6 from 180 to 81.
    Turn(-130, -20);
    LetGo();
    EXPECT_EQ(Heard(), "self Item4 4, self Item5 5, self Item6 6");
    EXPECT_EQ(Items(), "Item2@-39 Item3@-9 Item4@21 Item5@51 Item6@81") << "one more at the beginning";

    Run("ring:DelItem(4)");
    EXPECT_EQ(Heard(), "self Item0 0, self Item1 1") << "from the beginning, until it moves";
    Run("ring:InitItem(6)");
    Loop.Run(2);
    EXPECT_EQ(Items(), "Item0@0 Item1@30 Item2@60 Item3@90");
    Heard();
    Run("ring:RemoveItem(1) ring:UpdateItemData(1) ring:UpdateItemData(9)");
    EXPECT_EQ(Heard(), "self Item0 0");
    // Objects keep the names they were made with. Once Item1 is gone, Item2 is filled as number 1
    // and Item3 as number 2, and the added item is a second Item3, with number 3.
    Run("ring:UpdateItemData(1, hear) ring:AddItem()");
    EXPECT_EQ(Heard(), "self Item0 0, self Item2 1, self Item3 2, self Item3 3") << "those behind it have other numbers";
    Run("ring:ClearItems()");
    Loop.Run();
    EXPECT_EQ(Items(), "");

    // The first item is at 90 - 5 = 85, and direction 1 puts the next one 25 + 5 = 30 degrees
    // clockwise from it, at 55.
    Run("ring.ViewItemNum = 2 ring.StartAngle = 90 ring.StartOffsetAngle = 5 ring:SetDirection(1) ring:InitItem(3)");
    EXPECT_EQ(Items(), "Item0@85 Item1@55");
    Run("ring.ViewItemNum = 0 ring:InitItem(3)");
    Loop.Run();
    EXPECT_EQ(Items(), "");
}

TEST_F(ItemRing, ReturnsToItsEnds) {
    const auto turned = [this](float from, float to) {
        Turn(from, to);
        LetGo();
        return Items();
    };
    Run("ring:InitItem(6)");
    EXPECT_EQ(turned(-20, -130), "Item0@0 Item1@30 Item2@60 Item3@90") << "the first one was turned past the start";
    // Four of six items fill the view, so the ring can rest at most (6 - 4) * 30 = 60 degrees from
    // its start. The last item then stands at 150 - 60 = 90, although the finger went much
    // further.
    EXPECT_EQ(turned(-170, -10), "Item1@-30 Item2@0 Item3@30 Item4@60 Item5@90");
    Run("ring:InitItem(6)");
    Loop.Run();
    // Two drags turn the ring too far, by more than half a turn.
    Turn(-10, -170);
    Loop.Run(20);
    // Only one frame passes before the second drag, so the ring is still on its way back and the
    // two drags add up. Beyond half a turn, the angle of a rotation alone no longer tells on which
    // side the start lies.
    InputFeed::FingerUp(1);
    Loop.Run();
    EXPECT_EQ(turned(-10, -170), "Item0@0 Item1@30 Item2@60 Item3@90");

    Run("ring:InitItem(2)");
    for (int frame = 0; frame < 5; ++frame) {  // the ring doesn't turn at any moment
        Loop.Run();
        EXPECT_EQ(Items(), "Item0@0 Item1@30") << "too few to fill the view";
    }
    EXPECT_EQ(turned(-170, -10), "Item0@0 Item1@30");

    // On a slow phone, a quick swipe lies within one or two frames.
    Run("ring:InitItem(6)");
    Clock::SetFixedFrameTime(0.25);
    Loop.Run(2);
    for (const int frames : {1, 2}) {
        InputFeed::FingerDown(1, At(-140));
        Loop.Run();
        // With two frames, the moves go to -125 and -110 with one frame between them. No frame is
        // run before the first move or between the last one and the lift, so the whole swipe gets
        // very few samples.
        for (int i = 1; i <= frames; ++i) {
            Loop.Run(i > 1);
            InputFeed::FingerMove(1, At(-140 + 30.0f * static_cast<float>(i) / static_cast<float>(frames)));
        }
        LetGo();
    }
    EXPECT_EQ(Items(), "Item1@-30 Item2@0 Item3@30 Item4@60 Item5@90");
    Clock::SetFixedFrameTime(0.05);

    Run("ring:SetShowType(1) ring:InitItem(6)");
    Loop.Run();
    // With show type 1, a turn back past the start stays: Item0 doesn't return to angle 0 as it
    // did above.
    EXPECT_THAT(turned(-20, -90), testing::Not(HasSubstr("Item0@0 ")));
    // A drag that begins at the ring's pivot has no direction. The angle of the ring mustn't become NaN.
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    InputFeed::FingerMove(1, Middle);
    // The finger jumps between a point on the ring and the pivot, so its direction comes and goes
    // from move to move.
    for (int i = 0; i < 10; ++i) {
        InputFeed::FingerMove(1, i % 2 ? Middle : At(-40));
        Loop.Run();
    }
    LetGo();
    EXPECT_THAT(Items(), HasSubstr("Item"));
    EXPECT_TRUE(std::isfinite(Content->LocalRotation().z));
}

TEST_F(ItemRing, IsTurnedHandOverHand) {
    Run("ring:InitItem(100)");
    const auto turned = [this] {
        Loop.Run(40);
        // Euler angles count counterclockwise from 0 to 360, so this is the clockwise turn, as
        // long as the ring has turned clockwise by less than a full circle.
        return 360 - Content->LocalEulerAngles().z;
    };
    Turn(-150, -100);
    const float first = turned();
    EXPECT_NEAR(first, 45, 2);
    // The first finger is still down at -100. The second one begins its drag with the move to -50,
    // and only the move to -40 turns the ring, by 10 degrees.
    InputFeed::FingerDown(2, At(-60));
    Loop.Run();
    InputFeed::FingerMove(2, At(-50));
    Loop.Run();
    InputFeed::FingerMove(2, At(-40));
    const float second = turned();
    EXPECT_NEAR(second, first + 10, 2);
    InputFeed::FingerMove(1, At(-98));
    EXPECT_NEAR(turned(), second, 0.1f) << "the newest finger leads";
    InputFeed::FingerUp(2);
    EXPECT_NEAR(turned(), second, 0.1f);
    // The first finger had moved to -98 without effect while the other led. The step from there to
    // -88 turns the ring by 10; counted from -100 it would be 12.
    InputFeed::FingerMove(1, At(-88));
    EXPECT_NEAR(turned(), second + 10, 2) << "the other one goes on from where it is";
    LetGo();
}

TEST_F(ItemRing, HasNoMoreItemsOnceAScriptThatFillsOneDestroysTheirTemplate) {
    // The template vanishes while Item0 is being filled, so Item1 can't be made. InitItem reports
    // this, and the finished Item0 stays.
    Run("ring.onInitializeItemLua = function() SceneObject.DestroyNow(SceneObject.Find('Item')) end");
    EXPECT_THAT(Run("ring:InitItem(9)"), HasSubstr("does not exist"));
    EXPECT_EQ(Items(), "Item0@0");
}

// The callback that fills items changes, hides or destroys the ring and its items at random, or throws.
TEST_F(ItemRing, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const char* const begin = R"(
        act = storm(function()
            local what, where = math.random(18), math.random(-1, 12)
            if what < 4 then ring:InitItem(where)
            elseif what < 6 then ring:AddItem()
            elseif what < 8 then ring:DelItem(where)
            elseif what == 8 then ring:RemoveItem(where)
            elseif what == 9 then ring:ClearItems()
            elseif what == 10 then ring:ReCreateAll()
            elseif what == 11 then ring.ViewItemNum = where
            elseif what == 12 then ring.OneItemAngle = where * 10 - 20
            elseif what == 13 then ring:UpdateItemData(where)
            elseif what == 14 then ring:SetShowType(where % 2) ring:SetDirection(where % 2)
            elseif what == 15 then SceneObject.DestroyNow(content:Child(where % 4).SceneObject)
            elseif what == 16 then ring.SceneObject:SetActive(not ring.SceneObject.IsActive)
            elseif what == 17 and where == 0 then SceneObject.DestroyNow(ring.SceneObject) end
            return what == 18
        end)
        ring.onInitializeItemLua = act
    )";
    // A new ring has a new content object and gets hear as its callback from Build, so the global
    // and the callback have to be set again for each ring.
    const auto start = [&] {
        Set("content", Content.Get());
        Run(begin);
    };
    start();
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        if (!Turned) {
            Build();
            start();
        }
        switch (Random::Integer(0, 7)) {
        case 0: InputFeed::FingerDown(1, At(Random::Float(-180, 180))); break;
        case 1: InputFeed::FingerMove(1, At(Random::Float(-180, 180))); break;
        case 2: InputFeed::FingerUp(1); break;
        case 3: Run("act()"); break;
        case 4: Turned->GetSceneObject().SetActive(true); break;
        default: Loop.Run();
        }
    }
    DestroyNow(Turned ? &Turned->GetSceneObject() : nullptr);
    InputFeed::FingerUp(1);
    do
        Loop.Run();  // quick presses of one finger are spread over several frames
    while (!Input::Touches().empty());
    Build();
    // Only the first fill of index 1 fails, as failed is remembered in a local that the callback
    // captures. The error reaches the caller of InitItem, yet all four items are in view.
    Run("local failed ring.onInitializeItemLua = function(_, _, index) if index == 1 and not failed then failed = true error('torn') end end");
    EXPECT_THAT(Run("ring:InitItem(9)"), HasSubstr("torn"));
    EXPECT_EQ(Items(), "Item0@0 Item1@30 Item2@60 Item3@90");
    DestroyNow(&Turned->GetSceneObject());
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
