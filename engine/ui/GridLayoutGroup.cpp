/*
 * Lays out children in a grid of equal cells and works out how much room that grid needs. Arrange
 * gets the length of a line from CellsInLine, derives columns and rows from it, and places each
 * child by its index. MinSize and PreferredSize only count cells and turn the count into a length
 * with SizeOf. Without a constraint, counts come from the current rectangle, so the width has to
 * be set before the height is asked for.
 */
#include "engine/ui/GridLayoutGroup.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace {

// Cells that are too wide by a rounding error still fit.
constexpr float Forgiven = 0.001f;

// Solves n * cell + (n - 1) * spacing <= room for n: a room of 320 with cells of 100 and gaps of
// 10 gives 330 / 110 = 3. The result is 1 even if no cell fits, and the largest int if cell and
// gap add up to nothing or less.
int CellsThatFit(float room, float cell, float spacing) {
    const float step = cell + spacing;
    return step > 0 ? std::max(1, Math::FloorToInt((room + spacing + Forgiven) / step)) : std::numeric_limits<int>::max();
}

// Rounds up: 7 cells in lines of 3 make 3 lines. The sum needs 64 bits because `by` may be the
// largest int from CellsThatFit; it must be at least 1.
int DividedUp(int count, int by) { return static_cast<int>((static_cast<std::int64_t>(count) + by - 1) / by); }

}  // namespace

// The number of cells in a row or, if columns are filled first, in a column.
int GridLayoutGroup::CellsInLine(int childCount) const {
    const bool isHorizontal = m_StartAxis == GridAxis::Horizontal;
    if (m_Constraint != GridConstraint::Flexible) {
        // The constraint is the line length itself only if it counts in the direction in which
        // cells fill up. Otherwise it is the number of lines to divide by: 7 children in 2 fixed
        // rows, filled row by row, get 4 to a row.
        const bool countsAlongAxis = (m_Constraint == GridConstraint::FixedColumnCount) == isHorizontal;
        return std::max(1, countsAlongAxis ? m_ConstraintCount : DividedUp(childCount, m_ConstraintCount));
    }
    const float height = GetRectTransform().Size().y - PaddingAlong(RectAxis::Vertical);
    return isHorizontal ? CellsAcross() : CellsThatFit(height, m_CellSize.y, m_Spacing.y);
}

int GridLayoutGroup::CellsAcross() const {
    const float width = GetRectTransform().Size().x - PaddingAlong(RectAxis::Horizontal);
    return CellsThatFit(width, m_CellSize.x, m_Spacing.x);
}

void GridLayoutGroup::Arrange() {
    const std::vector<RectTransform*> children = Children();
    const int count = static_cast<int>(children.size());
    if (count == 0)
        return;
    const bool isHorizontal = m_StartAxis == GridAxis::Horizontal;
    const int inLine = CellsInLine(count);
    // With fewer children than fit in a line, the block is only as long as the cells in use. This
    // also keeps the largest int out of the sizes below.
    const int used = std::min(inLine, count), lines = DividedUp(count, inLine);
    const int columns = isHorizontal ? used : lines, rows = isHorizontal ? lines : used;
    const Vector2 step = m_CellSize + m_Spacing;
    const Vector2 start{StartOf(RectAxis::Horizontal, static_cast<float>(columns) * step.x - m_Spacing.x),
                        StartOf(RectAxis::Vertical, static_cast<float>(rows) * step.y - m_Spacing.y)};
    const bool fromRight = m_StartCorner == GridCorner::UpperRight || m_StartCorner == GridCorner::LowerRight;
    const bool fromBelow = m_StartCorner == GridCorner::LowerLeft || m_StartCorner == GridCorner::LowerRight;
    for (int i = 0; i < count; ++i) {
        int column = isHorizontal ? i % inLine : i / inLine;
        int row = isHorizontal ? i / inLine : i % inLine;
        // Mirrored within the block, so that an incomplete last line begins at the start corner
        // too: with 3 columns, the child at index 3 moves from column 0 to 2.
        if (fromRight)
            column = columns - 1 - column;
        if (fromBelow)
            row = rows - 1 - row;
        Place(*children[i], RectAxis::Horizontal, start.x + step.x * static_cast<float>(column), m_CellSize.x);
        Place(*children[i], RectAxis::Vertical, start.y + step.y * static_cast<float>(row), m_CellSize.y);
    }
}

// Returns the size along an axis that this number of cells needs, with spacing and padding.
float GridLayoutGroup::SizeOf(RectAxis axis, int cells) const {
    const float step = Along(axis, m_CellSize + m_Spacing);
    return PaddingAlong(axis) + step * static_cast<float>(cells) - Along(axis, m_Spacing);
}

float GridLayoutGroup::MinSize(RectAxis axis) {
    const int count = static_cast<int>(Children().size());
    const bool isHorizontal = axis == RectAxis::Horizontal;
    // A flexible grid can shrink to one column. Its height follows from the columns that fit the
    // current width, whatever the start axis.
    if (m_Constraint == GridConstraint::Flexible)
        return SizeOf(axis, isHorizontal ? 1 : DividedUp(count, CellsAcross()));
    const bool isCounted = (m_Constraint == GridConstraint::FixedColumnCount) == isHorizontal;
    return SizeOf(axis, isCounted ? m_ConstraintCount : DividedUp(count, m_ConstraintCount));
}

// Without a constraint, the preferred width has room for about as many columns as rows.
float GridLayoutGroup::PreferredSize(RectAxis axis) {
    if (m_Constraint != GridConstraint::Flexible || axis == RectAxis::Vertical)
        return MinSize(axis);
    return SizeOf(axis, Math::CeilToInt(std::sqrt(static_cast<float>(Children().size()))));
}

void GridLayoutGroup::SetCellSize(Vector2 size) { Set(m_CellSize, size); }
void GridLayoutGroup::SetSpacing(Vector2 spacing) { Set(m_Spacing, spacing); }
void GridLayoutGroup::SetStartCorner(GridCorner corner) { Set(m_StartCorner, corner); }
void GridLayoutGroup::SetStartAxis(GridAxis axis) { Set(m_StartAxis, axis); }
void GridLayoutGroup::SetConstraint(GridConstraint constraint) { Set(m_Constraint, constraint); }
// Kept at 1 or more because DividedUp divides by it; Mend applies the same limit after reading.
void GridLayoutGroup::SetConstraintCount(int count) { Set(m_ConstraintCount, std::max(1, count)); }

void GridLayoutGroup::Mend() { m_ConstraintCount = std::max(1, m_ConstraintCount); }

const Class<GridCorner> s_CornerClass("GridCorner");
const Class<GridAxis> s_AxisClass("GridAxis");
const Class<GridConstraint> s_ConstraintClass("GridConstraint");
const Class<GridLayoutGroup> GridLayoutGroup::s_Class("GridLayoutGroup", [](Builder<GridLayoutGroup>& c) {
    c.Base<LayoutGroup>();
    c.Field("CellSize", &GridLayoutGroup::m_CellSize, &GridLayoutGroup::SetCellSize);
    c.Field("Spacing", &GridLayoutGroup::m_Spacing, &GridLayoutGroup::SetSpacing);
    c.Field("StartCorner", &GridLayoutGroup::m_StartCorner, &GridLayoutGroup::SetStartCorner);
    c.Field("StartAxis", &GridLayoutGroup::m_StartAxis, &GridLayoutGroup::SetStartAxis);
    c.Field("Constraint", &GridLayoutGroup::m_Constraint, &GridLayoutGroup::SetConstraint);
    c.Field("ConstraintCount", &GridLayoutGroup::m_ConstraintCount, &GridLayoutGroup::SetConstraintCount);
    c.AfterRead<&GridLayoutGroup::Mend>();
});
