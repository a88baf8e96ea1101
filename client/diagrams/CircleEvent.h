#pragma once

#include "client/diagrams/IEvent.h"
#include "client/diagrams/TreeItem.h"

#include <array>

namespace VoronoiQuillon {

class HalfEdge;
class LeafNode;

// The event at which an arc of the beach line vanishes between its neighbours: at the centre of the circle through the
// three arcs' sites, when the sweep line reaches the lowest point of the circle. Three cells meet at the centre, so the
// event is also a corner of the diagram.
class CircleEvent final : public IEvent {
public:
    CircleEvent(LeafNode* left, LeafNode* center, LeafNode* right);
    CircleEvent(TreeItem* left, TreeItem* center, TreeItem* right);
    // Only a corner of the diagram, for an edge that no event ends.
    CircleEvent(float x, float y) : m_X(x), m_Y(y) {}
    CircleEvent(const CircleEvent&) = delete;

    float X() const override { return m_X; }
    float Y() const override { return m_Y; }
    float GetR() const { return m_Radius; }
    float GetDistanceToLine() const override { return m_Y - m_Radius; }

    // The items of the three arcs. When the event is made from leaves, these are copies from that time, else the given items themselves.
    const TreeItem* L() const { return m_LeftItem; }
    const TreeItem* C() const { return m_CenterItem; }
    const TreeItem* R() const { return m_RightItem; }
    LeafNode* GetLeftLeafNode() const { return m_LeftLeaf; }
    LeafNode* GetRightLeafNode() const { return m_RightLeaf; }
    LeafNode* GetCenterLeafNode() const { return m_CenterLeaf; }

    // False, and nothing changes, when the sites lie on one line.
    bool CalculateCircle();
    // Calculates the same circle with all sites turned by some degrees, so that vertical and horizontal lines between
    // them become slanted.
    bool RotateAndCalculateCircle(double degrees);
    static bool DoBreakpointsConverge(const CircleEvent& event);

    HalfEdge* halfEdge = nullptr;  // an edge that begins or ends here; may be null

private:
    std::array<TreeItem, 3> m_Copies{TreeItem(nullptr), TreeItem(nullptr), TreeItem(nullptr)};
    const TreeItem* m_LeftItem = nullptr;
    const TreeItem* m_CenterItem = nullptr;
    const TreeItem* m_RightItem = nullptr;
    LeafNode* m_LeftLeaf = nullptr;
    LeafNode* m_RightLeaf = nullptr;
    LeafNode* m_CenterLeaf = nullptr;
    float m_Radius = 0, m_X = 0, m_Y = 0;
};

}  // namespace VoronoiQuillon
