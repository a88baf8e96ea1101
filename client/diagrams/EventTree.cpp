#include "client/diagrams/EventTree.h"

#include "client/diagrams/SiteEvent.h"
#include "client/diagrams/VoronoiGenerator.h"
#include "engine/math/Math.h"

namespace VoronoiQuillon {

namespace {

constexpr float FarAbove = 9000000;

using Link = TreeNode* (TreeNode::*)() const;

// Returns the node's in-order neighbour on one side, or null. `toSide` is the link to the child on that side, `back`
// the link to the other child.
TreeNode* Step(const TreeNode* node, Link toSide, Link back) {
    if (TreeNode* near = (node->*toSide)()) {
        while (TreeNode* nearer = (near->*back)())
            near = nearer;
        return near;
    }
    TreeNode* above = node->Parent();
    while (above && (above->*back)() != node) {
        node = above;
        above = node->Parent();
    }
    return above;
}

// Inserts a new edge into the list of edges around the cell of the item's site, after the edge of the item itself.
void Continue(const TreeItem& item, HalfEdge* added) {
    HalfEdge* const drawn = item.GetHalfEdge();
    HalfEdge* const before = drawn->GetFace() == item.GetNode() ? drawn : drawn->Twin();
    HalfEdge* const after = before->Next();
    before->SetNext(added);
    added->SetPrevious(before);
    if (after) {
        added->SetNext(after);
        after->SetPrevious(added);
    }
}

void SetChildren(BreakpointNode* node, TreeNode* left, TreeNode* right) {
    node->SetLChild(left);
    left->SetParent(node);
    node->SetRChild(right);
    right->SetParent(node);
}

}  // namespace

void EventTree::SetRoot(TreeNode* root) {
    m_Root = root;
    root->SetParent(nullptr);
}

TreeNode* EventTree::GetNext(const TreeNode* node) { return Step(node, &TreeNode::RChild, &TreeNode::LChild); }
TreeNode* EventTree::GetPrevious(const TreeNode* node) { return Step(node, &TreeNode::LChild, &TreeNode::RChild); }

// Arcs and the points between them take turns, so at most one point is on the way.
LeafNode* EventTree::GetNextLeaf(const TreeNode* node) {
    TreeNode* next = GetNext(node);
    while (next && next->RChild())
        next = GetNext(next);
    return static_cast<LeafNode*>(next);
}
LeafNode* EventTree::GetPreviousLeaf(const TreeNode* node) {
    TreeNode* previous = GetPrevious(node);
    while (previous && previous->LChild())
        previous = GetPrevious(previous);
    return static_cast<LeafNode*>(previous);
}

HalfEdge* EventTree::MakeEdge(VectorNode* face, VectorNode* twinFace) {
    HalfEdge *const edge = Make<HalfEdge>(face), *const twin = Make<HalfEdge>(twinFace);
    edge->SetTwin(twin);
    twin->SetTwin(edge);
    halfEdges.push_back(edge);
    halfEdges.push_back(twin);
    return edge;
}

void EventTree::Replace(const TreeNode* old, TreeNode* node) {
    TreeNode* const parent = old->Parent();
    if (!parent)
        return SetRoot(node);
    if (parent->LChild() == old)
        parent->SetLChild(node);
    else
        parent->SetRChild(node);
    node->SetParent(parent);
}

void EventTree::FindEvent(LeafNode* left, LeafNode* center, LeafNode* right, Breakpoint* first, Breakpoint* second,
                          std::vector<CircleEvent*>& found) {
    CircleEvent* const event = Make<CircleEvent>(left, center, right);
    const bool hasCircle = event->CalculateCircle();
    first->CalculateBreakpoint(event->GetDistanceToLine());
    second->CalculateBreakpoint(event->GetDistanceToLine());
    if (!hasCircle || !CircleEvent::DoBreakpointsConverge(*event))
        return;
    center->SetDisappearEvent(event);
    found.push_back(event);
}

TreeNode* EventTree::GetClosest(VoronoiGenerator& generator, TreeNode* node, const SiteEvent& site) {
    const float x = site.X(), y = site.Y();
    if (Math::TruncateToInt(y) == Math::TruncateToInt(m_MaxY)) {
        PlaceInTopRow(generator, site.V());
        return nullptr;
    }
    while (true) {
        node->CalculatePosition(y - 0.0001f);
        const float nodeX = node->GetX();
        TreeNode* const next = x > nodeX ? node->RChild() : x < nodeX ? node->LChild() : nullptr;
        if (!next)
            return node;
        node = next;
    }
}

// Adds an arc for a site of the top row: one whose y has the same whole part as that of the highest site. All sites of
// the row count as equally high, so each new arc is the last one, and the edge to its neighbour begins far above.
void EventTree::PlaceInTopRow(VoronoiGenerator& generator, VectorNode* site) {
    TreeNode* end = m_Root;
    while (TreeNode* further = end->RChild())
        end = further;
    LeafNode* const last = static_cast<LeafNode*>(end);
    TreeItem *const lastItem = last->GetListItem(), *const item = Make<TreeItem>(site);
    VectorNode* const lastSite = lastItem->GetNode();

    HalfEdge* const edge = MakeEdge(lastSite, site);
    if (HalfEdge* around = lastSite->halfEdge) {
        while (around->Next())
            around = around->Next();
        around->SetNext(edge);
    } else {
        lastSite->halfEdge = edge;
    }
    lastItem->SetHalfEdge(edge);
    item->SetHalfEdge(edge);
    site->halfEdge = edge->Twin();

    Breakpoint* const between = Make<Breakpoint>(lastItem, item);
    BreakpointNode* const node = Make<BreakpointNode>(between);
    last->SetBreakpointNode(node);
    Replace(last, node);
    SetChildren(node, last, Make<LeafNode>(item));

    between->setX((site->x() + last->GetX()) * 0.5f);
    between->setY(site->y() + FarAbove);
    CircleEvent* const corner = Make<CircleEvent>(between->getX(), between->getY());
    edge->SetTarget(corner);
    corner->halfEdge = edge;
    generator.GetAllCircleEvents().push_back(corner);
}

std::vector<CircleEvent*> EventTree::InsertNewSiteEvent(LeafNode* above, TreeItem* added) {
    TreeItem* const item = above->GetListItem();
    VectorNode *const site = item->GetNode(), *const addedSite = added->GetNode();
    HalfEdge* const edge = MakeEdge(site, addedSite);
    if (!site->halfEdge)
        site->halfEdge = edge;
    addedSite->halfEdge = edge->Twin();

    // Splits the arc in three: `item` is the part to the left of the new arc, `added` the new arc, and `rest` the part to the right.
    LeafNode *const previous = GetPreviousLeaf(above), *const next = GetNextLeaf(above);
    BreakpointNode* const end = above->GetBreakpointNode();
    HalfEdge* const drawn = item->GetHalfEdge();
    if (drawn)
        Continue(*item, edge);
    item->SetHalfEdge(edge);
    added->SetHalfEdge(edge);
    TreeItem* const rest = Make<TreeItem>(item->Copy());
    if (drawn && next)
        rest->SetHalfEdge(drawn);
    LeafNode *const middle = Make<LeafNode>(added), *const right = Make<LeafNode>(rest);

    Breakpoint *const first = Make<Breakpoint>(item, added), *const second = Make<Breakpoint>(added, rest);
    first->CalculateBreakpoint(addedSite->y() - 1);
    second->CalculateBreakpoint(addedSite->y() - 1);
    BreakpointNode *const firstNode = Make<BreakpointNode>(first), *const secondNode = Make<BreakpointNode>(second);
    above->SetBreakpointNode(firstNode);
    middle->SetBreakpointNode(secondNode);
    Replace(above, firstNode);
    SetChildren(firstNode, above, secondNode);
    SetChildren(secondNode, middle, right);

    std::vector<CircleEvent*> found;
    if (previous) {
        Breakpoint* const before = Make<Breakpoint>(previous->GetListItem(), item);
        previous->GetBreakpointNode()->SetBreakpoint(before);
        FindEvent(previous, above, middle, first, before, found);
    }
    if (next) {
        Breakpoint* const after = Make<Breakpoint>(rest, next->GetListItem());
        right->SetBreakpointNode(end);
        end->SetBreakpoint(after);
        FindEvent(middle, right, next, second, after, found);
    }
    return found;
}

std::vector<CircleEvent*> EventTree::RemoveNode(CircleEvent* event, LeafNode* left, LeafNode* middle, LeafNode* right) {
    TreeItem *const leftItem = left->GetListItem(), *const rightItem = right->GetListItem();
    HalfEdge* const edge = MakeEdge(leftItem->GetNode(), rightItem->GetNode());
    edge->SetTarget(event);

    // Of the two points beside the arc, the one that is the parent of its leaf is removed with it.
    const TreeNode* const parent = middle->Parent();
    Breakpoint* const between = Make<Breakpoint>(leftItem, rightItem);
    if (left->GetBreakpointNode() == parent)
        left->SetBreakpointNode(middle->GetBreakpointNode());
    left->GetBreakpointNode()->SetBreakpoint(between);
    Continue(*leftItem, edge);
    Continue(*rightItem, edge->Twin());
    leftItem->SetHalfEdge(edge);
    Replace(parent, parent->LChild() == middle ? parent->RChild() : parent->LChild());

    std::vector<CircleEvent*> found;
    if (LeafNode* const next = GetNextLeaf(right)) {
        Breakpoint* const after = Make<Breakpoint>(rightItem, next->GetListItem());
        right->GetBreakpointNode()->SetBreakpoint(after);
        FindEvent(left, right, next, between, after, found);
    }
    if (LeafNode* const previous = GetPreviousLeaf(left)) {
        Breakpoint* const before = Make<Breakpoint>(previous->GetListItem(), leftItem);
        previous->GetBreakpointNode()->SetBreakpoint(before);
        FindEvent(previous, left, right, between, before, found);
    }
    return found;
}

}  // namespace VoronoiQuillon
