/*
 * Finds the circle through the sites of three arcs, which gives the event its position and the
 * height of the sweep line at which it is due. Both constructors that take arcs calculate it at
 * once. CalculateCircle first rules out sites on one line, then works with the sites as they are
 * or, where two are nearly level or upright to each other, with turned ones. Whether the middle
 * arc shrinks at all is a separate question, which DoBreakpointsConverge answers.
 */
#include "client/diagrams/CircleEvent.h"

#include "client/diagrams/LeafNode.h"
#include "client/diagrams/VectorNode.h"

#include <cmath>
#include <numbers>

namespace VoronoiQuillon {

namespace {

constexpr float Nearly = 0.000001f;

// Whether the line between two sites is nearly vertical or horizontal: then CircleThrough may divide by almost zero.
bool AreInLine(const VectorNode& a, const VectorNode& b) { return std::fabs(a.x() - b.x()) < Nearly || std::fabs(a.y() - b.y()) < Nearly; }

struct Circle {
    double X, Y, Radius;
};

// The circle through three sites. Its centre is where the perpendicular bisectors of l-c and c-r meet.
Circle CircleThrough(const VectorNode& l, const VectorNode& c, const VectorNode& r) {
    // For l (-3, 4), c (0, -5), r (4, 3) the slopes are -3 and 2, so the bisectors have slopes 1/3
    // and -0.5 and both cross the y axis at 0. The centre is (0, 0), the radius 5.
    const float slopeA = (c.y() - l.y()) / (c.x() - l.x()), slopeB = (r.y() - c.y()) / (r.x() - c.x());
    const double kA = -1.0 / slopeA, kB = -1.0 / slopeB;
    const double bA = (l.y() + c.y()) * 0.5 - kA * 0.5 * (l.x() + c.x());
    const double bB = (c.y() + r.y()) * 0.5 - kB * 0.5 * (c.x() + r.x());
    const double x = (bB - bA) / (kA - kB), y = bB + kB * x;
    return {x, y, std::sqrt((l.x() - x) * (l.x() - x) + (l.y() - y) * (l.y() - y))};
}

}  // namespace

CircleEvent::CircleEvent(LeafNode* left, LeafNode* center, LeafNode* right)
    : m_Copies{left->GetListItem()->Copy(), center->GetListItem()->Copy(), right->GetListItem()->Copy()},
      m_LeftItem(&m_Copies[0]),
      m_CenterItem(&m_Copies[1]),
      m_RightItem(&m_Copies[2]),
      m_LeftLeaf(left),
      m_RightLeaf(right),
      m_CenterLeaf(center) {
    // The result is dropped here; EventTree::FindEvent calls CalculateCircle again to learn
    // whether there is a circle.
    CalculateCircle();
}

CircleEvent::CircleEvent(TreeItem* left, TreeItem* center, TreeItem* right) : m_LeftItem(left), m_CenterItem(center), m_RightItem(right) {
    CalculateCircle();
}

bool CircleEvent::CalculateCircle() {
    const VectorNode &l = *m_LeftItem->GetNode(), &c = *m_CenterItem->GetNode(), &r = *m_RightItem->GetNode();
    // Needs its own test: the slopes would be infinite or NaN, and the comparison of their
    // difference below would be false.
    if (c.x() == r.x() && c.x() == l.x())
        return false;
    const float slopeB = (r.y() - c.y()) / (r.x() - c.x()), slopeA = (c.y() - l.y()) / (c.x() - l.x());
    if (std::fabs(double(slopeA) - double(slopeB)) < Nearly)
        return false;
    if (AreInLine(c, l) || AreInLine(c, r) || AreInLine(l, r))
        return RotateAndCalculateCircle(11.3f);
    const Circle circle = CircleThrough(l, c, r);
    m_Radius = static_cast<float>(circle.Radius);
    m_X = static_cast<float>(circle.X);
    m_Y = static_cast<float>(circle.Y);
    return true;
}

// Doesn't look for sites on one line itself; CalculateCircle has done so before it calls this.
bool CircleEvent::RotateAndCalculateCircle(double degrees) {
    const double angle = degrees * std::numbers::pi / 180, cos = std::cos(angle), sin = std::sin(angle);
    const auto turned = [cos, sin](const TreeItem& item) {
        const VectorNode& site = *item.GetNode();
        return VectorNode(static_cast<float>(cos * site.x() - sin * site.y()), static_cast<float>(sin * site.x() + cos * site.y()));
    };
    const Circle circle = CircleThrough(turned(*m_LeftItem), turned(*m_CenterItem), turned(*m_RightItem));
    m_Radius = static_cast<float>(circle.Radius);
    // Turns the centre back by the same angle. The radius needs no such step, as turning keeps
    // lengths.
    m_X = static_cast<float>(cos * circle.X + sin * circle.Y);
    m_Y = static_cast<float>(cos * circle.Y - sin * circle.X);
    return true;
}

bool CircleEvent::DoBreakpointsConverge(const CircleEvent& event) {
    const VectorNode &l = *event.m_LeftItem->GetNode(), &c = *event.m_CenterItem->GetNode(), &r = *event.m_RightItem->GetNode();
    // True when the way from l over c to r turns right or goes straight on. With l (-1, 0), c (0,
    // 1), r (1, 0) it is -1 <= 1, so the points meet; with c at (0, -1) it is 1 <= -1, so they
    // part.
    return (l.y() - c.y()) * (r.x() - c.x()) <= (l.x() - c.x()) * (r.y() - c.y());
}

}  // namespace VoronoiQuillon
