#pragma once

#include "client/diagrams/EventTree.h"
#include "client/diagrams/FloatPair.h"
#include "client/diagrams/VectorNode.h"

#include <map>
#include <memory>
#include <vector>

namespace VoronoiQuillon {

// Divides the plane among sites, by Fortune's algorithm: each site has the cell of all points that are nearer to it
// than to any other. A line sweeps from high to low y and leaves the finished diagram above it.
//
//     std::vector<std::shared_ptr<VectorNode>> sites = ...;
//     VoronoiGenerator generator(sites);
//     generator.CreateDiagram();
//     for (const HalfEdge* edge = sites[0]->halfEdge; edge; edge = edge->Next())
//         Draw(edge->Twin()->GetTarget(), edge->GetTarget());
//
// Edges and corners exist until the next Rebuild, or until the generator is destroyed. Both also reset the halfEdge of the sites.
class VoronoiGenerator {
public:
    using Sites = std::vector<std::shared_ptr<VectorNode>>;

    // Refers to the list, which has to outlive this. Of several sites at one place, only the first stays in it.
    explicit VoronoiGenerator(Sites& nodes);
    ~VoronoiGenerator();
    VoronoiGenerator(const VoronoiGenerator&) = delete;

    // CreateDiagram and Rebuild throw KeyError when two events fall together, as may happen with four sites on one
    // circle. The edges that were found by then stay, with open ends.
    void CreateDiagram();
    // Makes the diagram anew, from where the sites are now.
    void Rebuild();

    Sites& GetNodes() { return m_Nodes; }
    std::vector<CircleEvent*>& GetAllCircleEvents() { return m_CircleEvents; }  // the corners
    void SetOpenEdgeLength(float length);  // vertical edges that no event ends go down to y = -|length|

private:
    void QueueSites();
    void RemoveDuplicateNodes();
    void Queue(const std::vector<CircleEvent*>& events);
    // Removes the event that would have ended this arc: an earlier one has changed the arc or its neighbours.
    void Unqueue(LeafNode* leaf);
    void HandleSiteEvent(const SiteEvent& event);
    void HandleCircleEvent(CircleEvent* event);
    void FinishEdges();
    void FinishEdgesFrom(TreeNode* node);
    void FinishEdge(const Breakpoint& breakpoint);
    void Clear();

    Sites& m_Nodes;
    std::map<FloatPair, IEvent*, FloatComparer> m_EventQueue;
    std::vector<CircleEvent*> m_CircleEvents;
    float m_OpenEdgeLength = 1000;
    std::unique_ptr<EventTree> m_EventTree;
    Sites m_Swept;  // keeps the sites alive that the diagram refers to, whatever happens to the list
};

}  // namespace VoronoiQuillon
