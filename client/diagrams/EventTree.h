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

// The beach line of one sweep: a row of arcs above the sweep line, each made of the points that are as far from its
// site as from that line. The arcs, from left to right, are the leaves of this tree, and the points between them its
// inner nodes. The tree also owns the memory of everything that the sweep makes, and frees it all at once.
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

    // Return the neighbours of any node, and the next arcs to its right and left. Null at the ends.
    static TreeNode* GetNext(const TreeNode* node);
    static TreeNode* GetPrevious(const TreeNode* node);
    static LeafNode* GetNextLeaf(const TreeNode* node);
    static LeafNode* GetPreviousLeaf(const TreeNode* node);

    // Returns the arc above a new site, or the point between two arcs if the site is exactly below it. Null for a site
    // in the top row, which this function places itself.
    TreeNode* GetClosest(VoronoiGenerator& generator, TreeNode* node, const SiteEvent& site);
    // Splits the arc above a new site. Returns the new circle events.
    std::vector<CircleEvent*> InsertNewSiteEvent(LeafNode* above, TreeItem* added);
    // Removes the arc in the middle, which the event ends. Returns the new circle events.
    std::vector<CircleEvent*> RemoveNode(CircleEvent* event, LeafNode* left, LeafNode* middle, LeafNode* right);

private:
    // Makes the two sides of a new edge, each the other's twin. Returns the first.
    HalfEdge* MakeEdge(VectorNode* face, VectorNode* twinFace);
    void PlaceInTopRow(VoronoiGenerator& generator, VectorNode* site);
    // Puts `node` in the place of `old` in the tree.
    void Replace(const TreeNode* old, TreeNode* node);
    // Checks whether the arc in the middle of three will vanish between the others. If so, the arc and the list get the event. Also
    // moves both points between the arcs to where they are when the sweep line reaches the lowest point of the circle through
    // the three sites, or y = 0 if there is no such circle.
    void FindEvent(LeafNode* left, LeafNode* center, LeafNode* right, Breakpoint* first, Breakpoint* second,
                   std::vector<CircleEvent*>& found);

    static constexpr std::size_t UsualBytes = 1500;  // of memory that a sweep usually needs for each site

    double m_MaxY = 0;
    TreeNode* m_Root = nullptr;
    std::pmr::monotonic_buffer_resource m_Memory;
};

}  // namespace VoronoiQuillon
