/*
 * Checks a component that stacks the items of a column around the height of an anchor, and then
 * shifts them sideways by a curve as they move up and down. It begins to follow the items when a
 * script calls SetAnimationCurveData with the anchor. The fixture builds the column, the anchor
 * and a simple curve. The tests change the number or the height of the items, run frames and
 * compare world positions.
 */
#include "client/ui/carousels/AnimationCurveHelper.h"

#include "engine/device/Screen.h"
#include "tests/Logged.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::HasSubstr;

namespace {

// A column of items that are half a world unit high: 100 units of the screen are one of the world. The curve's offset
// is 0 far away from the anchor, and 1 at its height.
class CurvedColumn : public ScriptPanel {
protected:
    CurvedColumn() {
        Surface->GetTransform().SetLocalScale({0.01f, 0.01f, 0.01f});
        Column = &AddRect("column");
        AddRect("anchor").SetPosition({0, 1, 7});
        // AddRect has just put the anchor at the end of the root, so it is the last child.
        Set("anchor", &Root->Child(Root->ChildCount() - 1)->GetSceneObject());
        Helper = Column->GetSceneObject().AddComponent<AnimationCurveHelper>();
        // The tangents of 2 equal the slope between the two keys, 1 / 0.5, so the curve is a
        // straight line there: at 0.125 it gives 0.25.
        Helper->positionCurve = Curve({{0, 0, 2, 2}, {0.5f, 1, 2, 2}});
        Set("column", Helper);
    }
    // New items go to the end, and surplus ones leave from the front. They have to be destroyed at
    // once, as the loop ends only when the child count has fallen.
    void SetCount(int count) {
        while (Column->ChildCount() < count)
            AddRect("item", {100.0f * static_cast<float>(Column->ChildCount()), 0}, {50, 50}, Column);
        while (Column->ChildCount() > count)
            DestroyNow(&Column->Child(0)->GetSceneObject());
    }
    Vector3 Item(int index) const { return Column->Child(index)->Position(); }

    RectTransform* Column;
    AnimationCurveHelper* Helper;
};

}  // namespace

TEST_F(CurvedColumn, StacksItsItemsAroundTheAnchor) {
    struct Case {
        int Width, Height, Count;
        float First, Gap;  // the first item's height above the anchor, before 0.05 is subtracted; the gap between two items
    };
    // Two of these screens have almost the same shape, 2732 / 2048 = 1.334 and 2224 / 1668 =
    // 1.333, but different gaps, so neither row can stand for the other.
    for (const Case& each :
         {Case{1334, 750, 1, 0, 0.2f},
          {1334, 750, 2, 0.5f, 0.2f},
          {1334, 750, 3, 1, 0.2f},
          {1334, 750, 4, 1.5f, 0.2f},
          {1334, 750, 5, 1.5f, 0.2f},
          {1334, 750, 6, 2, 0.2f},
          {2732, 2048, 6, 2, 0.2f},
          {2224, 1668, 6, 1.5f, 0.15f},
          {750, 1334, 7, 1.5f, 0.15f}}) {
        SCOPED_TRACE(testing::Message() << each.Width << " x " << each.Height << ", " << each.Count << " items");
        Screen::SetResolution(each.Width, each.Height);
        Loop.Run();
        SetCount(each.Count);
        Run("column:SetAnimationCurveData(anchor)");
        // Three items are expected at 1 + 1 - 0.05 = 1.95, 1.25 and 0.55: each step down is the
        // item's height of 0.5 plus the gap of 0.2.
        for (int i = 0; i < each.Count; ++i)
            EXPECT_NEAR(Item(i).y, 1 + each.First - 0.05f - static_cast<float>(i) * (0.5f + each.Gap), 1e-4) << i;
    }
}

TEST_F(CurvedColumn, SwingsAsItsItemsMoveUpAndDown) {
    SetCount(3);
    Column->Child(1)->GetSceneObject().SetActive(false);
    const Vector3 hidden = Item(1);
    const float start = Item(0).x;
    Run("column:OpenDebugMode(true) column:SetAnimationCurveData(anchor)");
    EXPECT_TRUE(Exactly(Item(1), hidden));
    // The expected x is counted from start, so offsets mustn't add up from frame to frame. At the
    // anchor's height it is start + 1 - 1.7 = start - 0.7. The depth of 3 is there to be set back
    // to 0.
    const auto expectOffset = [&](float y, float offset) {
        Column->Child(0)->SetPosition({Item(0).x, y, 3});
        Loop.Run(2);
        EXPECT_EQ(Item(0), Vector3(start + offset - 1.7f, y, 0)) << y;
    };
    // These heights are 0, 2.5, 2.5, 5 and 41 units away from the anchor at 1. The same distance
    // above and below gives the same offset.
    expectOffset(1, 1);
    expectOffset(-1.5f, 0.25f);
    expectOffset(3.5f, 0.25f);
    expectOffset(6, 0);
    expectOffset(-40, 0);

    const ::Logged log(Log::Level::Error);
    // This item was there when the data were set. Later frames have to go on without it.
    DestroyNow(&Column->Child(2)->GetSceneObject());
    expectOffset(1, 1);
    EXPECT_THAT(log.Lines, testing::IsEmpty());
    Run("column.Enabled = false column.Enabled = true");
    Column->Child(0)->SetPosition({9, 9, 9});
    Loop.Run();
    EXPECT_EQ(Item(0), Vector3(9, 9, 9)) << "it follows again when a script says so";
    Run("column:SetAnimationCurveData(anchor)");
    Loop.Run();
    EXPECT_LT(Item(0).x, 9);
}

TEST_F(CurvedColumn, NeedsAnAnchorAndItems) {
    // On failure, pcall returns false and the error, and select keeps the error. A call that
    // succeeds leaves an empty text.
    const auto error = [&](const char* call) { return Run(std::string("return select(2, pcall(function() ") + call + " end))"); };
    // The column has no items yet, so even a good anchor is refused.
    EXPECT_THAT(error("column:SetAnimationCurveData(anchor)"), HasSubstr("has to be an element of a screen"));
    SetCount(2);
    Run("column:SetAnimationCurveData(anchor)");
    const Vector3 before = Item(0);
    for (const char* call : {"column:SetAnimationCurveData(nil)", "column:SetAnimationCurveData()", "column:OpenDebugMode(1)"})
        EXPECT_NE(error(call), "") << call;
    SceneObject::Create("Stone")->SetParent(&Column->GetSceneObject());
    // As the first child, the stone moves the former item 0 to index 1, which is why Item(1) is
    // compared with before.
    Column->Child(2)->GetSceneObject().SetAsFirstSibling();
    EXPECT_THAT(error("column:SetAnimationCurveData(anchor)"), HasSubstr("has to be an element of a screen"));
    Loop.Run();
    EXPECT_TRUE(Exactly(Item(1), before)) << "nothing has moved";
}
