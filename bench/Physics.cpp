/*
 * Compares the engine's ray casts with direct calls to Bullet. Both measurements place the same
 * number of colliders at the same points and cast the same rays, since they share the functions
 * that compute places and rays. The first one creates scene objects with collider components, the
 * second fills a collision world of its own.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/object/Class.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"

#include <cmath>
#include <deque>

#include <btBulletCollisionCommon.h>

namespace {

// The place of a collider comes from the digits of its number, so the cube needs exactly 1,000 of
// them: number 234 stands at (16, 12, 8).
constexpr int Rays = 10'000, Colliders = 1'000;

// The colliders fill a cube, ten in each direction, and rays come from all around to each of them.
Vector3 PlaceOf(int i) { return {i % 10 * 4.0f, i / 10 % 10 * 4.0f, i / 100 * 4.0f}; }
// Rays start on a circle of radius 60 around (18, 18), the middle of the cube, which reaches from
// 0 to 36. So they start outside of it, at heights from 0 to 36. Ray 0 goes from (78, 0, 18) to
// collider 0 at the origin.
Ray RayNumber(int i) {
    const float turn = i * 2.39996f;
    const Vector3 from(18 + 60 * std::cos(turn), i % 37 * 1.0f, 18 + 60 * std::sin(turn));
    return {from, PlaceOf(i % Colliders) - from};
}

const Ratio s_Rays(
    "10,000 rays against 1,000 colliders, to the physics library's own calls", 1.3,
    [](benchmark::State& state) {
        MainLoop::Start();
        for (int i = 0; i < Colliders; ++i) {
            SceneObject* const object = SceneObject::Create("Thing");
            object->GetTransform().SetPosition(PlaceOf(i));
            if (i % 3 == 0)
                object->AddComponent<SphereCollider>();
            else if (i % 3 == 1)
                object->AddComponent<BoxCollider>();
            else
                object->AddComponent<CapsuleCollider>();
        }
        for (auto _ : state)
            for (int i = 0; i < Rays; ++i)
                benchmark::DoNotOptimize(Physics::Raycast(RayNumber(i), 1000));
        Passes::DestroyEverything();
    },
    [](benchmark::State& state) {
        btDefaultCollisionConfiguration configuration;
        btCollisionDispatcher dispatcher(&configuration);
        btDbvtBroadphase broadphase;
        btCollisionWorld world(&dispatcher, &broadphase, &configuration);
        btSphereShape sphere(0.5f);
        btBoxShape box(btVector3(0.5f, 0.5f, 0.5f));
        btCapsuleShape capsule(0.5f, 1);
        // The order must match the choice by i % 3 in the other measurement: sphere, box, capsule.
        btCollisionShape* const shapes[] = {&sphere, &box, &capsule};
        // The world keeps pointers to these objects, so they must not move once they are added.
        std::deque<btCollisionObject> objects(Colliders);
        for (int i = 0; i < Colliders; ++i) {
            const Vector3 place = PlaceOf(i);
            btCollisionObject& object = objects[static_cast<std::size_t>(i)];
            object.setCollisionShape(shapes[i % 3]);
            object.setWorldTransform(btTransform(btQuaternion::getIdentity(), btVector3(place.x, place.y, place.z)));
            world.addCollisionObject(&object);
        }
        world.performDiscreteCollisionDetection();
        for (auto _ : state)
            for (int i = 0; i < Rays; ++i) {
                const Ray ray = RayNumber(i);
                // The same reach of 1000 that the engine's ray cast gets.
                const Vector3 end = ray.At(1000);
                const btVector3 from(ray.Origin.x, ray.Origin.y, ray.Origin.z), to(end.x, end.y, end.z);
                btCollisionWorld::ClosestRayResultCallback result(from, to);
                world.rayTest(from, to, result);
                benchmark::DoNotOptimize(result.m_closestHitFraction);
            }
    });

}  // namespace
