#pragma once

namespace VoronoiQuillon {

class HalfEdge;
class VectorNode;

// The site of an arc of the beach line, and the edge that grows at the right end of the arc. The rightmost arc has no such edge: its
// item has another edge of the site's cell, or null if there is none yet.
class TreeItem {
public:
    explicit TreeItem(VectorNode* node) : m_Node(node) {}

    VectorNode* GetNode() const { return m_Node; }
    HalfEdge* GetHalfEdge() const { return m_HalfEdge; }
    void SetHalfEdge(HalfEdge* halfEdge) { m_HalfEdge = halfEdge; }
    TreeItem Copy() const { return *this; }

private:
    VectorNode* m_Node;
    HalfEdge* m_HalfEdge = nullptr;
};

}  // namespace VoronoiQuillon
