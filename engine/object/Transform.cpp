/*
 * Turns local positions, rotations and scales into world placements and back, and describes the
 * transform to scripts. World matrices are computed only on demand: Refresh compares stamps taken
 * from the shared counter s_Moves and recomputes what is out of date, parents first. World
 * rotation and scale don't use the matrix but are gathered by climbing through m_Above. Setters
 * for world values convert them to the parent's space and hand them to the local setters.
 */
#include "engine/object/Transform.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ErrorHints.h"

#include <cstring>

namespace {

// A rotation as it looks from outside of a parent with this scale. Turns about an axis change their direction if
// exactly one of the other two axes is mirrored (has a negative scale).
Quaternion Mirrored(const Quaternion& rotation, const Vector3& scale) {
    // With a scale of (-1, 1, 1), turns about x stay and those about y and z are reversed. With
    // three negative axes, nothing changes. Only signs are flipped, so a second call with the same
    // scale gives the first rotation back.
    const bool x = scale.x < 0, y = scale.y < 0, z = scale.z < 0;
    return {y != z ? -rotation.x : rotation.x, x != z ? -rotation.y : rotation.y, x != y ? -rotation.z : rotation.z, rotation.w};
}

// A scale of 0 can't be inverted: the result is 0 there.
Vector3 DividedBy(const Vector3& v, const Vector3& scale) {
    // (6, 4, 5) divided by (2, 0, 1) gives (3, 0, 5).
    return {scale.x == 0 ? 0 : v.x / scale.x, scale.y == 0 ? 0 : v.y / scale.y, scale.z == 0 ? 0 : v.z / scale.z};
}

// A column of a matrix, in one register.
using Column = float __attribute__((vector_size(16)));

// A matrix holds its columns one after the other, four floats each: column 3 is floats 12 to 15.
Column Load(const Matrix& matrix, int column) {
    Column values;
    std::memcpy(&values, matrix.m + column * 4, sizeof values);
    return values;
}

// parent * Matrix::Placement(position, rotation, scale), without all that is multiplied by 0 and 1.
void Place(const Matrix* parent, const Vector3& position, const Quaternion& q, const Vector3& scale, Matrix& result) {
    if (!parent) {
        result = Matrix::Placement(position, q, scale);
        return;
    }
    const Column x = Load(*parent, 0), y = Load(*parent, 1), z = Load(*parent, 2);
    // These are the terms of the rotation matrix of q, which must have length 1. For a quarter
    // turn about z, q.z and q.w are about 0.707, so zz and wz are 1: the first result column is
    // then the parent's y column times scale.x.
    const float x2 = q.x + q.x, y2 = q.y + q.y, z2 = q.z + q.z;
    const float xx = q.x * x2, yy = q.y * y2, zz = q.z * z2, xy = q.x * y2, xz = q.x * z2, yz = q.y * z2;
    const float wx = q.w * x2, wy = q.w * y2, wz = q.w * z2;
    const Column columns[] = {
        (x * (1 - (yy + zz)) + y * (xy + wz) + z * (xz - wy)) * scale.x,
        (x * (xy - wz) + y * (1 - (xx + zz)) + z * (yz + wx)) * scale.y,
        (x * (xz + wy) + y * (yz - wx) + z * (1 - (xx + yy))) * scale.z,
        x * position.x + y * position.y + z * position.z + Load(*parent, 3),
    };
    std::memcpy(result.m, columns, sizeof result.m);
}

}  // namespace

// One counter serves all transforms, so stamps of different objects can be compared: the greater
// one is the later one.
constinit std::uint64_t Transform::s_Moves = 1;

// Content files may have rotations whose length isn't 1.
void Transform::CheckStoredPlacement() {
    m_Rotation = m_Rotation.Normalized();
    // The new stamp makes Refresh compute this matrix again, and then those below it.
    m_SetAt = ++s_Moves;
}

void Transform::OnMovedInTree() {
    for (int i = 0; i < ChildCount(); ++i)
        Child(i)->OnMovedInTree();
}

// Suppose s_Moves is 7, the parent was set at 7, and both matrices were computed at 5. The parent
// is refreshed first and gets m_ComputedAt 7. That is above the child's 5, so the child is
// computed again, too, although its own values are unchanged.
void Transform::Refresh() const {
    if (m_Above && m_Above->m_CheckedAt != s_Moves)
        m_Above->Refresh();
    // The stamps don't show that m_Above now points to another transform, whose matrix may be
    // older than this one. Code that changes m_Above must therefore also renew m_SetAt.
    if (m_SetAt > m_ComputedAt || (m_Above && m_Above->m_ComputedAt > m_ComputedAt)) {
        Place(m_Above ? &m_Above->m_LocalToWorld : nullptr, m_Position, m_Rotation, m_Scale, m_LocalToWorld);
        m_ComputedAt = s_Moves;
    }
    // Set even when nothing was computed: until the next move, other children of this transform
    // needn't climb past it again.
    m_CheckedAt = s_Moves;
}

Matrix Transform::WorldToLocal() const { return LocalToWorld().Inverse(); }

void Transform::SetLocalRotation(const Quaternion& rotation) noexcept {
    // Place and the inverse conversions rely on a length of 1.
    m_Rotation = rotation.Normalized();
    PlacementChanged();
}

void Transform::SetLocalScale(const Vector3& scale) noexcept {
    m_Scale = scale;
    PlacementChanged();
}

Vector3 Transform::LocalEulerAngles() const noexcept { return m_Rotation.EulerAngles(); }

void Transform::SetLocalEulerAngles(const Vector3& degrees) noexcept { SetLocalRotation(Quaternion::Euler(degrees)); }

// Each step takes the rotation one level up: first mirrored by the scale of the transform above,
// then turned by its rotation.
Quaternion Transform::Rotation() const noexcept {
    Quaternion rotation = m_Rotation;
    for (const Transform* above = m_Above; above; above = above->m_Above)
        rotation = above->m_Rotation * Mirrored(rotation, above->m_Scale);
    return rotation;
}

Vector3 Transform::EulerAngles() const noexcept { return Rotation().EulerAngles(); }

// Multiplies the scales and leaves out the rotations between them. A child turned by 90 degrees
// about z below a scale of (2, 1, 1) still reports 2 for x, though it is its y axis that is
// stretched.
Vector3 Transform::WorldScale() const noexcept {
    Vector3 scale = m_Scale;
    for (const Transform* above = m_Above; above; above = above->m_Above)
        scale = Scale(scale, above->m_Scale);
    return scale;
}

void Transform::SetPosition(const Vector3& position) noexcept {
    SetLocalPosition(m_Above ? m_Above->InverseTransformPoint(position) : position);
}

// The reverse of Rotation(). Mirrored undoes itself, and the signs of the parent's world scale
// combine the mirrorings of all levels above, so one call is enough.
void Transform::SetRotation(const Quaternion& rotation) noexcept {
    SetLocalRotation(m_Above ? Mirrored(m_Above->Rotation().Inverse() * rotation, m_Above->WorldScale()) : rotation);
}

void Transform::SetEulerAngles(const Vector3& degrees) noexcept { SetRotation(Quaternion::Euler(degrees)); }

// Each value is converted with the transforms above only, so the three calls don't depend on each
// other. A world scale of 6 below a parent's 3 gives a local 2; where the parent's is 0, the local
// scale becomes 0.
void Transform::SetWorldPlacement(const WorldPlacement& placement) {
    SetPosition(placement.Position);
    SetRotation(placement.Rotation);
    SetLocalScale(m_Above ? DividedBy(placement.Scale, m_Above->WorldScale()) : placement.Scale);
}

Vector3 Transform::Forward() const noexcept { return Rotation() * Vector3::Forward; }

Vector3 Transform::Right() const noexcept { return Rotation() * Vector3::Right; }

Vector3 Transform::Up() const noexcept { return Rotation() * Vector3::Up; }

void Transform::SetForward(const Vector3& direction) noexcept { SetRotation(Quaternion::Look(direction)); }

// The direction follows the object's rotation but not its scale: a length of 2 is 2 units in the
// world.
void Transform::Translate(const Vector3& along) noexcept { SetPosition(Position() + TransformDirection(along)); }

// Multiplied from the right, so the turn is about the object's own axes, not its parent's.
void Transform::Rotate(const Vector3& eulerDegrees) noexcept { SetLocalRotation(m_Rotation * Quaternion::Euler(eulerDegrees)); }

// Moves the object on a circle and turns it by the same angle. Half a turn about y around (1, 0,
// 0) takes it from (3, 0, 0) to (-1, 0, 0).
void Transform::RotateAround(const Vector3& point, const Vector3& axis, float degrees) noexcept {
    const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    SetPosition(point + turn * (Position() - point));
    SetRotation(turn * Rotation());
}

void Transform::LookAt(const Vector3& target, const Vector3& up) {
    const Vector3 direction = target - Position();
    // A target at the object's own position gives no direction, so the rotation stays as it is.
    if (!(direction == Vector3::Zero))
        SetRotation(Quaternion::Look(direction, up));
}

Vector3 Transform::TransformPoint(const Vector3& point) const noexcept { return LocalToWorld().Point(point); }

Vector3 Transform::TransformVector(const Vector3& vector) const noexcept { return LocalToWorld().Vector(vector); }

Vector3 Transform::TransformDirection(const Vector3& direction) const noexcept { return Rotation() * direction; }

// Step by step and not by the inverse matrix, which does not exist when one axis is scaled to 0.
Vector3 Transform::InverseTransformPoint(const Vector3& point) const noexcept {
    // Recursion brings the point into the parent's space first; then position, rotation and scale
    // are undone in this order. For a root at (10, 0, 0) with scale 2 and no rotation, (14, 0, 0)
    // becomes (2, 0, 0).
    const Vector3 inParent = m_Above ? m_Above->InverseTransformPoint(point) : point;
    return DividedBy(m_Rotation.Inverse() * (inParent - m_Position), m_Scale);
}

Vector3 Transform::InverseTransformVector(const Vector3& vector) const noexcept {
    const Vector3 inParent = m_Above ? m_Above->InverseTransformVector(vector) : vector;
    // No position is subtracted, as a vector has a direction and a length but no place.
    return DividedBy(m_Rotation.Inverse() * inParent, m_Scale);
}

Vector3 Transform::InverseTransformDirection(const Vector3& direction) const noexcept { return Rotation().Inverse() * direction; }

Transform* Transform::Parent() const { return m_Above; }

void Transform::SetParent(Transform* parent, bool keepWorldPlacement) {
    // Goes through the scene object, which makes the checks and changes m_Above together with the
    // rows of siblings.
    GetSceneObject().SetParent(parent ? &parent->GetSceneObject() : nullptr, keepWorldPlacement);
}

int Transform::ChildCount() const { return HasSceneObject() ? GetSceneObject().ChildCount() : 0; }

Transform* Transform::Child(int index) const {
    SceneObject* const child = HasSceneObject() ? GetSceneObject().Child(index) : nullptr;
    return child ? &child->GetTransform() : nullptr;
}

Transform* Transform::Root() const {
    const Transform* transform = this;
    while (transform->m_Above)
        transform = transform->m_Above;
    return const_cast<Transform*>(transform);
}

// A change to any transform above counts as well, since it moves this one too. Asking doesn't
// reset the answer; SetHasChanged(false) does.
bool Transform::HasChanged() const noexcept {
    for (const Transform* transform = this; transform; transform = transform->m_Above)
        if (transform->m_SetAt > m_ReadAt)
            return true;
    return false;
}

// False stores the present counter, so only later changes count. True stores 0, which is below
// every stamp taken from the counter.
void Transform::SetHasChanged(bool changed) noexcept { m_ReadAt = changed ? 0 : s_Moves; }

const Class<Transform> Transform::s_Class("Transform", [](Builder<Transform>& c) {
    c.Base<Component>();
    c.OnlyOne();
    // The setters are given along with the members because they do more than store: they normalize
    // rotations and report the change.
    c.Field("LocalPosition", &Transform::m_Position, &Transform::SetLocalPosition);
    c.Field("LocalRotation", &Transform::m_Rotation, &Transform::SetLocalRotation);
    c.Field("LocalScale", &Transform::m_Scale, &Transform::SetLocalScale);
    c.AfterRead<&Transform::CheckStoredPlacement>();

    c.Property("LocalEulerAngles", &Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles);
    c.Property("Position", &Transform::Position, &Transform::SetPosition);
    c.Property("Rotation", &Transform::Rotation, &Transform::SetRotation);
    c.Property("EulerAngles", &Transform::EulerAngles, &Transform::SetEulerAngles);
    c.Property("WorldScale", &Transform::WorldScale);
    c.Property("Forward", &Transform::Forward, &Transform::SetForward);
    c.Property("Right", &Transform::Right);
    c.Property("Up", &Transform::Up);
    c.Property("HasChanged", &Transform::HasChanged, &Transform::SetHasChanged);

    c.Function("Translate", &Transform::Translate);
    c.Function("Rotate", &Transform::Rotate);
    c.Function("RotateAround", &Transform::RotateAround);
    c.Function("LookAt", &Transform::LookAt, Defaults(Vector3::Up));
    c.Function("TransformPoint", &Transform::TransformPoint);
    c.Function("TransformVector", &Transform::TransformVector);
    c.Function("TransformDirection", &Transform::TransformDirection);
    c.Function("InverseTransformPoint", &Transform::InverseTransformPoint);
    c.Function("InverseTransformVector", &Transform::InverseTransformVector);
    c.Function("InverseTransformDirection", &Transform::InverseTransformDirection);

    // Nothing for a root. A new parent leaves the object where it is in the world.
    c.Property("Parent", &Transform::Parent, [](Transform& self, Transform* parent) { self.SetParent(parent); });
    // The default keeps the world placement, as setting Parent does.
    c.Function("SetParent", &Transform::SetParent, Defaults(true));
    c.Property("Root", &Transform::Root);
    c.Property("ChildCount", &Transform::ChildCount);
    c.Function("Child", &Transform::Child);
    // Returns the child with this name, or what is at a path such as "Arm/Hand", active or not. Nothing when there is none.
    c.Function("Find", [](Transform& self, std::string_view path) -> Transform* {
        if (SceneObject* const found = self.GetSceneObject().FindChild(path))
            return &found->GetTransform();
        // A missing child is no failure: the script gets nothing, and ErrorHints is told what was
        // looked for.
        ErrorHints::NotFound("\"" + self.Name() + "\" has nothing called \"" + std::string(path) + "\".");
        return nullptr;
    });
    // The object's place among its siblings, from 0. On a canvas, later siblings cover earlier ones.
    c.Property(
        "SiblingIndex", [](Transform& self) { return self.GetSceneObject().SiblingIndex(); },
        [](Transform& self, int index) { self.GetSceneObject().SetSiblingIndex(index); });
    // Makes the object its parent's first child: on a canvas, its siblings then cover it.
    c.Function("SetAsFirstSibling", [](Transform& self) { self.GetSceneObject().SetAsFirstSibling(); });
    // Makes the object its parent's last child: on a canvas, it then covers its siblings.
    c.Function("SetAsLastSibling", [](Transform& self) { self.GetSceneObject().SetAsLastSibling(); });
});
