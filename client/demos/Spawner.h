#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Makes one copy of an object after the other at the Spawner's place. If the object has a Rigidbody, throws each copy in a random
// direction.
class Spawner final : public Behaviour {
public:
    Ref<SceneObject> obj;
    float spawnRate = 2;        // copies in a second
    float forceMultiplier = 1;  // the strongest impulse; the weakest is a third of it

    void OnStarted() override { StartRoutine(SpawnRoutine()); }

private:
    static const Class<Spawner> s_Class;

    Routine SpawnRoutine();
};
