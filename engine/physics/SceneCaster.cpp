/*
 * Finds the colliders under a screen point by a ray through the camera on the same object, and
 * hands them to the visitor, nearest first, until it returns false.
 */
#include "engine/physics/SceneCaster.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

#include <algorithm>

Camera* SceneCaster::EventCamera() const { return GetSceneObject().GetComponent<Camera>(); }

void SceneCaster::Cast(Vector2 screenPoint, const Visitor& visitor) {
    const Camera* const camera = EventCamera();
    if (!camera || !camera->IsActiveAndEnabled() || camera->Target() || !camera->PixelRect().Contains(screenPoint))
        return;
    const Ray ray = camera->ScreenPointToRay(screenPoint);
    const Vector3 eye = GetTransform().Position();
    // Far - Near is a depth along the view, so a slanted ray must go further: a depth of 100 at a
    // cosine of 0.5 gives 200. The floor of 0.01 keeps the division finite and positive.
    const float reach = (camera->Far() - camera->Near()) / std::max(Dot(ray.Direction, GetTransform().Forward()), 0.01f);
    std::vector<RayHit> hits = Physics::RaycastAll(ray, reach, camera->CullingMask() & LayerMask());
    std::ranges::sort(hits, {}, &RayHit::Distance);
    for (const RayHit& hit : hits)
        if (!visitor({.Object = hit.Object, .Caster = this, .Distance = Distance(eye, hit.Point)}))
            return;
}

const Class<SceneCaster> SceneCaster::s_Class("SceneCaster", [](Builder<SceneCaster>& c) {
    c.Base<RayCaster>();
    c.Field("LayerMask", &SceneCaster::m_LayerMask, &SceneCaster::LayerMask, &SceneCaster::SetLayerMask);
});
