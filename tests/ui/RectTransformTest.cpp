/*
 * Checks how a RectTransform gets its place and size from its parent, anchors, pivot, anchored
 * position and size delta, and how it turns these back when a size, an edge or a position is
 * written instead. Most tests build a small tree with known numbers, change one thing and read the
 * results at once; a UI update is run only where screen points are looked up through the camera.
 * The rest cover copying, stored fields, a change of parent, replacing a plain Transform and the
 * box around a tree.
 */
#include "engine/object/Class.h"
#include "engine/object/SceneBuilder.h"
#include "engine/ui/UiUpdate.h"
#include "tests/ui/Screen.h"

class RectTransform_ : public UiTest {};

TEST_F(RectTransform_, FollowsItsParentByAnchorsPivotAndOffsets) {
    RectTransform& parent = AddRect("parent", {}, {400, 200});
    // With the pivot in the upper left corner the parent reaches from 0 to 400 and from 0 down to
    // -200 in its own space. Its middle is (200, -100), and adding the position (10, 20) gives the
    // (210, -80) of the first case.
    parent.SetPivot({0, 1});
    struct Case {
        const char* What;
        Vector2 AnchorMin, AnchorMax, Pivot, Position, SizeDelta;
        Rect Area;
        Vector2 LocalPosition, OffsetMin, OffsetMax;
    };
    RectTransform& child = AddRect("child", {}, {}, &parent);
    // For stretched anchors the size delta is added to the size of the parent, 400 - 20 and 200 -
    // 40, which gives 380 x 160. The lower offset is the position less the pivot's share of the
    // size delta: 0 + 0.5 * 20 = 10.
    for (const Case& c :
         {Case{"fixed in the middle",
               {.5f, .5f},
               {.5f, .5f},
               {.5f, .5f},
               {10, 20},
               {100, 50},
               {-50, -25, 100, 50},
               {210, -80},
               {-40, -5},
               {60, 45}},
          Case{"stretched with margins",
               {0, 0},
               {1, 1},
               {.5f, .5f},
               {0, 0},
               {-20, -40},
               {-190, -80, 380, 160},
               {200, -100},
               {10, 20},
               {-10, -20}},
          Case{"a bar along the lower edge", {0, 0}, {1, 0}, {.5f, 0}, {0, 5}, {0, 30}, {-200, 0, 400, 30}, {200, -195}, {0, 5}, {0, 35}},
          Case{"in a corner", {1, 1}, {1, 1}, {1, 1}, {-8, -8}, {64, 32}, {-64, -32, 64, 32}, {392, -8}, {-72, -40}, {-8, -8}}}) {
        SCOPED_TRACE(c.What);
        child.SetAnchors(c.AnchorMin, c.AnchorMax);
        child.SetPivot(c.Pivot);
        child.SetAnchoredPosition(c.Position);
        child.SetSizeDelta(c.SizeDelta);
        EXPECT_EQ(child.GetRect(), c.Area);
        EXPECT_EQ(child.LocalPosition(), Vector3(c.LocalPosition));
        EXPECT_EQ(child.OffsetMin(), c.OffsetMin);
        EXPECT_EQ(child.OffsetMax(), c.OffsetMax);

        // Writing one offset keeps the other, and the stored anchors and pivot.
        child.SetOffsetMin(c.OffsetMin - Vector2{7, 3});
        EXPECT_EQ(child.OffsetMin(), c.OffsetMin - Vector2(7, 3));
        EXPECT_EQ(child.OffsetMax(), c.OffsetMax);
        child.SetOffsetMax(c.OffsetMax + Vector2{5, 1});
        EXPECT_EQ(child.OffsetMin(), c.OffsetMin - Vector2(7, 3));
        // The lower left corner went out by (7, 3) and the upper right one by (5, 1), together
        // (12, 4).
        EXPECT_EQ(child.Size(), c.Area.Size() + Vector2(12, 4));
        EXPECT_EQ(child.Pivot(), c.Pivot);
    }
}

TEST_F(RectTransform_, SizesAndInsetsHoldWhateverTheAnchorsAre) {
    RectTransform& parent = AddRect("parent", {}, {400, 200});
    RectTransform& child = AddRect("child", {30, 10}, {60, 20}, &parent);
    child.SetAnchors({0, 0}, {1, 0.5f});
    child.SetSize(RectAxis::Horizontal, 90);
    child.SetSize(RectAxis::Vertical, 45);
    EXPECT_EQ(child.Size(), Vector2(90, 45));
    // The anchors span 400 x 100 of the parent, and the delta is what is missing from that: 90 -
    // 400 and 45 - 100.
    EXPECT_EQ(child.SizeDelta(), Vector2(-310, -55));
    EXPECT_EQ(child.AnchoredPosition(), Vector2(30, 10));

    child.SetPivot({0.25f, 1});
    child.SetInsetAndSizeFromEdge(RectEdge::Right, 10, 100);
    child.SetInsetAndSizeFromEdge(RectEdge::Top, 5, 50);
    // Both anchors move to the edges that were named, which replaces the stretching from before.
    EXPECT_EQ(child.AnchorMin(), Vector2(1, 1));
    // The parent ends at 200 and 100. An inset of 10 puts the right edge at 190 and 100 of width
    // the left one at 90; 5 from the top gives 95, and 50 of height 45. The uneven pivot must not
    // shift this.
    EXPECT_EQ(RectTransform::BoundsIn(parent, child).Min(), Vector3(90, 45));
    EXPECT_EQ(RectTransform::BoundsIn(parent, child).Max(), Vector3(190, 95));
}

TEST_F(RectTransform_, StretchedOnesFollowThroughAllFloors) {
    RectTransform& top = AddRect("top", {}, {400, 200});
    RectTransform& middle = AddRect("middle", {}, {-40, -40}, &top);
    middle.SetAnchors({0, 0}, {1, 1});
    RectTransform& inner = AddRect("inner", {0, 0}, {10, 10}, &middle);
    inner.SetAnchors({1, 1}, {1, 1});
    // The middle one is 360 x 160, and its upper right corner is half of that from its own middle.
    EXPECT_EQ(inner.LocalPosition(), Vector3(180, 80));
    top.SetSizeDelta({600, 300});
    EXPECT_EQ(middle.Size(), Vector2(560, 260));
    // Only the topmost size was written and no update was run, yet the innermost position is
    // already the new one.
    EXPECT_EQ(inner.LocalPosition(), Vector3(280, 130));
}

TEST_F(RectTransform_, MovingTheObjectMovesTheAnchoredPosition) {
    RectTransform& parent = AddRect("parent", {50, 50}, {400, 200});
    RectTransform& child = AddRect("child", {}, {10, 10}, &parent);
    child.SetAnchors({1, 1}, {1, 1});
    child.SetLocalPosition({0, 0, 7});
    // The anchor lies at (200, 100) from the middle of the parent, so being in that middle means
    // (-200, -100) from the anchor. The depth has no anchor and passes through as it is.
    EXPECT_EQ(child.AnchoredPosition3D(), Vector3(-200, -100, 7));
    child.SetPosition(parent.TransformPoint({200, 100, 0}));
    EXPECT_EQ(child.AnchoredPosition3D(), Vector3(0, 0, 0));
}

TEST_F(RectTransform_, TwoWaysToAnotherParent) {
    RectTransform& small = AddRect("small", {100, 0}, {200, 100});
    RectTransform& large = AddRect("large", {-100, 0}, {600, 300});
    RectTransform& child = AddRect("child", {0, 0}, {-20, -20}, &small);
    child.SetAnchors({0, 0}, {1, 1});
    child.SetParent(&large, false);
    EXPECT_EQ(child.SizeDelta(), Vector2(-20, -20));
    // Without keeping its place the child keeps its stored numbers, and these are read against the
    // new parent: 600 - 20 and 300 - 20.
    EXPECT_EQ(child.Size(), Vector2(580, 280));
    EXPECT_EQ(child.LocalPosition(), Vector3());

    const Vector3 before = child.Position();
    child.SetParent(&small, true);
    EXPECT_EQ(child.Position(), before);
    // Keeping its place means that the stored position has to change: the child stays at -100, and
    // its new parent is at 100.
    EXPECT_EQ(child.AnchoredPosition(), Vector2(-200, 0));
}

TEST_F(RectTransform_, CopiesFitTheirNewParent) {
    RectTransform& small = AddRect("small", {}, {200, 100});
    RectTransform& large = AddRect("large", {}, {600, 300});
    RectTransform& child = AddRect("child", {5, 0}, {0, 0}, &small);
    child.SetAnchors({0, 0}, {1, 1});
    AddRect("grandchild", {}, {-10, -10}, &child).SetAnchors({0, 0}, {1, 1});
    const RectTransform* copy = RectTransform::Of(&SceneObject::Copy(&child.GetSceneObject(), &large)->GetTransform());
    EXPECT_EQ(copy->Size(), Vector2(600, 300));
    EXPECT_EQ(copy->AnchoredPosition(), Vector2(5, 0));
    // The grandchild has to fit the size of the copy, 600 - 10, and not that of the child it was
    // copied from.
    EXPECT_EQ(RectTransform::Of(copy->Child(0))->Size(), Vector2(590, 290));
}

TEST_F(RectTransform_, StoredValuesMakeTheRectangle) {
    SceneBuilder builder;
    SceneObject* panel = builder.AddObject("panel");
    SceneObject* button = builder.AddObject("button", panel);
    // Writes straight into the field without a setter, as loading stored data would. The name must
    // be that of an existing Vector2 field, since neither a null result nor the type is checked.
    const auto set = [&](SceneObject& object, const char* field, Vector2 value) {
        // The component is added at the first value for an object and found again for the later
        // ones.
        Component* rect = object.GetComponent<RectTransform>() ? object.GetComponent<RectTransform>()
                                                               : builder.AddComponent(object, Class<RectTransform>::Info());
        *static_cast<Vector2*>(rect->GetClass().FindField(field)->In(*rect)) = value;
    };
    set(*button, "AnchorMin", {0, 0});
    set(*button, "AnchorMax", {1, 0});
    set(*button, "SizeDelta", {0, 40});
    set(*panel, "SizeDelta", {300, 200});
    SceneObject* made = SceneObject::Copy(builder.Finish());
    const auto* rect = made->Child(0)->GetComponent<RectTransform>();
    // The button takes the full 300 of the panel and its own height of 40, and its middle is on
    // the lower edge, at -100.
    EXPECT_EQ(rect->GetRect(), (Rect{-150, -20, 300, 40}));
    EXPECT_EQ(rect->LocalPosition(), Vector3(0, -100));
    EXPECT_EQ(Class<RectTransform>::Info().FindField("LocalPosition"), nullptr) << "two fields would say the same thing";
}

TEST_F(RectTransform_, TakesThePlaceOfAPlainObjectWithoutMovingIt) {
    SceneObject* object = SceneObject::Create("plain");
    // A Ref and not a plain pointer, because the component it refers to is replaced below, and it
    // is expected to lead to the new one.
    const Ref<Transform> before = &object->GetTransform();
    SceneObject* child = SceneObject::Create("child");
    child->SetParent(object);
    RectTransform& inside = RectTransform::OfOrMake(*child);
    inside.SetAnchors({0, 0}, {1, 1});
    inside.SetSizeDelta({});
    before->SetLocalPosition({3, 4, 5});
    auto* rect = object->AddComponent<RectTransform>();
    EXPECT_EQ(before.Get(), rect);
    EXPECT_EQ(rect->LocalPosition(), Vector3(3, 4, 5));
    EXPECT_EQ(rect->AnchoredPosition3D(), Vector3(3, 4, 5));
    // A size was never given, so 100 x 100 is what a new one starts with. The stretched child
    // takes on the same size as soon as its parent has a rectangle.
    EXPECT_EQ(rect->GetRect(), (Rect{-50, -50, 100, 100}));
    EXPECT_EQ(inside.GetRect(), (Rect{-50, -50, 100, 100}));
}

TEST_F(RectTransform_, ScreenPointsFindTheirPlaceOnIt) {
    RectTransform& rect = AddRect("rect", {100, 50}, {200, 100});
    UiUpdate::Run();
    // The middle of the screen is (667, 375).
    EXPECT_LT(Distance(*rect.ScreenToLocalPoint({777, 425}, Eye), {10, 0}), 1e-3f);
    EXPECT_LT(Distance(*rect.ScreenToWorldPoint({667, 375}, Eye), {}), 1e-5f);
    EXPECT_LT(Distance(RectTransform::WorldToScreenPoint(rect.Position(), Eye), {767, 425}), 1e-3f);

    struct Case {
        Vector2 Point;
        bool IsInside;
    };
    // A scale of 0 in depth can't be inverted as a whole, but a flat rectangle has no depth and
    // must still be found. The points lie one pixel inside or outside the edges at 667, 867 and
    // 475.
    for (const Vector3& scale : {Vector3{1, 1, 1}, Vector3{1, 1, 0}}) {
        rect.SetLocalScale(scale);
        for (const Case& c :
             {Case{{668, 376}, true}, Case{{866, 474}, true}, Case{{666, 400}, false}, Case{{868, 400}, false}, Case{{700, 476}, false}})
            EXPECT_EQ(rect.ContainsScreenPoint(c.Point, Eye), c.IsInside) << c.Point.x << " " << c.Point.y;
        // Corner 2 is the upper right one. It lies 200 x 100 units from the middle of the canvas,
        // and 100 units make one of the world.
        EXPECT_EQ(rect.WorldCorners()[2], Vector3(2, 1));
        EXPECT_EQ(RectTransform::BoundsIn(*Root, rect).Size(), Vector3(200, 100));
    }

    // Seen from the side there is nothing to hit.
    rect.SetLocalEulerAngles({0, 90, 0});
    // The result is empty and not some point far away, so callers have to check it before they use
    // it.
    EXPECT_FALSE(rect.ScreenToLocalPoint({767, 425}, Eye));
    rect.SetLocalScale({0, 0, 0});
    EXPECT_FALSE(rect.ContainsScreenPoint({767, 425}, Eye));
}

TEST_F(RectTransform_, WithoutACameraWorldUnitsArePixels) {
    RectTransform& rect = *SceneObject::Create("rect")->AddComponent<RectTransform>();
    rect.SetPosition({100, 100, 30});
    // The rectangle has the 100 x 100 it starts with and reaches from 50 to 150. With one edge in
    // and the other out, a point on the border of two neighbours belongs to just one of them.
    EXPECT_TRUE(rect.ContainsScreenPoint({50, 50}, nullptr)) << "the lower edges belong to it";
    EXPECT_FALSE(rect.ContainsScreenPoint({150, 100}, nullptr)) << "the upper ones don't";
    // The point lies in the plane of the rectangle, so it has its depth of 30.
    EXPECT_EQ(*rect.ScreenToWorldPoint({60, 70}, nullptr), Vector3(60, 70, 30));
}

TEST_F(RectTransform_, TheBoxAroundATreeLeavesOutWhatIsHidden) {
    RectTransform& panel = AddRect("panel", {}, {100, 100});
    AddRect("badge", {60, 60}, {20, 20}, &panel);
    AddRect("hint", {500, 0}, {20, 20}, &panel).GetSceneObject().SetActive(false);
    const Bounds box = RectTransform::BoundsIn(*Root, panel);
    EXPECT_EQ(box.Min(), Vector3(-50, -50));
    // The badge sticks out to 60 + 10 = 70 and widens the box. The hint would take it to 510 if it
    // were active.
    EXPECT_EQ(box.Max(), Vector3(70, 70));
}
