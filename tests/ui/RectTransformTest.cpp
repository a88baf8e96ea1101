#include "engine/ui/UiUpdate.h"
#include "tests/ui/Screen.h"

class RectTransform_ : public UiTest {};

TEST_F(RectTransform_, FollowsItsParentByAnchorsPivotAndOffsets) {
    RectTransform& parent = AddRect("parent", {}, {400, 200});
    parent.SetPivot({0, 1});
    struct Case {
        const char* What;
        Vector2 AnchorMin, AnchorMax, Pivot, Position, SizeDelta;
        Rect Area;
        Vector2 LocalPosition, OffsetMin, OffsetMax;
    };
    RectTransform& child = AddRect("child", {}, {}, &parent);
    for (const Case& c : {Case{"fixed in the middle", {.5f, .5f}, {.5f, .5f}, {.5f, .5f}, {10, 20}, {100, 50},
                               {-50, -25, 100, 50}, {210, -80}, {-40, -5}, {60, 45}},
                          Case{"stretched with margins", {0, 0}, {1, 1}, {.5f, .5f}, {0, 0}, {-20, -40},
                               {-190, -80, 380, 160}, {200, -100}, {10, 20}, {-10, -20}},
                          Case{"a bar along the lower edge", {0, 0}, {1, 0}, {.5f, 0}, {0, 5}, {0, 30},
                               {-200, 0, 400, 30}, {200, -195}, {0, 5}, {0, 35}},
                          Case{"in a corner", {1, 1}, {1, 1}, {1, 1}, {-8, -8}, {64, 32},
                               {-64, -32, 64, 32}, {392, -8}, {-72, -40}, {-8, -8}}}) {
        SCOPED_TRACE(c.What);
        child.SetAnchors(c.AnchorMin, c.AnchorMax);
        child.SetPivot(c.Pivot);
        child.SetAnchoredPosition(c.Position);
        child.SetSizeDelta(c.SizeDelta);
        EXPECT_EQ(child.GetRect(), c.Area);
        EXPECT_EQ(child.LocalPosition(), Vector3(c.LocalPosition));
        EXPECT_EQ(child.OffsetMin(), c.OffsetMin);
        EXPECT_EQ(child.OffsetMax(), c.OffsetMax);
    }
}

TEST_F(RectTransform_, TakesThePlaceOfAPlainObjectWithoutMovingIt) {
    SceneObject* object = SceneObject::Create("plain");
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
    EXPECT_EQ(rect->GetRect(), (Rect{-50, -50, 100, 100}));
    EXPECT_EQ(inside.GetRect(), (Rect{-50, -50, 100, 100}));
}

TEST_F(RectTransform_, ACanvasThatCarriesItsCameraOnlyTakesItsScale) {
    EXPECT_EQ(Eye->GetTransform().Position().z, -1000);
    UiUpdate::Run();
    UiUpdate::Run();
    EXPECT_EQ(Surface->GetTransform().LocalScale(), Vector3(0.01f, 0.01f, 0.01f));
    EXPECT_EQ(Surface->GetTransform().Position(), Vector3());
    EXPECT_EQ(Eye->GetTransform().Position(), Vector3(0, 0, -10));
    EXPECT_EQ(Root->GetRect(), (Rect{-667, -375, 1334, 750}));
}
