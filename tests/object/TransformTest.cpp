/*
 * Tests Transform: world placement through parents, conversion between local and world space,
 * turning, changes of parent, the changed flag, and replacement by a derived class. MakeTransform
 * puts a new object below a given parent, and Near allows for rounding where results come from
 * longer calculations. Checks with EXPECT_EQ state results expected without a tolerance.
 */
#include "tests/object/HookRecorder.h"

#include "engine/object/Class.h"

#include <cmath>

namespace {

using TransformTest = ObjectTest;

Transform& MakeTransform(Transform* parent = nullptr) {
    Transform& transform = SceneObject::Create("t")->GetTransform();
    // Passing false keeps the local values. Otherwise a parent that is moved, turned or scaled
    // would leave the new child with local values that make up for it.
    transform.SetParent(parent, false);
    return transform;
}

// Compares by the length of the difference, so one bound covers all three components.
MATCHER_P2(Near, expected, distance, "") { return Distance(arg, expected) <= distance; }

}  // namespace

TEST_F(TransformTest, PlacementGoesThroughAllParents) {
    Transform& top = MakeTransform();
    Transform& middle = MakeTransform(&top);
    Transform& leaf = MakeTransform(&middle);
    top.SetPosition({10, 0, 0});
    top.SetLocalEulerAngles({0, 90, 0});
    middle.SetLocalPosition({0, 0, 2});
    middle.SetLocalScale({1, 1, 3});
    leaf.SetLocalPosition({0, 1, 1});
    // From the leaf upwards: (0, 1, 1) scaled by (1, 1, 3) is (0, 1, 3), moved by the middle (0,
    // 1, 5), turned by 90 degrees about y (5, 1, 0), and moved by the top (15, 1, 0).
    EXPECT_THAT(leaf.Position(), Near(Vector3(15, 1, 0), 1e-5f)) << "forward is turned to the right";
    EXPECT_THAT(leaf.Forward(), Near(Vector3::Right, 1e-6f));
    EXPECT_EQ(leaf.WorldScale(), Vector3(1, 1, 3));

    // A change of a parent applies to its descendants, also after their positions have been read.
    top.SetLocalEulerAngles({0, 0, 0});
    EXPECT_THAT(leaf.Position(), Near(Vector3(10, 1, 5), 1e-5f));
    middle.SetLocalScale({1, 1, 1});
    EXPECT_THAT(leaf.Position(), Near(Vector3(10, 1, 3), 1e-5f));
    top.SetLocalScale({2, 2, 2});
    // The scale of the top also stretches the offset of the middle: ((0, 1, 1) + (0, 0, 2)) * 2 =
    // (0, 2, 6), plus (10, 0, 0).
    EXPECT_THAT(leaf.Position(), Near(Vector3(10, 2, 6), 1e-5f));
    EXPECT_THAT(middle.Position(), Near(Vector3(10, 0, 4), 1e-5f));

    // Has to undo all parents: ((1, 2, 3) - (10, 0, 0)) / 2 - (0, 0, 2) gives the local position
    // (-4.5, 1, -0.5).
    leaf.SetPosition({1, 2, 3});
    EXPECT_THAT(leaf.Position(), Near(Vector3(1, 2, 3), 1e-5f));
    leaf.SetRotation(Quaternion::Euler(10, 20, 30));
    EXPECT_EQ(leaf.Rotation(), Quaternion::Euler(10, 20, 30));
}

TEST_F(TransformTest, PointsVectorsAndDirectionsGoThereAndBack) {
    // A parent and its child, both turned, with every pair of these scales: some of them mirror, others squeeze.
    const Vector3 scales[] = {{1, 1, 1}, {-2, 2, 2}, {1, 3, 0.5f}, {-1, -1, 4}};
    for (const Vector3& outer : scales)
        for (const Vector3& inner : scales) {
            Transform& top = MakeTransform();
            Transform& child = MakeTransform(&top);
            top.SetPosition({1, 2, 3});
            top.SetLocalEulerAngles({20, 40, 60});
            top.SetLocalScale(outer);
            child.SetLocalPosition({-4, 0, 1});
            child.SetLocalEulerAngles({0, 100, 5});
            child.SetLocalScale(inner);
            const Vector3 v(0.3f, -0.7f, 2);
            EXPECT_THAT(child.InverseTransformPoint(child.TransformPoint(v)), Near(v, 1e-4f));
            EXPECT_THAT(child.InverseTransformVector(child.TransformVector(v)), Near(v, 1e-4f));
            EXPECT_THAT(child.InverseTransformDirection(child.TransformDirection(v)), Near(v, 1e-4f));
            // A vector is scaled and turned but not moved, so it equals the difference of two
            // transformed points. A direction is only turned and keeps its length, as the next
            // check shows.
            EXPECT_THAT(child.TransformVector(v), Near(child.TransformPoint(v) - child.Position(), 1e-4f));
            EXPECT_NEAR(child.TransformDirection(v).Length(), v.Length(), 1e-4f);
            EXPECT_THAT(child.WorldToLocal().Point(child.TransformPoint(v)), Near(v, 1e-4f));

            const Quaternion turned = Quaternion::Euler(12, 34, 56);
            child.SetRotation(turned);
            // A quaternion and its negative describe the same rotation, so the sign of the product
            // doesn't matter. Equal rotations give an absolute value of 1.
            EXPECT_EQ(std::abs(Dot(child.Rotation(), turned)) > 0.999999f, true);
        }
}

TEST_F(TransformTest, BelowAMirroredParentForwardIsMirrored) {
    Transform& mirror = MakeTransform();
    Transform& eye = MakeTransform(&mirror);
    mirror.SetLocalScale({-2, 2, 2});
    eye.SetForward({1, 0, 1});
    eye.SetLocalRotation(Quaternion::Look({1, 0, 1}));
    // The local direction (1, 0, 1) times the scale (-2, 2, 2) is (-2, 0, 2), which is (-1, 0, 1)
    // when normalized.
    EXPECT_THAT(eye.Forward(), Near(Vector3(-1, 0, 1).Normalized(), 1e-6f));
    EXPECT_THAT(eye.TransformVector(Vector3::Forward).Normalized(), Near(eye.Forward(), 1e-6f));
    EXPECT_THAT(eye.Up(), Near(Vector3::Up, 1e-6f));
}

TEST_F(TransformTest, AScaleOfZeroHasNoWayBackButHarmsNothing) {
    Transform& flat = MakeTransform();
    Transform& child = MakeTransform(&flat);
    flat.SetLocalScale({2, 2, 0});
    // 4 / 2 = 2 and 6 / 2 = 3, but z can't be divided by its scale of 0 and becomes 0 rather than
    // infinite.
    EXPECT_EQ(flat.InverseTransformPoint({4, 6, 8}), Vector3(2, 3, 0));
    child.SetPosition({4, 6, 8});
    // The parent flattens z, so the child can't reach the 8 it was given and stays at 0.
    EXPECT_EQ(child.Position(), Vector3(4, 6, 0));
}

TEST_F(TransformTest, TurnsAboutItselfAPointAndTowardsATarget) {
    Transform& t = MakeTransform();
    t.Rotate({0, 90, 0});
    // The first turn made forward point right. About the world's x axis this second turn would
    // leave it there; about the object's own x axis it points down.
    t.Rotate({90, 0, 0});
    EXPECT_THAT(t.Forward(), Near(Vector3(0, -1, 0), 1e-6f)) << "about its own axes";
    t.SetLocalRotation({});
    t.SetPosition({1, 0, 0});
    t.RotateAround({0, 0, 0}, Vector3::Up, 90);
    EXPECT_THAT(t.Position(), Near(Vector3(0, 0, -1), 1e-6f));
    EXPECT_THAT(t.Forward(), Near(Vector3::Right, 1e-6f));
    t.LookAt({0, 5, -1});
    EXPECT_THAT(t.Forward(), Near(Vector3::Up, 1e-6f));
    t.LookAt(t.Position());
    EXPECT_THAT(t.Forward(), Near(Vector3::Up, 1e-6f)) << "itself is no direction";
    // Four zeros are no rotation, and the identity is stored instead.
    t.SetLocalRotation({0, 0, 0, 0});
    EXPECT_EQ(t.LocalRotation(), Quaternion::Identity);
    t.SetLocalEulerAngles({0, 370, 0});
    // 370 degrees are a full turn and 10.
    EXPECT_NEAR(t.EulerAngles().y, 10, 1e-4);
}

TEST_F(TransformTest, AnotherParentKeepsThePlaceInTheWorldOrBelowTheParent) {
    Transform& parent = MakeTransform();
    parent.SetPosition({5, 0, 0});
    parent.SetLocalEulerAngles({0, 90, 0});
    parent.SetLocalScale({2, 2, 2});
    Transform& child = MakeTransform();
    child.SetPosition({1, 2, 3});
    child.SetLocalScale({3, 3, 3});

    child.SetParent(&parent);
    EXPECT_THAT(child.Position(), Near(Vector3(1, 2, 3), 1e-5f));
    EXPECT_EQ(child.Rotation(), Quaternion::Identity);
    // Keeps its size in the world: 3 / 2 = 1.5 below a parent of scale 2.
    EXPECT_EQ(child.LocalScale(), Vector3(1.5f, 1.5f, 1.5f));
    child.SetParent(nullptr);
    EXPECT_THAT(child.Position(), Near(Vector3(1, 2, 3), 1e-5f));
    EXPECT_EQ(child.LocalScale(), Vector3(3, 3, 3));
    EXPECT_EQ(child.GetSceneObject().GetScene(), Scenes::Active());

    child.SetParent(&parent, false);
    EXPECT_EQ(child.LocalPosition(), Vector3(1, 2, 3));
    // Now the local values stay and the place changes: (1, 2, 3) * 2 = (2, 4, 6), turned by 90
    // degrees about y (6, 4, -2), plus (5, 0, 0).
    EXPECT_THAT(child.Position(), Near(Vector3(11, 4, -2), 1e-5f));
}

TEST_F(TransformTest, TheChangedFlagIsRaisedByOwnAndParentsPlacement) {
    Transform& top = MakeTransform();
    Transform& child = MakeTransform(&top);
    EXPECT_TRUE(child.HasChanged());
    child.SetHasChanged(false);
    EXPECT_FALSE(child.HasChanged());
    // Sets the scale it already has. Even that raises the flag, for the child as well.
    top.SetLocalScale({1, 1, 1});
    EXPECT_TRUE(child.HasChanged());
    child.SetHasChanged(false);
    EXPECT_TRUE(top.HasChanged()) << "each reader lowers its own";
    MakeTransform().SetPosition({1, 1, 1});
    EXPECT_FALSE(child.HasChanged());
    child.SetPosition({0, 0, 1});
    EXPECT_TRUE(child.HasChanged());
    // The comma operator lowers the flag first and then reads it.
    EXPECT_FALSE((child.SetHasChanged(false), child.HasChanged()));
    child.SetHasChanged(true);
    EXPECT_TRUE(child.HasChanged());
}

namespace {

class Tile : public Transform {
public:
    int Width = 100;
    static const Class<Tile> s_Class;
};
const Class<Tile> Tile::s_Class("Tile", [](Builder<Tile>& c) {
    c.Base<Transform>();
    c.Saved("Width", &Tile::Width);
});

}  // namespace

TEST_F(TransformTest, ADerivedTransformTakesThePlaceAndTheIdentity) {
    SceneObject* object = Make("a");
    Transform& child = MakeTransform(&object->GetTransform());
    // Taken before the class changes, to show that existing references follow to the new
    // component.
    Ref<Transform> reference = &object->GetTransform();
    reference->SetLocalPosition({1, 2, 3});
    const int id = reference->Id();

    // Replaces the plain Transform instead of adding a second one. Id, placement and children pass
    // over to the Tile.
    Tile* tile = object->AddComponent<Tile>();
    EXPECT_EQ(reference.Get(), tile);
    EXPECT_EQ(tile->Id(), id);
    EXPECT_EQ(&object->GetTransform(), tile);
    EXPECT_EQ(object->Components().size(), 1u);
    EXPECT_EQ(tile->LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(child.Parent(), tile);
    EXPECT_EQ(child.Position(), Vector3(1, 2, 3));
    Passes::RemoveDestroyed();
    // After the removal pass the child must depend on the Tile alone. Its local position is zero,
    // so it has to land exactly where the Tile goes.
    tile->SetPosition({4, 4, 4});
    EXPECT_EQ(child.Position(), Vector3(4, 4, 4));

    EXPECT_EQ(object->AddComponent<Tile>(), tile) << "there is only one";
    // Asking for the base class also yields the Tile, since it already is the object's Transform.
    EXPECT_EQ(object->AddComponent<Transform>(), tile);
    EXPECT_EQ(SceneObject::Copy(object)->GetTransform().GetClass().Name, "Tile");
    // Neither kind of destruction has an effect on a transform alone.
    Destroy(tile);
    DestroyNow(tile);
    EXPECT_TRUE(reference) << "it goes with its object only";
}
