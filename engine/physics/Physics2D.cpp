/*
 * Finds 2D colliders by going through the list of all enabled ones, so the cost grows with their
 * number. The layer is tested before the shape, which takes more work.
 */
#include "engine/physics/Physics2D.h"

#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider2D.h"

#include <ranges>

namespace {

bool IsOn(const Collider2D& collider, std::uint32_t layers) { return layers & Layers::BitOf(collider.GetSceneObject().Layer()); }

}  // namespace

Collider2D* Physics2D::OverlapPoint(Vector2 point, std::uint32_t layers) {
    for (Collider2D* collider : std::views::reverse(Collider2D::Enabled()))
        if (IsOn(*collider, layers) && collider->Contains(point))
            return collider;
    return nullptr;
}

LineHit2D Physics2D::Linecast(Vector2 from, Vector2 to, std::uint32_t layers) {
    Collider2D* nearest = nullptr;
    float share = 1;
    // The first hit is taken whatever its share: one at the very end of the line has a share of 1,
    // which isn't below the starting value. Of equal hits, the collider enabled first wins.
    for (Collider2D* collider : Collider2D::Enabled())
        if (const std::optional<float> met = IsOn(*collider, layers) ? collider->Meet(from, to) : std::nullopt;
            met && (!nearest || *met < share)) {
            nearest = collider;
            share = *met;
        }
    if (!nearest)
        return {};
    // With hits at 0.6 and 0.25 on a line from (0, 0) to (10, 0), this gives the point (2.5, 0)
    // and a distance of 2.5.
    return {nearest, LerpUnclamped(from, to, share), Distance(from, to) * share};
}

const Class<LineHit2D> LineHit2D::s_Class("LineHit2D", [](Builder<LineHit2D>& c) {
    c.Variable("Target", &LineHit2D::Target);
    c.Variable("Point", &LineHit2D::Point);
    c.Variable("Distance", &LineHit2D::Distance);
});

const Class<Physics2D> Physics2D::s_Class("Physics2D", [](Builder<Physics2D>& c) {
    c.Function("OverlapPoint", &Physics2D::OverlapPoint);
    c.Function("Linecast", &Physics2D::Linecast);
});
