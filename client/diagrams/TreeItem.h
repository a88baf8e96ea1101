#pragma once

namespace VoronoiQuillon {

class HalfEdge;
class VectorNode;

// What one arc of the beach line stands for: its site, and the edge that grows at its right end.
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
