/*
 * Checks where rays meet 3D colliders, and that broken shapes don't disturb the rest. Most tests
 * place colliders and call Look, which sends a ray along z from z = -10, so an expected distance
 * is 10 plus the z of the surface it meets. Shapes stand at different x positions, which lets
 * several share one scene without hiding one another. A sphere or capsule whose radius isn't set
 * has radius 0.5, which explains the many results ending in .5.
 */
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

namespace {

constexpr float Infinite = std::numeric_limits<float>::infinity(), NotANumber = std::numeric_limits<float>::quiet_NaN();

class Rays : public testing::Test {
protected:
    template <class C> static C* Put(const Vector3& position, const std::string& name = "Thing") {
        SceneObject* const object = SceneObject::Create(name);
        object->GetTransform().SetPosition(position);
        return object->AddComponent<C>();
    }
    // How far something is from a point, looking along z; -1 when there is nothing.
    static float Look(float x, float y, float z = -10) {
        // Reach and layers are left at their defaults, so a collider on a layer that rays ignore
        // by default also gives -1.
        const std::optional<RayHit> hit = Physics::Raycast({{x, y, z}, Vector3::Forward});
        return hit ? hit->Distance : -1;
    }

    FrameLoop Loop;
};

TEST_F(Rays, MeetEveryShapeExactlyWhereItIs) {
    EXPECT_EQ(Look(0, 0), -1);

    auto* const sphere = Put<SphereCollider>({0, 0, 0});
    sphere->SetRadius(2);
    sphere->GetTransform().SetLocalScale({1, 2, 1});  // the largest axis counts for all
    // The radius is 2 x 2 = 4. At x = 3 the surface is sqrt(16 - 9) before the centre, and {3, 3}
    // is about 4.24 away, just outside.
    EXPECT_FLOAT_EQ(Look(0, 0), 6);
    EXPECT_NEAR(Look(3, 0), 10 - std::sqrt(7.0f), 1e-5);
    EXPECT_EQ(Look(3, 3), -1);

    auto* const box = Put<BoxCollider>({20, 0, 0});
    box->SetSize({2, 4, 6});
    box->SetCenter({1, 0, 0});
    // Scale applies to the centre too: it moves to x = 22, and the box covers x 20 to 24. The
    // negative z scale still leaves a half depth of 3, so the front is at z = -3.
    box->GetTransform().SetLocalScale({2, 1, -1});
    EXPECT_FLOAT_EQ(Look(20.01f, 1.99f), 7);
    EXPECT_FLOAT_EQ(Look(23.99f, -1.99f), 7);
    EXPECT_EQ(Look(19.99f, 0), -1);
    box->GetTransform().SetLocalEulerAngles({0, 90, 0});  // also moves the box's centre nearer to the ray's start
    // The turn takes the centre's offset of 2 from x to -z, and the half width of 2 now lies along
    // z. The box covers z -4 to 0, so the distance is 10 - 4 = 6.
    EXPECT_FLOAT_EQ(Look(20, 0), 6);

    auto* const capsule = Put<CapsuleCollider>({40, 0, 0});
    capsule->SetHeight(4);
    // The height of 4 includes the round ends: the straight part stops at y = 1.5 and the tip is
    // at 2. At y = 1.9 the ray is 0.4 above the centre of the cap, so it enters 0.3 before the
    // middle.
    EXPECT_FLOAT_EQ(Look(40, 1.49f), 9.5f);
    EXPECT_NEAR(Look(40, 1.9f), 10 - std::sqrt(0.25f - 0.16f), 1e-5);
    EXPECT_EQ(Look(40, 2.01f), -1);
    EXPECT_EQ(Look(40.51f, 0), -1);
    EXPECT_FLOAT_EQ(Physics::Raycast({{40, 10, 0}, {0, -1, 0}})->Distance, 8);

    auto* const mesh = Put<MeshCollider>({60, 0, 0});
    mesh->SetMesh(Mesh::Cube());
    mesh->GetTransform().SetLocalScale({2, 2, 2});
    EXPECT_FLOAT_EQ(Look(60.9f, 0.9f), 9);
    EXPECT_EQ(Look(61.1f, 0), -1);
}

TEST_F(Rays, FindThingsWhereTheyAreNow) {
    auto* const sphere = Put<SphereCollider>({0, 0, 0});
    EXPECT_FLOAT_EQ(Look(0, 0), 9.5f);
    sphere->GetTransform().SetPosition({5, 0, 2});
    EXPECT_EQ(Look(0, 0), -1);
    EXPECT_FLOAT_EQ(Look(5, 0), 11.5f);
    sphere->SetRadius(1);
    EXPECT_FLOAT_EQ(Look(5, 0), 11);

    SceneObject* const parent = SceneObject::Create("Parent");
    parent->GetTransform().SetPosition({0, 0, 3});
    // With false, the local position {5, 0, 2} is kept and not the place in the world. The centre
    // goes to z = 5, and with radius 1 the distance is 15 - 1 = 14.
    sphere->GetTransform().SetParent(&parent->GetTransform(), false);
    EXPECT_FLOAT_EQ(Look(5, 0), 14);
    parent->GetTransform().SetLocalScale({2, 2, 2});
    // The parent's scale doubles the local position and the radius: the centre is at {10, 0, 7},
    // so the distance is 17 - 2 = 15.
    EXPECT_FLOAT_EQ(Look(10, 0), 15);

    sphere->SetEnabled(false);
    EXPECT_EQ(Look(10, 0), -1);
    sphere->SetEnabled(true);
    EXPECT_FLOAT_EQ(Look(10, 0), 15);
    parent->SetActive(false);
    EXPECT_EQ(Look(10, 0), -1);
    parent->SetActive(true);
    DestroyNow(sphere);
    EXPECT_EQ(Look(10, 0), -1);
}

TEST_F(Rays, TakeTheNearestOrAllWithinReachOnTheLayersAskedFor) {
    for (const auto& [name, z, layer] : {std::tuple("far", 20.0f, 5), std::tuple("near", 0.0f, 2), std::tuple("middle", 10.0f, 0)})
        Put<SphereCollider>({0, 0, z}, name)->GetSceneObject().SetLayer(layer);
    Put<SphereCollider>({0, 0, 15}, "trigger")->SetIsTrigger(true);

    const Ray ray({0, 0, -10}, Vector3::Forward);
    const auto names = [&](float distance, std::uint32_t layers) {
        std::vector<std::string> found;
        for (const RayHit& hit : Physics::RaycastAll(ray, distance, layers))
            found.push_back(hit.Object->Name());
        return found;
    };
    EXPECT_EQ(Physics::Raycast(ray)->Object->Name(), "middle");  // "near" is on the layer that rays ignore by default
    EXPECT_EQ(Physics::Raycast(ray, 100, ~0u)->Object->Name(), "near");
    EXPECT_EQ(Physics::Raycast(ray, 100, 1u << 5)->Target->Name(), "far");
    // The surface of "middle" is 19.5 away, so these two reaches fall just short of it and just
    // past it.
    EXPECT_FALSE(Physics::Raycast(ray, 19.4f));
    EXPECT_TRUE(Physics::Raycast(ray, 19.6f));
    // The order of RaycastAll's hits is deliberately left open here.
    EXPECT_THAT(names(Physics::Endless, ~0u), testing::UnorderedElementsAre("near", "middle", "trigger", "far"));
    EXPECT_THAT(names(26, Physics::DefaultLayers), testing::UnorderedElementsAre("middle", "trigger"));
    // A ray that begins inside a collider doesn't hit it.
    EXPECT_EQ(Physics::Raycast({{0, 0, 10}, Vector3::Forward})->Object->Name(), "trigger");
}

TEST_F(Rays, PassThingsWithoutAFiniteSizeOrPlace) {
    // 1e38 is finite, but its square overflows a float.
    for (const float odd : {Infinite, NotANumber, 0.0f, -1.0f, 1e38f}) {
        SCOPED_TRACE(odd);
        std::vector<SceneObject*> objects;
        // Notes the object for removal at the end of the round and hands the collider back with
        // its own type, so that calls can be chained.
        const auto put = [&]<class C>(C* collider) {
            objects.push_back(&collider->GetSceneObject());
            return collider;
        };
        put(Put<SphereCollider>({0, 0, 0}))->SetRadius(odd);
        put(Put<BoxCollider>({0, 0, 0}))->SetSize({odd, odd, odd});
        put(Put<CapsuleCollider>({0, 0, 0}))->SetRadius(odd);
        put(Put<SphereCollider>({odd, odd, odd}));
        put(Put<BoxCollider>({0, 0, 0}))->GetTransform().SetLocalScale({odd, odd, odd});
        put(Put<SphereCollider>({0, 0, 0}))->SetCenter({odd, 0, 0});
        MeshCollider* const mesh = put(Put<MeshCollider>({0, 0, 0}));
        mesh->SetMesh(new Mesh);
        mesh->GetMesh()->SetVertices({{odd, 0, 0}, {0, odd, 0}, {0, 0, odd}});
        mesh->GetMesh()->SetTriangles({0, 1, 2});
        Put<SphereCollider>({50, 0, 0});
        EXPECT_FLOAT_EQ(Look(50, 0), 9.5f);  // an intact collider beside them is still found
        // Finite values can leave something to hit here. With 0, the sphere placed at {0, 0, 0} is
        // an ordinary one, and the ray passes 0.42 from its centre.
        if (!std::isfinite(odd)) {
            EXPECT_EQ(Look(0.3f, 0.3f), -1);
        }
        Put<BoxCollider>({60, 0, 0})->GetTransform().SetLocalScale({0, 0, 0});
        EXPECT_EQ(Look(60, 0), -1);  // not even right through its middle
        for (SceneObject* object : objects)
            DestroyNow(object);
        // The results don't matter: odd rays and a frame with odd colliders gone only have to come
        // to an end.
        Physics::Raycast({{odd, 0, 0}, Vector3::Forward});
        Physics::Raycast({{0, 0, 0}, {odd, 0, odd}}, odd);
        Loop.Run();
    }
}

TEST_F(Rays, PassAMeshWithMoreTrianglesThanCanBeCounted) {
    auto* const mesh = Put<MeshCollider>({0, 0, 0});
    mesh->SetMesh(new Mesh);
    mesh->GetMesh()->SetVertices({{-1, -1, 0}, {0, 1, 0}, {1, -1, 0}});
    // This makes 2^21 + 1 triangles, all using the same three vertices. The collider is then
    // passed as a whole, not cut down to the triangles that fit.
    std::vector<int> corners((std::size_t(1) << 21) * 3 + 3);
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = static_cast<int>(i % 3);
    mesh->GetMesh()->SetTriangles(corners);
    EXPECT_EQ(Look(0, 0), -1);
    mesh->GetMesh()->SetTriangles({0, 1, 2});
    // Hands the same mesh over again after its triangles have changed, before the collider is
    // expected to be hit.
    mesh->SetMesh(mesh->GetMesh());
    EXPECT_EQ(Look(0, 0), 10);
}

}  // namespace
