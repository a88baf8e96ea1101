#pragma once

#include "engine/ui/LayoutGroup.h"

enum class GridCorner : int { UpperLeft, UpperRight, LowerLeft, LowerRight };
enum class GridAxis : int { Horizontal, Vertical };
enum class GridConstraint : int { Flexible, FixedColumnCount, FixedRowCount };

// Places the children in cells of one size, row by row or column by column.
class GridLayoutGroup : public LayoutGroup {
public:
    Vector2 CellSize() const { return m_CellSize; }
    void SetCellSize(Vector2 size);
    Vector2 Spacing() const { return m_Spacing; }  // the gaps between columns and between rows
    void SetSpacing(Vector2 spacing);
    GridCorner StartCorner() const { return m_StartCorner; }  // the corner where the first child is
    void SetStartCorner(GridCorner corner);
    GridAxis StartAxis() const { return m_StartAxis; }  // the axis along which cells fill up first
    void SetStartAxis(GridAxis axis);
    // Flexible: as many cells in a line as fit; else ConstraintCount columns or rows.
    GridConstraint Constraint() const { return m_Constraint; }
    void SetConstraint(GridConstraint constraint);
    int ConstraintCount() const { return m_ConstraintCount; }
    void SetConstraintCount(int count);  // at least 1

    float MinSize(RectAxis axis) override;
    float PreferredSize(RectAxis axis) override;

protected:
    void Arrange() override;

private:
    static const Class<GridLayoutGroup> s_Class;

    int CellsInLine(int childCount) const;
    int CellsAcross() const;  // as many as fit
    float SizeOf(RectAxis axis, int cells) const;
    void Mend();

    Vector2 m_CellSize{100, 100};
    Vector2 m_Spacing;
    GridCorner m_StartCorner = GridCorner::UpperLeft;
    GridAxis m_StartAxis = GridAxis::Horizontal;
    GridConstraint m_Constraint = GridConstraint::Flexible;
    int m_ConstraintCount = 2;
};
