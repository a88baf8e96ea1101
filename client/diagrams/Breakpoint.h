#pragma once

namespace VoronoiQuillon {

class TreeItem;

// Where two neighbouring arcs of the beach line meet. While the sweep line comes down, it draws the edge between their cells.
class Breakpoint {
public:
    Breakpoint(TreeItem* left, TreeItem* right) : m_LeftListEvent(left), m_RightListEvent(right) {}

    TreeItem* getLeftListEvent() const { return m_LeftListEvent; }
    TreeItem* getRightListEvent() const { return m_RightListEvent; }
    float getX() const { return m_X; }
    float getY() const { return m_Y; }
    void setX(float x) { m_X = x; }
    void setY(float y) { m_Y = y; }

    // Goes to where the arcs meet when the sweep line is at this height. False, and nothing changes, when they don't.
    bool CalculateBreakpoint(float line);

private:
    TreeItem* m_LeftListEvent;
    TreeItem* m_RightListEvent;
    float m_X = 0, m_Y = 0;
};

}  // namespace VoronoiQuillon
