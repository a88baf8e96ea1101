#pragma once

#include "client/diagrams/BreakpointNode.h"
#include "client/diagrams/CircleEvent.h"
#include "client/diagrams/HalfEdge.h"
#include "client/diagrams/LeafNode.h"

#include <memory_resource>
#include <type_traits>
#include <utility>
#include <vector>

namespace VoronoiQuillon {

class SiteEvent;
class VoronoiGenerator;

// The beach line of one sweep: a tree whose leaves, from left to right, are its arcs, with the points between them as inner
// nodes. It also has the memory of everything that the sweep makes, and frees it all at once.
class EventTree {
public:
    explicit EventTree(std::size_t siteCount = 0) : m_Memory((siteCount + 1) * UsualBytes) {}
    EventTree(const EventTree&) = delete;

    template <class T, class... A> T* Make(A&&... arguments) {
        static_assert(std::is_trivially_destructible_v<T>);
        return ::new (m_Memory.allocate(sizeof(T), alignof(T))) T(std::forward<A>(arguments)...);
    }

    std::vector<HalfEdge*> halfEdges;  // all of them, in the order in which they were made, twins side by side

    void setMaxY(double y) { m_MaxY = y; }  // of the first, highest site
    void SetRoot(TreeNode* root);
    TreeNode* GetRoot() const { return m_Root; }

    // Neighbours of any node, and the next arcs to its right and left. None at the ends.
    static TreeNode* GetNext(const TreeNode* node);
    static TreeNode* GetPrevious(const TreeNode* node);
    static LeafNode* GetNextLeaf(const TreeNode* node);
    static LeafNode* GetPreviousLeaf(const TreeNode* node);

    // The arc above a new site, or the point between two arcs that is exactly there. None when the site is in the top row: that
    // one has been placed.
    TreeNode* GetClosest(VoronoiGenerator& generator, TreeNode* node, const SiteEvent& site);
    // A new site splits the arc above it. Gives the events that come of it, as does the next one.
    std::vector<CircleEvent*> InsertNewSiteEvent(LeafNode* above, TreeItem* added);
    // The event ends the arc in the middle.
    std::vector<CircleEvent*> RemoveNode(CircleEvent* event, LeafNode* left, LeafNode* middle, LeafNode* right);

private:
    // Two sides of a new edge, each the other's twin. Gives the first.
    HalfEdge* MakeEdge(VectorNode* face, VectorNode* twinFace);
    void PlaceInTopRow(VoronoiGenerator& generator, VectorNode* site);
    // Puts another node where this one is in the tree.
    void Replace(const TreeNode* old, TreeNode* node);
    // Looks whether the one in the middle of three arcs gets squeezed out: then it, and the list, get the event. Both points
    // between them go to where they are then.
    void FindEvent(LeafNode* left, LeafNode* center, LeafNode* right, Breakpoint* first, Breakpoint* second,
                   std::vector<CircleEvent*>& found);

    static constexpr std::size_t UsualBytes = 1500;  // for all that comes of a site

    double m_MaxY = 0;
    TreeNode* m_Root = nullptr;
    std::pmr::monotonic_buffer_resource m_Memory;
};

}  // namespace VoronoiQuillon
