/*
 * Checks the lookups that turn a point on a flat area or on the screen into the collider there.
 * The flat tests query Physics2D directly with points, lines and layer masks. The scene test goes
 * through RayCaster, which reaches the SceneCaster on the camera's object, so the camera's view
 * and culling mask decide what is found.
 */
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/BoxCollider2D.h"
#include "engine/physics/CircleCollider2D.h"
#include "engine/physics/Physics2D.h"
#include "engine/physics/SceneCaster.h"
#include "engine/physics/SphereCollider.h"
#include "tests/frame/Witness.h"

#include <gtest/gtest.h>

namespace {

constexpr std::uint32_t UI = 1u << 5;

// Returns the component and not the object, so that a test can go on to shape the collider.
// Position and layer are set before the component is added.
template <class C> C* Put(const std::string& name, const Vector3& position, int layer = 0) {
    SceneObject* const object = SceneObject::Create(name);
    object->GetTransform().SetPosition(position);
    object->SetLayer(layer);
    return object->AddComponent<C>();
}

// A miss becomes an empty string, so hits and misses are compared in the same way.
std::string NameAt(Vector2 point, std::uint32_t layers) {
    const Collider2D* const found = Physics2D::OverlapPoint(point, layers);
    return found ? found->Name() : "";
}

TEST(FlatAreas, HoldPointsAndStopLines) {
    FrameLoop loop;
    auto* const frame = Put<BoxCollider2D>("Frame", {10, 0, 77}, 5);  // depth does not count
    // With the offset the frame covers x 10 to 12 and y -4 to 4. Without it, x would run from 9 to
    // 11 and the point at 9.9 would be inside.
    frame->SetSize({2, 8});
    frame->SetOffset({1, 0});
    auto* const target = Put<CircleCollider2D>("Target", {0, 0, 0}, 5);
    target->SetRadius(2);
    // The larger scale counts for the circle, so its radius stays 2 and 1.9 is inside. The point
    // {1.9, 1.9} is about 2.69 away, within the bounding square but outside the circle.
    target->GetTransform().SetLocalScale({0.5f, 1, 1});

    EXPECT_EQ(NameAt({11.9f, 3.9f}, UI), "Frame");
    EXPECT_EQ(NameAt({9.9f, 0}, UI), "");
    EXPECT_EQ(NameAt({1.9f, 0}, UI), "Target");
    EXPECT_EQ(NameAt({1.9f, 0}, ~UI), "");
    EXPECT_EQ(NameAt({1.9f, 1.9f}, UI), "");

    const LineHit2D hit = Physics2D::Linecast({5, 1}, {15, 1}, UI);
    EXPECT_EQ(hit.Target->Name(), "Frame");
    EXPECT_FLOAT_EQ(hit.Point.x, 10);
    EXPECT_FLOAT_EQ(hit.Point.y, 1);
    EXPECT_FLOAT_EQ(hit.Distance, 5);
    EXPECT_EQ(Physics2D::Linecast({5, 0}, {-15, 0}, UI).Target->Name(), "Target");
    EXPECT_FLOAT_EQ(Physics2D::Linecast({5, 0}, {-15, 0}, UI).Point.x, 2);
    EXPECT_FLOAT_EQ(Physics2D::Linecast({20, 0}, {-20, 0}, UI).Point.x, 12);  // the nearer of two

    // One line ends before the frame, one passes above its top edge at 4, and one has no length.
    for (const auto& [from, to] : {std::pair(Vector2{5, 1}, Vector2{9, 1}), {{5, 9}, {15, 9}}, {{5, 1}, {5, 1}}}) {
        const LineHit2D miss = Physics2D::Linecast(from, to, UI);
        EXPECT_FALSE(miss.Target);
        EXPECT_TRUE(Exactly(miss.Point, Vector2{0, 0}));
    }
    frame->GetSceneObject().SetActive(false);
    EXPECT_EQ(NameAt({11, 0}, UI), "");
}

TEST(SceneCaster, FindsWhatTheCameraShowsNearestFirst) {
    FrameLoop loop;
    auto* const camera = Put<Camera>("Camera", {0, 0, -10});
    camera->SetCullingMask(~UI);
    camera->GetSceneObject().AddComponent<SceneCaster>();
    Put<SphereCollider>("Far", {0, 0, 10});
    Put<SphereCollider>("Near", {0, 0, 0});
    // This sphere would be the nearest of all, but its layer is missing from the camera's culling
    // mask.
    Put<SphereCollider>("Unseen", {0, 0, -5}, 5);
    Put<SphereCollider>("Behind", {0, 0, -20});
    Put<SphereCollider>("Beyond", {0, 0, 2000});
    loop.Run();

    const Vector2 middle{camera->PixelWidth() * 0.5f, camera->PixelHeight() * 0.5f};
    const std::vector<PointerHit> hits = RayCaster::CastAll(middle);
    // Stops the test here on a wrong count, since the lines below index both hits.
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].Object->Name(), "Near");
    EXPECT_NEAR(hits[0].Distance, 9.5f, 1e-4);
    EXPECT_EQ(hits[1].Object->Name(), "Far");
    EXPECT_EQ(RayCaster::CastFirst(middle).Object->Name(), "Near");
    EXPECT_TRUE(RayCaster::CastAll({5, 5}).empty());
}

}  // namespace
