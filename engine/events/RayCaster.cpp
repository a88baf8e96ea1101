/*
 * Merges what the enabled casters find into one order from front to back. Casters add themselves
 * to s_Casters when enabled and remove themselves when disabled, and both cast functions go
 * through that list. IsInFront is the one rule of order: it sorts all hits, picks the first, and
 * tells whether something covers a control.
 */
#include "engine/events/RayCaster.h"

#include "engine/draw/Camera.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectMask.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace {

std::vector<Ref<RayCaster>> s_Casters;  // enabled ones

// The part of the drawing order that all hits of a caster share. A higher place is nearer to the player.
auto Place(const RayCaster& caster) {
    const Camera* const camera = caster.EventCamera();
    // Infinity puts overlays before any camera with a finite depth. The tuple compares from left
    // to right: order 0 in layer 1 is in front of order 100 in layer 0.
    return std::tuple(camera ? camera->Depth() : std::numeric_limits<float>::infinity(), caster.SortingLayer(), caster.SortingOrder());
}

bool IsInFront(const PointerHit& a, const PointerHit& b) {
    const auto placeOfA = Place(*a.Caster), placeOfB = Place(*b.Caster);
    if (placeOfA != placeOfB)
        return placeOfA > placeOfB;
    // Elements are drawn after objects with a collider.
    if (a.Element && b.Element)
        return Canvas::IsInFront(*a.Element, *b.Element);
    if (a.Element || b.Element)
        return static_cast<bool>(a.Element);
    return a.Distance < b.Distance;
}

}  // namespace

std::vector<PointerHit> RayCaster::CastAll(Vector2 screenPoint) {
    std::vector<PointerHit> hits;
    // Goes through a copy, so the loop stays valid if casters are enabled or disabled during a
    // Cast.
    for (const Ref<RayCaster>& caster : std::vector(s_Casters))
        if (caster)
            caster->Cast(screenPoint, [&hits](const PointerHit& hit) { return hits.push_back(hit), true; });
    std::ranges::stable_sort(hits, IsInFront);
    return hits;
}

PointerHit RayCaster::CastFirst(Vector2 screenPoint) {
    PointerHit first;
    for (const Ref<RayCaster>& caster : std::vector(s_Casters))
        if (caster)
            caster->Cast(screenPoint, [&first](const PointerHit& hit) {
                // On a tie the earlier hit stays, as with the stable sort in CastAll.
                if (!first.Caster || IsInFront(hit, first))
                    first = hit;
                // One hit is enough, since a caster reports its front-most first.
                return false;
            });
    return first;
}

bool RayCaster::IsCovered(const SceneObject& control) {
    const RectTransform* const rect = RectTransform::Of(&control.GetTransform());
    auto* const caster = control.GetComponentInParent<RayCaster>();
    auto* const graphic = control.GetComponentInChildren<Graphic>();
    if (!rect || !caster || !graphic)
        return false;
    const Camera* const camera = caster->EventCamera();
    const Vector2 point = RectTransform::WorldToScreenPoint(rect->TransformPoint(rect->GetRect().Center()), camera);
    const auto* const mask = control.GetComponentInParent<RectMask>();
    if (mask && !RectTransform::OfOrMake(mask->GetSceneObject()).ContainsScreenPoint(point, camera))
        return false;
    const PointerHit first = CastFirst(point);
    // A hit on the control or on anything below it means that fingers reach it.
    for (const SceneObject* part = first.Object.Get(); part; part = part->Parent())
        if (part == &control)
            return false;
    // Objects with a collider don't count as cover. The hit may also lie behind the control, when
    // the control itself isn't found at this point; so its graphic is compared as if it had been
    // hit. Testing Element first also keeps an empty hit, which has no caster, out of IsInFront.
    return first.Element && IsInFront(first, {.Object = &graphic->GetSceneObject(), .Caster = caster, .Element = graphic});
}

void RayCaster::OnEnabled() { s_Casters.emplace_back(this); }

void RayCaster::OnDisabled() {
    // Also drops references whose caster no longer exists.
    std::erase_if(s_Casters, [this](const Ref<RayCaster>& caster) { return !caster || caster.Get() == this; });
}

const Class<PointerHit> PointerHit::s_Class("PointerHit", [](Builder<PointerHit>& c) {
    c.Variable("Object", &PointerHit::Object);
    c.Variable("Caster", &PointerHit::Caster);
    c.Variable("Distance", &PointerHit::Distance);
});

// Has no New, since RayCaster is abstract.
const Class<RayCaster> RayCaster::s_Class("RayCaster", [](Builder<RayCaster>& c) {
    c.Base<Behaviour>();
    c.Property("EventCamera", &RayCaster::EventCamera);
});
