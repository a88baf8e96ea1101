/*
 * Follows the half-edges around each site and draws them as lines. An edge runs from its twin's
 * target to its own, and either is null while that end is open.
 */
#include "client/demos/CellLines.h"

#include "engine/draw/DebugLines.h"

using namespace VoronoiQuillon;

void DrawCells(VoronoiGenerator& generator) {
    constexpr Color Cyan{0, 1, 1, 1};
    const auto place = [](const CircleEvent& corner) { return Vector3(corner.X(), corner.Y()); };
    for (const std::shared_ptr<VectorNode>& site : generator.GetNodes()) {
        const HalfEdge* edge = site->halfEdge;
        // An open chain ends at a null Next, a closed cell on return to its first edge; without
        // that second test, a closed cell would never end.
        while (edge) {
            const CircleEvent *const from = edge->Twin()->GetTarget(), *const to = edge->GetTarget();
            if (from && to)
                DebugLines::Draw(place(*from), place(*to), Cyan);
            edge = edge->Next();
            if (edge == site->halfEdge)
                break;
        }
    }
}
