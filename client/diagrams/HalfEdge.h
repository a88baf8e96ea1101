#pragma once

namespace VoronoiQuillon {

class CircleEvent;
class VectorNode;

// One side of the line between two cells. It runs from where its twin ends to its own end.
class HalfEdge {
public:
    explicit HalfEdge(VectorNode* face) : m_Face(face) {}

    HalfEdge* Next() const { return m_Next; }  // of the same cell
    HalfEdge* Previous() const { return m_Previous; }
    HalfEdge* Twin() const { return m_Twin; }  // the other side, in the neighbouring cell
    CircleEvent* GetTarget() const { return m_Target; }  // the corner where it ends; null while that end is open
    VectorNode* GetFace() const { return m_Face; }
    // These change only this half-edge, not the one that is passed.
    void SetNext(HalfEdge* next) { m_Next = next; }
    void SetPrevious(HalfEdge* previous) { m_Previous = previous; }
    void SetTwin(HalfEdge* twin) { m_Twin = twin; }
    void SetTarget(CircleEvent* target) { m_Target = target; }
    void SetFace(VectorNode* face) { m_Face = face; }

private:
    HalfEdge* m_Next = nullptr;
    HalfEdge* m_Previous = nullptr;
    HalfEdge* m_Twin = nullptr;
    CircleEvent* m_Target = nullptr;
    VectorNode* m_Face;
};

}  // namespace VoronoiQuillon
