/*
 * Presents a site to the event queue, with the site's own y as the height at which the line
 * reaches it; it reads the site through a pointer.
 */
#pragma once

#include "client/diagrams/IEvent.h"
#include "client/diagrams/VectorNode.h"

namespace VoronoiQuillon {

// The sweep line reaches a site.
class SiteEvent final : public IEvent {
public:
    explicit SiteEvent(VectorNode* node) : m_Node(node) {}

    float X() const override { return m_Node->x(); }
    float Y() const override { return m_Node->y(); }
    float GetDistanceToLine() const override { return m_Node->y(); }
    VectorNode* V() const { return m_Node; }

private:
    VectorNode* m_Node;
};

}  // namespace VoronoiQuillon
