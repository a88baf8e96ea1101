#pragma once

namespace VoronoiQuillon {

class TreeItem;

// The point where two neighbouring arcs of the beach line meet. While the sweep line comes down, the point moves along
// the edge between the cells of the arcs' sites.
class Breakpoint {
public:
    Breakpoint(TreeItem* left, TreeItem* right) : m_LeftListEvent(left), m_RightListEvent(right) {}

    TreeItem* getLeftListEvent() const { return m_LeftListEvent; }
    TreeItem* getRightListEvent() const { return m_RightListEvent; }
    float getX() const { return m_X; }
    float getY() const { return m_Y; }
    void setX(float x) { m_X = x; }
    void setY(float y) { m_Y = y; }

    // Moves the point to where the arcs meet when the sweep line is at this height. Returns false, and changes nothing,
    // when they don't meet.
    bool CalculateBreakpoint(float line);

private:
    TreeItem* m_LeftListEvent;
    TreeItem* m_RightListEvent;
    float m_X = 0, m_Y = 0;
};

}  // namespace VoronoiQuillon
