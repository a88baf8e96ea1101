/*
 * Moves the partner of the plane whose trigger was entered, so that two planes take turns: with
 * Plane_1 at z 0, Plane_2 goes to 100, and entering that one sends Plane_1 to 200.
 */
#include "client/demos/BgTrigger.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"

namespace {

// Equals the length of a plane; another value would leave a gap or an overlap.
constexpr float Ahead = 100;

}  // namespace

void BgTrigger::OnTriggerEnter(Collider& other) {
    const SceneObject* const plane = GetSceneObject().Parent();
    if (other.GetSceneObject().Tag() != "Player" || !plane)
        return;
    m_OtherPlane = SceneObject::FindWithTag(plane->Tag() == "Plane_2" ? "Plane_1" : "Plane_2");
    if (m_OtherPlane)
        m_OtherPlane->GetTransform().SetLocalPosition(plane->GetTransform().LocalPosition() + Vector3(0, 0, Ahead));
}

const Class<BgTrigger> BgTrigger::s_Class("BgTrigger", [](Builder<BgTrigger>& c) { c.Base<Behaviour>(); });
