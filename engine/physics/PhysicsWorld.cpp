/*
 * Keeps an entry for each enabled collider, and uses these to answer rays and to report triggers.
 * Changes only mark entries as stale: Refresh brings shapes, positions and the tree of bounding
 * boxes up to date, so it must run before the tree is read. The tree picks the candidates, and a
 * finer test decides about each. TellTriggers compares the contacts found now with those of the
 * step before. Between calls, a collider's m_Place must be its index in m_Entries.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/draw/Mesh.h"
#include "engine/events/SendEvent.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/TriggerHandlers.h"

#include <algorithm>
#include <cmath>

#include <btBulletCollisionCommon.h>

namespace {

// Colliders and rays further than this from the world's origin are ignored: floats are too coarse there to tell a hit from a miss.
constexpr float WorldSize = 1e6f;
// The most triangles in a mesh. The library numbers them with 21 bits, and would read out of bounds for more.
constexpr std::size_t MostTriangles = 1 << 21;

btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }

// NaN fails these comparisons, so it counts as outside, like infinity.
bool IsInWorld(const Vector3& v) { return std::fabs(v.x) <= WorldSize && std::fabs(v.y) <= WorldSize && std::fabs(v.z) <= WorldSize; }

// The library only approximates hits on spheres, boxes and capsules. So these functions compute them. They take a ray in the
// collider's own space and return the distance to the hit; std::nullopt when the ray starts inside or misses.

std::optional<float> HitSphere(const Vector3& origin, const Vector3& direction, float radius) {
    // The direction must have length 1, as the dot product is used as a distance. From (0, 0, -5)
    // along +z with radius 1, toNearest is 5, spare is 1 and the hit is at 5 - 1 = 4.
    const float toNearest = -Dot(origin, direction);
    const float spare = radius * radius - (origin + direction * toNearest).SquaredLength();
    // In this order: the centre lies behind the start, the ray passes by, the ray starts inside.
    if (toNearest < 0 || spare < 0 || origin.SquaredLength() < radius * radius)
        return {};
    return toNearest - std::sqrt(spare);
}

std::optional<float> HitBox(const Vector3& origin, const Vector3& direction, const Vector3& half) {
    const float from[] = {origin.x, origin.y, origin.z}, along[] = {direction.x, direction.y, direction.z};
    const float size[] = {half.x, half.y, half.z};
    // The ray is inside the box while it is between the two faces of all three axes: from the
    // latest entry to the earliest exit. From (-3, 0, 0) along +x with half sizes of 1, x gives 2
    // and 4, so the hit is at 2.
    float enter = -Physics::Endless, leave = Physics::Endless;
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to these faces never crosses them. It misses if it runs outside them,
        // else this axis sets no limit. Dividing could give 0 / 0 here.
        if (along[axis] == 0) {
            if (std::fabs(from[axis]) > size[axis])
                return {};
            continue;
        }
        const float one = (-size[axis] - from[axis]) / along[axis], other = (size[axis] - from[axis]) / along[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    // A negative entry means that the ray starts inside or that the box is behind it.
    return enter >= 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<float> HitCapsule(const Vector3& origin, const Vector3& direction, float radius, float halfLine) {
    // Every point of a capsule is within the radius of the line between the centres of its ends,
    // so the nearest point of that line tells whether the ray starts inside.
    const Vector3 nearestOnLine(0, std::clamp(origin.y, -halfLine, halfLine), 0);
    if ((origin - nearestOnLine).SquaredLength() < radius * radius)
        return {};
    // The side, a circle when seen from above.
    const Vector2 from{origin.x, origin.z}, along{direction.x, direction.z};
    // A ray almost parallel to the y axis can't be divided by its tiny flat length; it is left to
    // the ends.
    if (const float flat = along.Length(); flat > 1e-6f) {
        const Vector2 way = along / flat;
        const float toNearest = -Dot(from, way), spare = radius * radius - (from + way * toNearest).SquaredLength();
        // Both ends lie within the endless cylinder, so a ray that misses the cylinder misses them
        // too.
        if (spare < 0)
            return {};
        // Dividing by `flat` turns a distance seen from above into one along the ray. From (-2,
        // -2, 0) along (0.6, 0.8, 0) with radius 0.5, the side is 1.5 away from above, so 1.5 /
        // 0.6 = 2.5 along the ray, at height 0.
        const float distance = (toNearest - std::sqrt(spare)) / flat;
        if (distance >= 0 && std::fabs(origin.y + direction.y * distance) <= halfLine)
            return distance;
    }
    // The side was met beyond the straight part or not at all, so what remains are the two
    // spheres, of which the nearer hit counts.
    const std::optional<float> top = HitSphere(origin - Vector3(0, halfLine, 0), direction, radius);
    const std::optional<float> bottom = HitSphere(origin + Vector3(0, halfLine, 0), direction, radius);
    return !top ? bottom : !bottom ? top : std::min(*top, *bottom);
}

}  // namespace

// The order of the members matters: Dispatcher and Pairs keep pointers to those before them. Pairs
// gets no broadphase, since Tree finds the candidates. Stack is working memory that is reused from
// ray to ray.
struct PhysicsWorld::Library {
    btDefaultCollisionConfiguration Configuration;
    btCollisionDispatcher Dispatcher{&Configuration};
    btCollisionWorld Pairs{&Dispatcher, nullptr, &Configuration};  // only asked about single pairs
    btDbvt Tree;
    btAlignedObjectArray<const btDbvtNode*> Stack;
};

// Lives behind a unique_ptr because its leaf in the tree points back to it, so its address must
// stay the same when m_Entries grows or is reordered.
struct PhysicsWorld::Entry {
    Collider* Owner;
    // The transform's MovedAt() at the last refresh; another value there means that the object has
    // moved since.
    std::uint64_t MovedAt = 0;
    // Set when the shape itself must be made again, not just placed anew.
    bool IsStale = true;

    ColliderShape Shape;  // if its Kind is None, the collider isn't in the tree, so that nothing can meet it
    Vector3 Scale;        // the object's world scale when Shape was made
    Vector3 Position;     // of the shape's centre, in the world
    Quaternion Rotation;
    btDbvtNode* Leaf = nullptr;
    btCollisionObject Body;
    std::unique_ptr<btTriangleMesh> Triangles;
    // Declared after Triangles, so that it is destroyed first: a mesh shape reads from them.
    std::unique_ptr<btCollisionShape> BulletShape;

    void MakeShape();
};

PhysicsWorld::PhysicsWorld() : m_Library(std::make_unique<Library>()) {}
// Defined here because destroying m_Library needs the complete type.
PhysicsWorld::~PhysicsWorld() = default;

namespace {
PhysicsWorld* s_World = nullptr;
}  // namespace

bool PhysicsWorld::Exists() { return s_World != nullptr; }

// Never destroyed: components may still need it at the very end of the run.
PhysicsWorld& PhysicsWorld::Get() {
    if (!s_World)
        s_World = new PhysicsWorld;
    return *s_World;
}

// The shape isn't made yet; the new entry is stale, so the next Refresh does it. The collider must
// not be in the world already, or its first entry would be left behind.
void PhysicsWorld::Add(Collider& collider) {
    collider.m_Place = static_cast<int>(m_Entries.size());
    m_Entries.push_back(std::make_unique<Entry>(&collider));
    m_IsStale = true;
}

void PhysicsWorld::Remove(Collider& collider) {
    // A place of -1 becomes the largest std::size_t, so a collider that isn't here fails the next
    // test.
    const auto place = static_cast<std::size_t>(std::exchange(collider.m_Place, -1));
    if (place >= m_Entries.size())
        return;
    // The leaf must go before the entry is freed, since it points to it.
    Leave(*m_Entries[place]);
    // The last entry fills the gap: removing place 1 of 4 moves the entry from 3 to 1. If the
    // collider is itself the last, this line sets its place again, which is why it is reset to -1
    // below.
    m_Entries.back()->Owner->m_Place = static_cast<int>(place);
    std::swap(m_Entries[place], m_Entries.back());
    collider.m_Place = -1;
    m_Entries.pop_back();
    // No exit is reported for these contacts. TellTriggers relies on their absence while it runs,
    // and on the rest staying sorted.
    std::erase_if(m_Contacts, [&collider](const Contact& contact) {
        return contact.First.Id() == collider.Id() || contact.Second.Id() == collider.Id();
    });
}

void PhysicsWorld::ShapeChanged(Collider& collider) {
    if (collider.m_Place < 0)
        return;
    // The entry's flag tells what to make again; the world's flag keeps Refresh from returning
    // early.
    m_Entries[static_cast<std::size_t>(collider.m_Place)]->IsStale = true;
    m_IsStale = true;
}

// Clears the pointer too, so a second call does nothing and a later Refresh inserts a new leaf.
void PhysicsWorld::Leave(Entry& entry) {
    if (entry.Leaf)
        m_Library->Tree.remove(std::exchange(entry.Leaf, nullptr));
}

void PhysicsWorld::Refresh() {
    // Without a changed collider or a moved transform anywhere, a query costs no walk through the
    // entries.
    if (!m_IsStale && m_RefreshedAt == Transform::LatestMove())
        return;
    for (const std::unique_ptr<Entry>& entry : m_Entries)
        if (entry->IsStale || entry->MovedAt != entry->Owner->GetTransform().MovedAt())
            Refresh(*entry);
    // Improves the tree a little at a time instead of rebuilding it, with more passes for more
    // leaves: 250 leaves get 1 + 2 = 3.
    m_Library->Tree.optimizeIncremental(1 + m_Library->Tree.m_leaves / 100);
    m_RefreshedAt = Transform::LatestMove();
    m_IsStale = false;
}

void PhysicsWorld::Refresh(Entry& entry) {
    const Transform& transform = entry.Owner->GetTransform();
    const Vector3 scale = transform.WorldScale();
    // Making a shape can mean copying a whole mesh, so a mere move or turn skips it. A new scale
    // doesn't, because the shape has the scale built in.
    if (entry.IsStale || !Exactly(scale, entry.Scale)) {
        entry.Scale = scale;
        // An object scaled to nothing, or beyond the world's size, gets the empty shape.
        entry.Shape = IsInWorld(scale) && scale.SquaredLength() > 0 ? entry.Owner->ShapeAt(scale) : ColliderShape();
        entry.MakeShape();
    }
    entry.IsStale = false;
    entry.MovedAt = transform.MovedAt();
    entry.Position = transform.TransformPoint(entry.Shape.Center);
    entry.Rotation = transform.Rotation().Normalized();
    // The entry itself stays, so the collider returns to the tree once it moves back into the
    // world or gets a usable shape.
    if (entry.Shape.What == ColliderShape::Kind::None || !IsInWorld(entry.Position))
        return Leave(entry);

    const Quaternion& turn = entry.Rotation;
    entry.Body.setWorldTransform(btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToBullet(entry.Position)));
    btVector3 low, high;
    // The bounds are those of the rotated shape in the world, so this must follow
    // setWorldTransform.
    entry.BulletShape->getAabb(entry.Body.getWorldTransform(), low, high);
    btDbvtVolume volume = btDbvtVolume::FromMM(low, high);
    if (entry.Leaf)
        m_Library->Tree.update(entry.Leaf, volume);
    else
        entry.Leaf = m_Library->Tree.insert(volume, &entry);
}

// Limits the numbers in Shape before building the library's shape from them, so that the ray
// functions here and the contact tests work with the same sizes.
void PhysicsWorld::Entry::MakeShape() {
    using Kind = ColliderShape::Kind;
    const bool isFinite = IsInWorld(Shape.Center) && std::isfinite(Shape.HalfSize.SquaredLength()) && std::isfinite(Shape.Radius) &&
                          std::isfinite(Shape.HalfLine);
    if (!isFinite || Shape.Radius < 0)
        Shape = {};
    Shape.Radius = std::min(Shape.Radius, WorldSize);
    // A capsule of radius 0.5 and height 0.6 arrives with 0.3 - 0.5 = -0.2 and becomes a sphere.
    Shape.HalfLine = std::clamp(Shape.HalfLine, 0.0f, WorldSize);
    Vector3& half = Shape.HalfSize;
    // Mirrored scales give negative half sizes; the tests need positive ones.
    half = {std::min(std::fabs(half.x), WorldSize), std::min(std::fabs(half.y), WorldSize), std::min(std::fabs(half.z), WorldSize)};
    switch (Shape.What) {
    case Kind::None: BulletShape.reset(); break;
    case Kind::Sphere: BulletShape = std::make_unique<btSphereShape>(Shape.Radius); break;
    case Kind::Box: BulletShape = std::make_unique<btBoxShape>(ToBullet(half)); break;
    // The library takes the full distance between the centres of the ends, hence the doubling.
    case Kind::Capsule: BulletShape = std::make_unique<btCapsuleShape>(Shape.Radius, Shape.HalfLine * 2); break;
    case Kind::Triangles: {
        auto triangles = std::make_unique<btTriangleMesh>();
        const std::vector<Vector3>& corners = Shape.Triangles->Vertices();
        std::vector<int> indices = Shape.Triangles->Triangles();
        if (indices.size() / 3 > MostTriangles) {
            Log::Error("Nothing can meet " + ToText(Owner) + ": its mesh has " + std::to_string(indices.size() / 3) +
                       " triangles, and the most is " + std::to_string(MostTriangles) + ".");
            // Without indices no triangle is added, so the shape becomes empty below.
            indices.clear();
        }
        // Indices left over at the end are ignored: 7 of them make 2 triangles.
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            Vector3 corner[3];
            for (std::size_t k = 0; k < 3; ++k)
                corner[k] = ::Scale(corners[static_cast<std::size_t>(indices[i + k])], Scale);
            if (IsInWorld(corner[0]) && IsInWorld(corner[1]) && IsInWorld(corner[2]))
                triangles->addTriangle(ToBullet(corner[0]), ToBullet(corner[1]), ToBullet(corner[2]));
        }
        // The old shape still refers to the old triangles, so it goes before they are replaced
        // further down.
        BulletShape.reset();
        if (triangles->getNumTriangles() > 0)
            BulletShape = std::make_unique<btBvhTriangleMeshShape>(triangles.get(), true);
        else
            Shape = {};
        Triangles = std::move(triangles);
        break;
    }
    }
    // Comes last, so that the body points to the new shape, or to null if there is none.
    Body.setCollisionShape(BulletShape.get());
}

// --- Rays ---

class PhysicsWorld::RayWalk : btDbvt::ICollide {
public:
    // Null until something is hit, and unused while All is set.
    const Entry* Nearest = nullptr;
    std::vector<RayHit>* All = nullptr;  // if set: gets every hit

    // Keeps a reference to the ray, which must outlive the walk.
    RayWalk(const Ray& ray, float distance, std::uint32_t layers) : m_Ray(ray), m_Distance(distance), m_Layers(layers) {}

    void Run(Library& library) {
        const btVector3 from = ToBullet(m_Ray.Origin), along = ToBullet(m_Ray.Direction);
        btVector3 inverse;
        unsigned int isNegative[3];
        for (int axis = 0; axis < 3; ++axis) {
            // The tree's box test multiplies by the inverse direction; a very large number takes
            // the place of 1 / 0.
            inverse[axis] = along[axis] == 0 ? BT_LARGE_FLOAT : 1 / along[axis];
            isNegative[axis] = inverse[axis] < 0;
        }
        // The tree gets the distance by value, so it may still offer boxes behind a nearer hit;
        // Process rejects these. The zero vectors mean that the ray has no thickness.
        library.Tree.rayTestInternal(library.Tree.m_root, from, from + along * m_Distance, inverse, isNegative, m_Distance,
                                     btVector3(0, 0, 0), btVector3(0, 0, 0), library.Stack, *this);
    }

    // Needs a hit: Nearest must be set, and m_Distance is then its distance.
    RayHit NearestHit() const { return Hit(*Nearest, m_Distance); }

private:
    void Process(const btDbvtNode* leaf) override {
        Entry& entry = *static_cast<Entry*>(leaf->data);
        if (!(m_Layers & Layers::BitOf(entry.Owner->GetSceneObject().Layer())))
            return;
        const std::optional<float> distance = HitDistance(entry);
        // Written with a negation so that NaN is rejected, too. Of two equally near hits, the one
        // visited later replaces the other.
        if (!distance || !(*distance <= m_Distance))
            return;
        if (All) {
            All->push_back(Hit(entry, *distance));
        } else {
            Nearest = &entry;
            m_Distance = *distance;
        }
    }

    RayHit Hit(const Entry& entry, float distance) const {
        return {entry.Owner, &entry.Owner->GetSceneObject(), m_Ray.At(distance), distance};
    }

    std::optional<float> HitDistance(const Entry& entry) const {
        const ColliderShape& shape = entry.Shape;
        // A sphere looks the same from all sides, so its rotation can be left out.
        if (shape.What == ColliderShape::Kind::Sphere)
            return HitSphere(m_Ray.Origin - entry.Position, m_Ray.Direction, shape.Radius);
        if (shape.What == ColliderShape::Kind::Triangles)
            return HitTriangles(entry);
        // The ray is turned into the collider's space instead of turning the collider. Since
        // rotation keeps lengths and the shape is already scaled, the result is also the distance
        // in the world.
        const Quaternion back = entry.Rotation.Inverse();
        const Vector3 origin = back * (m_Ray.Origin - entry.Position), direction = back * m_Ray.Direction;
        return shape.What == ColliderShape::Kind::Box
                   ? HitBox(origin, direction, shape.HalfSize)
                   : HitCapsule(origin, direction, shape.Radius, shape.HalfLine);
    }

    std::optional<float> HitTriangles(const Entry& entry) const {
        const btVector3 from = ToBullet(m_Ray.Origin), to = from + ToBullet(m_Ray.Direction) * m_Distance;
        btCollisionWorld::ClosestRayResultCallback result(from, to);
        btCollisionWorld::rayTestSingle(
            btTransform(btQuaternion::getIdentity(), from), btTransform(btQuaternion::getIdentity(), to),
            const_cast<btCollisionObject*>(&entry.Body), entry.BulletShape.get(), entry.Body.getWorldTransform(), result);
        // The library returns a fraction of the tested stretch: 0.25 of 40 is a distance of 10.
        return result.hasHit() ? std::optional(result.m_closestHitFraction * m_Distance) : std::nullopt;
    }

    const Ray& m_Ray;
    float m_Distance;  // hits further away don't count. If All is null: lowered to the distance of each nearer hit
    const std::uint32_t m_Layers;
};

namespace {

// Returns how far away the ray can still hit something; below 0 if it can't. The library needs an end point for the
// ray, and the nearer that is, the more exact are its results.
float Reach(const btDbvt& tree, const Ray& ray, float maxDistance) {
    // The negated comparisons also refuse NaN, and the one for the direction refuses a zero
    // vector.
    if (!tree.m_root || !IsInWorld(ray.Origin) || !(ray.Direction.SquaredLength() > 0.5f) || !(maxDistance >= 0))
        return -1;
    const btVector3 from = ToBullet(ray.Origin), low = tree.m_root->volume.Mins(), high = tree.m_root->volume.Maxs();
    // On each axis, the side of the tree's box that is further from the start; together they are
    // its furthest corner.
    const btVector3 furthest((from - low).absolute().x() > (from - high).absolute().x() ? low.x() : high.x(),
                             (from - low).absolute().y() > (from - high).absolute().y() ? low.y() : high.y(),
                             (from - low).absolute().z() > (from - high).absolute().z() ? low.z() : high.z());
    // Nothing in the tree is further away than that corner, and the margin keeps rounding from
    // cutting off a hit there. With the corner 10 away, an endless ray is cut to 10.011.
    return std::min(maxDistance, from.distance(furthest) * 1.001f + 0.001f);
}

}  // namespace

std::optional<RayHit> PhysicsWorld::Raycast(const Ray& ray, float maxDistance, std::uint32_t layers) {
    // Must come before Reach, which measures the tree.
    Refresh();
    const float reach = Reach(m_Library->Tree, ray, maxDistance);
    if (reach < 0)
        return {};
    RayWalk walk(ray, reach, layers);
    walk.Run(*m_Library);
    return walk.Nearest ? std::optional(walk.NearestHit()) : std::nullopt;
}

std::vector<RayHit> PhysicsWorld::RaycastAll(const Ray& ray, float maxDistance, std::uint32_t layers) {
    Refresh();
    std::vector<RayHit> hits;
    const float reach = Reach(m_Library->Tree, ray, maxDistance);
    if (reach < 0)
        return hits;
    RayWalk walk(ray, reach, layers);
    // With a list set, the distance isn't lowered, so hits behind others are found as well.
    walk.All = &hits;
    walk.Run(*m_Library);
    return hits;
}

// --- Bodies and triggers ---

void PhysicsWorld::MoveBodies(float seconds) {
    // Walks a copy, since a change to m_Bodies during a step would invalidate the iterators of the
    // loop.
    for (Rigidbody* body : std::vector(m_Bodies))
        body->Step(seconds);
}

// Starts from the bodies, so two colliders without one are never compared. The result is sorted
// and free of duplicates, as TellTriggers needs it for its binary searches.
std::vector<PhysicsWorld::Contact> PhysicsWorld::FindContacts() {
    struct Nearby : btDbvt::ICollide {
        std::vector<Entry*> Found;
        void Process(const btDbvtNode* leaf) override { Found.push_back(static_cast<Entry*>(leaf->data)); }
    };
    struct Touch : btCollisionWorld::ContactResultCallback {
        bool IsTouching = false;
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int, const btCollisionObjectWrapper*, int,
                                 int) override {
            // The library also reports points that are merely close; their distance is above 0.
            IsTouching |= point.getDistance() <= 0;
            return 0;
        }
    };

    Refresh();
    std::vector<Contact> contacts;
    for (Rigidbody* body : m_Bodies)
        for (Component* part : body->GetSceneObject().GetComponentsInChildren(Class<Collider>::Info())) {
            Collider& collider = *static_cast<Collider*>(part);
            // The children may include colliders that are disabled or that belong to a body of
            // their own further down.
            if (collider.m_Place < 0 || collider.Body() != body)
                continue;
            Entry& entry = *m_Entries[static_cast<std::size_t>(collider.m_Place)];
            if (!entry.Leaf)
                continue;
            Nearby nearby;
            m_Library->Tree.collideTV(m_Library->Tree.m_root, entry.Leaf->volume, nearby);
            for (Entry* other : nearby.Found) {
                // A pair needs at least one trigger. The second condition also drops the collider
                // itself, which the tree finds in its own bounds.
                if ((!collider.IsTrigger() && !other->Owner->IsTrigger()) || other->Owner->Body() == body)
                    continue;
                Touch touch;
                m_Library->Pairs.contactPairTest(&entry.Body, &other->Body, touch);
                if (touch.IsTouching)
                    contacts.push_back(
                        collider.Id() < other->Owner->Id() ? Contact{&collider, other->Owner} : Contact{other->Owner, &collider});
            }
        }
    std::ranges::sort(contacts);
    contacts.erase(std::unique(contacts.begin(), contacts.end()), contacts.end());  // two bodies find each other twice
    return contacts;
}

namespace {

template <class H> void Tell(Collider& collider, void (H::*kind)(Collider&), Collider& other) {
    // `other` is still asked whether it is destroyed after the first handler has run.
    const Keep<Collider> kept(&other);
    // Both receivers are found before any handler runs, so a handler that moves objects in the
    // hierarchy doesn't change who is told.
    SceneObject* const owner = &collider.GetSceneObject();
    const Rigidbody* const body = collider.Body();
    SceneObject* const mover = body ? &body->GetSceneObject() : nullptr;
    if (mover)
        SendEvent(mover, kind, other);
    // A trigger on the body's own object has been told already.
    if (collider.IsTrigger() && owner != mover && !other.IsDestroyed())
        SendEvent(owner, kind, other);
}

template <class H> void TellBoth(const Ref<Collider>& first, const Ref<Collider>& second, void (H::*kind)(Collider&)) {
    // A handler may disable or destroy either collider.
    const auto areThere = [&] { return first && second && first->IsActiveAndEnabled() && second->IsActiveAndEnabled(); };
    if (areThere())
        Tell(*first, kind, *second);
    if (areThere())
        Tell(*second, kind, *first);
}

}  // namespace

void PhysicsWorld::TellTriggers() {
    // Old contacts without any body left still need their exit.
    if (m_Bodies.empty() && m_Contacts.empty())
        return;
    // m_Contacts gets the new list before any handler runs, so that Remove can strike out the
    // contacts of a disabled collider. The copies `now` and `before` stay whole for the loops.
    const std::vector<Contact> now = FindContacts(), before = std::exchange(m_Contacts, now);
    const auto isIn = [](const std::vector<Contact>& list, const Contact& contact) {
        return std::binary_search(list.begin(), list.end(), contact);
    };
    // Exits are told first. If a trigger touched A and B before and touches B and C now, A exits;
    // then B stays and C enters, in sorted order.
    for (const Contact& contact : before)
        if (!isIn(now, contact))
            TellBoth(contact.First, contact.Second, &TriggerExitHandler::OnTriggerExit);
    for (const Contact& contact : now) {
        if (!isIn(m_Contacts, contact))
            continue;  // a handler has disabled one of the colliders, and maybe enabled it again
        if (isIn(before, contact))
            TellBoth(contact.First, contact.Second, &TriggerStayHandler::OnTriggerStay);
        else
            TellBoth(contact.First, contact.Second, &TriggerEnterHandler::OnTriggerEnter);
    }
}
