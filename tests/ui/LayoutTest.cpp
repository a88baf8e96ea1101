/*
 * Checks a GridLayoutGroup through the places and sizes it gives its children. The fixture fills
 * one grid with five cells, and the tests change the grid or its children, then call Places, which
 * runs a UI update before it measures, so changes need no update of their own. Places answers in
 * the order of m_Cells, which starts as the order of the children but parts from it once a test
 * moves or removes one.
 */
#include "engine/object/Class.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/UiUpdate.h"
#include "tests/ui/Screen.h"

#include <limits>

using testing::ElementsAre;

class GridLayout_ : public UiTest {
protected:
    // The width is exactly three cells and two gaps, 3 * 100 + 2 * 10 = 320, so a third column
    // just fits.
    GridLayoutGroup* m_Grid = Add<GridLayoutGroup>("grid", {}, {320, 220});
    std::vector<RectTransform*> m_Cells;

    GridLayout_() {
        m_Grid->SetCellSize({100, 50});
        m_Grid->SetSpacing({10, 10});
        for (int i = 0; i < 5; ++i)
            AddCell();
    }
    RectTransform& AddCell() {
        m_Cells.push_back(&AddRect("cell", {}, {1, 1}, RectTransform::Of(&m_Grid->GetTransform())));
        return *m_Cells.back();
    }

    // Returns how far each cell's upper left corner is from that of the grid, to the right and down.
    std::vector<Vector2> Places() {
        UiUpdate::Run();
        std::vector<Vector2> places;
        for (const RectTransform* cell : m_Cells) {
            // Positions count from the middle of the grid with y upwards, so half the size is
            // added and y is turned round. Corner 1 is the upper left one: for a cell in the first
            // place it lies at (-160, 110), which gives (0, 0).
            const Vector2 size = RectTransform::Of(&m_Grid->GetTransform())->Size();
            const Vector3 corner = cell->LocalPosition() + cell->LocalCorners()[1];
            places.push_back({corner.x + size.x / 2, size.y / 2 - corner.y});
        }
        return places;
    }
};

TEST_F(GridLayout_, PutsChildrenIntoCells) {
    struct Case {
        const char* What;
        GridConstraint Constraint;
        int Count;
        GridAxis Axis;
        GridCorner Corner;
        ChildAlignment Alignment;
        std::vector<Vector2> Places;
    };
    using V = std::vector<Vector2>;
    const auto upperLeft = ChildAlignment::UpperLeft;
    // Two columns of five cells take 210 x 170 of the 320 x 220. Centred, that leaves 55 at the
    // left and 25 above, where the last case starts. From the lower right, the first cell gets the
    // second column of the third row, (110, 120).
    for (const Case& c :
         {Case{"as many as fit", GridConstraint::Flexible, 2, GridAxis::Horizontal, GridCorner::UpperLeft, upperLeft,
               V{{0, 0}, {110, 0}, {220, 0}, {0, 60}, {110, 60}}},
          Case{"two columns", GridConstraint::FixedColumnCount, 2, GridAxis::Horizontal, GridCorner::UpperLeft, upperLeft,
               V{{0, 0}, {110, 0}, {0, 60}, {110, 60}, {0, 120}}},
          Case{"two rows, down first", GridConstraint::FixedRowCount, 2, GridAxis::Vertical, GridCorner::UpperLeft, upperLeft,
               V{{0, 0}, {0, 60}, {110, 0}, {110, 60}, {220, 0}}},
          Case{"two rows, along first", GridConstraint::FixedRowCount, 2, GridAxis::Horizontal, GridCorner::UpperLeft, upperLeft,
               V{{0, 0}, {110, 0}, {220, 0}, {0, 60}, {110, 60}}},
          Case{"from the lower right", GridConstraint::FixedColumnCount, 2, GridAxis::Horizontal, GridCorner::LowerRight, upperLeft,
               V{{110, 120}, {0, 120}, {110, 60}, {0, 60}, {110, 0}}},
          Case{"in the middle", GridConstraint::FixedColumnCount, 2, GridAxis::Horizontal, GridCorner::UpperLeft,
               ChildAlignment::MiddleCenter, V{{55, 25}, {165, 25}, {55, 85}, {165, 85}, {55, 145}}}}) {
        // The grid is shared by all cases, so each one writes all five settings and inherits none.
        // The first passes a count of 2 and still gets three columns, as Flexible goes by the
        // width.
        SCOPED_TRACE(c.What);
        m_Grid->SetConstraint(c.Constraint);
        m_Grid->SetConstraintCount(c.Count);
        m_Grid->SetStartAxis(c.Axis);
        m_Grid->SetStartCorner(c.Corner);
        m_Grid->SetAlignment(c.Alignment);
        EXPECT_EQ(Places(), c.Places);
        // The cells were made 1 x 1, so this size can only come from the grid.
        EXPECT_EQ(m_Cells[4]->Size(), Vector2(100, 50));
    }
}

TEST_F(GridLayout_, FollowsEveryChangeOfItsChildrenAndItself) {
    m_Grid->SetPadding({5, 0, 7, 0});
    EXPECT_EQ(Places()[1], Vector2(115, 7));
    m_Grid->SetPadding({});
    m_Cells[0]->GetSceneObject().SetActive(false);
    EXPECT_EQ(Places()[1], Vector2(0, 0));
    m_Cells[0]->GetSceneObject().SetActive(true);
    EXPECT_EQ(Places()[1], Vector2(110, 0));
    m_Cells[4]->GetSceneObject().SetAsFirstSibling();
    EXPECT_EQ(Places()[0], Vector2(110, 0));
    // The cell leaves the grid but stays in m_Cells, so from here on only the places of the others
    // mean something.
    m_Cells[4]->SetParent(Root);
    EXPECT_EQ(Places()[0], Vector2(0, 0));
    DestroyNow(&m_Cells[0]->GetSceneObject());
    // Places reads through these pointers, so the destroyed cell has to go before the next call.
    m_Cells.erase(m_Cells.begin());
    EXPECT_EQ(Places()[0], Vector2(0, 0));
    AddCell();
    // The new cell is the fourth child of the grid and opens the second row. When one before it
    // ignores the layout it moves up to third, at 220, and in a grid 100 wide the third lies at 2
    // * 60 = 120 down.
    EXPECT_EQ(Places().back(), Vector2(0, 60));
    m_Cells[0]->GetSceneObject().AddComponent<LayoutElement>()->SetIgnoresLayout(true);
    EXPECT_EQ(Places().back(), Vector2(220, 0));
    RectTransform::Of(&m_Grid->GetTransform())->SetSizeDelta({100, 500});
    EXPECT_EQ(Places().back(), Vector2(0, 120));
}

TEST_F(GridLayout_, PaddingsOfAnySizeAddUp) {
    constexpr int most = std::numeric_limits<int>::max();
    m_Grid->SetPadding({most, most, most, most});
    m_Grid->SetStartAxis(GridAxis::Vertical);
    // Left and right together are about 4.29e9, more than an int holds, so the sum must not be
    // made in int.
    EXPECT_GT(LayoutSizes::Min(*RectTransform::Of(&m_Grid->GetTransform()), RectAxis::Horizontal), 4e9f);
    EXPECT_GT(Places()[0].x, 2e9f);
}

TEST_F(GridLayout_, CellsThatAreTooWideByARoundingErrorStillFit) {
    RectTransform::Of(&m_Grid->GetTransform())->SetSizeDelta({100, 100});
    m_Grid->SetSpacing({});
    // Three such cells are about 100.0003 wide in a grid of 100. Without some tolerance only two
    // would fit, and the fourth cell would land in the second column.
    m_Grid->SetCellSize({100 / 3.0f + 0.0001f, 50});
    EXPECT_EQ(Places()[3], Vector2(0, 50));
}

TEST_F(GridLayout_, ADisabledOneLeavesChildrenWhereTheyAre) {
    Places();
    m_Grid->SetEnabled(false);
    m_Cells[0]->SetAnchoredPosition({70, -70});
    m_Cells[1]->GetSceneObject().SetAsLastSibling();
    const Vector3 position = m_Cells[0]->LocalPosition();
    Places();
    EXPECT_EQ(m_Cells[0]->LocalPosition(), position);
    m_Grid->SetEnabled(true);
    EXPECT_EQ(Places()[0], Vector2(0, 0));
}

TEST_F(GridLayout_, SizesCanBeAskedForAndSetByHand) {
    const RectTransform& rect = *RectTransform::Of(&m_Grid->GetTransform());
    // Sizes are asked for without an update before. Three columns give two rows, 2 * 50 + 10 =
    // 110, and two columns give three, 3 * 50 + 2 * 10 = 170.
    EXPECT_EQ(LayoutSizes::Preferred(rect, RectAxis::Vertical), 110);
    m_Grid->SetConstraint(GridConstraint::FixedColumnCount);
    EXPECT_EQ(LayoutSizes::Min(rect, RectAxis::Horizontal), 210);
    EXPECT_EQ(LayoutSizes::Preferred(rect, RectAxis::Vertical), 170);
    auto* byHand = m_Grid->GetSceneObject().AddComponent<LayoutElement>();
    byHand->SetPreferredHeight(20);
    byHand->SetMinHeight(10);
    // The value set by hand wins although it is smaller than the 170 of the grid.
    EXPECT_EQ(LayoutSizes::Preferred(rect, RectAxis::Vertical), 20);
    EXPECT_EQ(LayoutSizes::Preferred(rect, RectAxis::Horizontal), 210) << "what is not set is asked of the others";
    EXPECT_EQ(LayoutSizes::Flexible(rect, RectAxis::Horizontal), 0);
}
