/*
 * Runs a routine that loops without end: it copies obj, throws the copy if it has a Rigidbody,
 * waits and begins again.
 */
#include "client/demos/Spawner.h"

#include "engine/base/Random.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Rigidbody.h"

Routine Spawner::SpawnRoutine() {
    while (true) {
        SceneObject* const copy = SceneObject::Copy(obj.Get(), GetTransform().Position(), GetTransform().Rotation());
        if (Rigidbody* const body = copy ? copy->GetComponent<Rigidbody>() : nullptr) {
            const Vector3 direction = Random::OnUnitSphere();
            // A forceMultiplier of 6 gives an impulse between 2 and 6.
            body->AddForce(direction * Random::Float(forceMultiplier / 3, forceMultiplier), ForceMode::Impulse);
        }
        // The rate is read anew in each round, so a change counts from the next wait on; a rate of
        // 2 waits half a second.
        co_await Seconds(1 / spawnRate);
    }
}

const Class<Spawner> Spawner::s_Class("Spawner", [](Builder<Spawner>& c) {
    c.Base<Behaviour>();
    c.Field("obj", &Spawner::obj);
    c.Field("spawnRate", &Spawner::spawnRate);
    c.Field("forceMultiplier", &Spawner::forceMultiplier);
});
