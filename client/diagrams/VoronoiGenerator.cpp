/*
 * Sweeps a line down over the sites and builds their cells. The constructor drops duplicates and
 * queues an event for each remaining site; CreateDiagram then takes the first event until none is
 * left. A site event can split an arc, a circle event removes one and ends two edges, and both
 * withdraw outdated circle events and queue new ones. A last pass ends the edges still open.
 * Events and edges live in the tree's memory, so Clear has to run before QueueSites replaces the
 * tree.
 */
#include "client/diagrams/VoronoiGenerator.h"

#include "client/diagrams/SiteEvent.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <cmath>
#include <set>

namespace VoronoiQuillon {

namespace {

constexpr float FarAside = 10000;

// Sites with the same key are taken for one. Rarely, sites at different places have the same key.
float PositionKey(const VectorNode& site) { return (site.x() * 11013.701f + site.y() * 3.2f) + (site.x() * site.y()) * -11.3001f; }

}  // namespace

VoronoiGenerator::VoronoiGenerator(Sites& nodes) : m_Nodes(nodes) {
    RemoveDuplicateNodes();
    QueueSites();
}

// The sites may outlive the generator, so their pointers to its edges are reset before the tree
// frees those edges.
VoronoiGenerator::~VoronoiGenerator() { Clear(); }

void VoronoiGenerator::SetOpenEdgeLength(float length) { m_OpenEdgeLength = std::fabs(length); }

void VoronoiGenerator::RemoveDuplicateNodes() {
    const auto isBefore = [](float a, float b) { return FloatComparer::CompareNumbers(a, b) < 0; };
    std::set<float, decltype(isBefore)> known;
    // insert reports false for a key that is known already, so the first site of each key stays.
    // Sites whose key is NaN count as one.
    std::erase_if(m_Nodes, [&known](const std::shared_ptr<VectorNode>& site) { return !known.insert(PositionKey(*site)).second; });
}

void VoronoiGenerator::QueueSites() {
    m_EventTree = std::make_unique<EventTree>(m_Nodes.size());
    m_Swept = m_Nodes;
    for (const std::shared_ptr<VectorNode>& site : m_Nodes) {
        SiteEvent* const event = m_EventTree->Make<SiteEvent>(site.get());
        if (!m_EventQueue.emplace(*event, event).second)
            throw KeyError("Two sites of the diagram are at the same place.");
    }
}

void VoronoiGenerator::Rebuild() {
    Clear();
    RemoveDuplicateNodes();
    QueueSites();
    CreateDiagram();
}

void VoronoiGenerator::Clear() {
    // A site that another generator has used since then points to that one's edge, which has to
    // stay.
    for (const HalfEdge* edge : m_EventTree->halfEdges)
        if (edge->GetFace()->halfEdge == edge)
            edge->GetFace()->halfEdge = nullptr;
    m_EventQueue.clear();
    m_CircleEvents.clear();
}

void VoronoiGenerator::CreateDiagram() {
    if (!m_EventTree->GetRoot())
        for (const std::shared_ptr<VectorNode>& site : m_Swept)
            site->halfEdge = nullptr;  // it may belong to another generator's diagram
    while (!m_EventQueue.empty()) {
        // Taken out before it is handled, because the handlers add and erase entries themselves.
        IEvent* const event = m_EventQueue.extract(m_EventQueue.begin()).mapped();
        if (const auto* site = dynamic_cast<const SiteEvent*>(event)) {
            HandleSiteEvent(*site);
        } else {
            CircleEvent* const corner = static_cast<CircleEvent*>(event);
            HandleCircleEvent(corner);
            m_CircleEvents.push_back(corner);
        }
    }
    if (m_EventTree->GetRoot())
        FinishEdges();
}

void VoronoiGenerator::Queue(const std::vector<CircleEvent*>& events) {
    for (CircleEvent* event : events)
        if (!m_EventQueue.emplace(*event, event).second)
            throw KeyError("Two events of the diagram fall together at " + ToText(Vector2{event->X(), event->Y()}) + ".");
}

void VoronoiGenerator::Unqueue(LeafNode* leaf) {
    if (!leaf || !leaf->GetDisappearEvent())
        return;
    // The key is computed again from the event. The pointers are compared too, since the entry
    // with that key may be another event.
    const auto place = m_EventQueue.find(FloatPair(*leaf->GetDisappearEvent()));
    if (place != m_EventQueue.end() && place->second == leaf->GetDisappearEvent())
        m_EventQueue.erase(place);
    leaf->SetDisappearEvent(nullptr);
}

void VoronoiGenerator::HandleSiteEvent(const SiteEvent& event) {
    if (!m_EventTree->GetRoot()) {
        m_EventTree->SetRoot(m_EventTree->Make<LeafNode>(m_EventTree->Make<TreeItem>(event.V())));
        m_EventTree->setMaxY(event.Y());
        return;
    }
    // A site that is exactly below the point between two arcs gets no cell.
    LeafNode* const above = dynamic_cast<LeafNode*>(m_EventTree->GetClosest(*this, m_EventTree->GetRoot(), event));
    // Also null for a site in the top row, which GetClosest has placed already.
    if (!above)
        return;
    Unqueue(above);
    Queue(m_EventTree->InsertNewSiteEvent(above, m_EventTree->Make<TreeItem>(event.V())));
}

void VoronoiGenerator::HandleCircleEvent(CircleEvent* event) {
    HalfEdge *left = event->L()->GetHalfEdge(), *center = event->C()->GetHalfEdge();
    // An item may hold either side of its edge, so the faces decide which side ends here. A
    // half-edge runs from its twin's end, so once center's twin ends here, center starts here.
    if (left->GetFace() == event->L()->GetNode())
        left = left->Twin();
    if (center->GetFace() == event->R()->GetNode())
        center = center->Twin();
    center->Twin()->SetTarget(event);
    left->SetTarget(event);
    event->halfEdge = center;

    LeafNode* const middle = event->GetCenterLeafNode();
    LeafNode *const previous = EventTree::GetPreviousLeaf(middle), *const next = EventTree::GetNextLeaf(middle);
    // Both neighbours' events counted on the middle arc. They are withdrawn before RemoveNode,
    // which may give the same arcs new events.
    Unqueue(previous);
    Unqueue(next);
    Queue(m_EventTree->RemoveNode(event, previous, middle, next));
}

// --- The edges that nothing has ended ---

void VoronoiGenerator::FinishEdges() { FinishEdgesFrom(m_EventTree->GetRoot()); }

// Visits the points between arcs before the arcs below them in the tree, since FinishEdge needs the points' positions.
// No recursion: the tree may be as deep as there are sites, which would overflow the stack.
void VoronoiGenerator::FinishEdgesFrom(TreeNode* node) {
    std::vector<TreeNode*> waiting{node};
    while (!waiting.empty()) {
        node = waiting.back();
        waiting.pop_back();
        if (const auto* leaf = dynamic_cast<const LeafNode*>(node)) {
            if (leaf->GetBreakpointNode())
                FinishEdge(*leaf->GetBreakpointNode()->GetBreakpoint());
            continue;
        }
        node->CalculatePosition(m_OpenEdgeLength);
        waiting.push_back(node->RChild());
        waiting.push_back(node->LChild());
    }
}

void VoronoiGenerator::FinishEdge(const Breakpoint& breakpoint) {
    const TreeItem& item = *breakpoint.getLeftListEvent();
    HalfEdge* const edge = item.GetHalfEdge();
    const VectorNode &p = *edge->GetFace(), &q = *edge->Twin()->GetFace();
    const float middleX = (p.x() + q.x()) * 0.5f;
    if (p.y() == q.y()) {  // the edge is vertical
        // Sites at (0, 4) and (6, 4) with a length of 1000 give a corner at (3, -1000).
        CircleEvent* const corner = m_EventTree->Make<CircleEvent>(middleX, -m_OpenEdgeLength);
        (edge->GetTarget() ? edge->Twin() : edge)->SetTarget(corner);
        m_CircleEvents.push_back(corner);
        return;
    }

    const float middleY = (p.y() + q.y()) * 0.5f;
    // Sites at (0, 0) and (2, 4) have their middle at (1, 2), a slope of -0.5 and an offset of
    // 2.5, so the ends to choose from are (10001, -4998) and (-9999, 5002). With equal x, the
    // division gives an infinity and so a level edge.
    const float slope = -1 / ((q.y() - p.y()) / (q.x() - p.x())), offset = middleY - middleX * slope;
    const auto at = [slope, offset](float x) { return Vector2{x, x * slope + offset}; };
    const Vector2 right = at(middleX + FarAside), left = at(middleX - FarAside);
    // The edge ends on the side on which the arcs meet.
    const bool isRight = (right.x - middleX) * (breakpoint.getX() - middleX) + (right.y - middleY) * (breakpoint.getY() - middleY) > 0;
    const Vector2 end = isRight ? right : left;
    CircleEvent* const corner = m_EventTree->Make<CircleEvent>(end.x, end.y);
    // The side in the item's own cell is filled first, so two points on one edge whose items have
    // different sites fill different ends.
    HalfEdge* const own = edge->GetFace() == item.GetNode() ? edge : edge->Twin();
    if (!own->GetTarget())
        own->SetTarget(corner);
    else if (!own->Twin()->GetTarget())
        own->Twin()->SetTarget(corner);
    m_CircleEvents.push_back(corner);
}

}  // namespace VoronoiQuillon
