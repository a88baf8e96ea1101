#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

#include <cstdint>

// Where an object stands: position, rotation and scale below its parent. Every object has exactly one, from its first
// moment; RectTransform takes its place on user-interface elements.
class Transform : public Component {
public:
    const Vector3& LocalPosition() const noexcept { return m_Position; }
    const Quaternion& LocalRotation() const noexcept { return m_Rotation; }
    const Vector3& LocalScale() const noexcept { return m_Scale; }
    Vector3 LocalEulerAngles() const noexcept;
    void SetLocalPosition(const Vector3& position) noexcept {
        m_Position = position;
        PlacementChanged();
    }
    void SetLocalRotation(const Quaternion& rotation) noexcept;
    void SetLocalScale(const Vector3& scale) noexcept;
    void SetLocalEulerAngles(const Vector3& degrees) noexcept;

    Vector3 Position() const noexcept {
        const Matrix& matrix = LocalToWorld();
        return {matrix.m[12], matrix.m[13], matrix.m[14]};
    }
    Quaternion Rotation() const noexcept;
    Vector3 EulerAngles() const noexcept;
    Vector3 WorldScale() const noexcept;  // the product over the parents, each axis by itself
    void SetPosition(const Vector3& position) noexcept;
    void SetRotation(const Quaternion& rotation) noexcept;
    void SetEulerAngles(const Vector3& degrees) noexcept;

    Vector3 Forward() const noexcept;
    Vector3 Right() const noexcept;
    Vector3 Up() const noexcept;
    void SetForward(const Vector3& direction) noexcept;

    void Translate(const Vector3& along) noexcept;      // along its own axes
    void Rotate(const Vector3& eulerDegrees) noexcept;  // about its own axes
    void RotateAround(const Vector3& point, const Vector3& axis, float degrees) noexcept;
    void LookAt(const Vector3& target, const Vector3& up = {0, 1, 0});

    // Local to world and back: a point takes part in everything, a vector in rotation and scale, a direction in
    // rotation only.
    Vector3 TransformPoint(const Vector3& point) const noexcept;
    Vector3 TransformVector(const Vector3& vector) const noexcept;
    Vector3 TransformDirection(const Vector3& direction) const noexcept;
    Vector3 InverseTransformPoint(const Vector3& point) const noexcept;
    Vector3 InverseTransformVector(const Vector3& vector) const noexcept;
    Vector3 InverseTransformDirection(const Vector3& direction) const noexcept;
    const Matrix& LocalToWorld() const {
        if (m_CheckedAt != s_Moves)
            Refresh();
        return m_LocalToWorld;
    }
    Matrix WorldToLocal() const;

    // The tree. The same as on the object, for callers that hold the transform.
    Transform* Parent() const;
    void SetParent(Transform* parent, bool keepWorldPlacement = true);
    int ChildCount() const;
    Transform* Child(int index) const;
    Transform* Root() const;

    // For caches of anything computed from placements: nothing has moved while LatestMove returns the same number, and
    // this object hasn't while MovedAt does.
    static std::uint64_t LatestMove() { return s_Moves; }
    std::uint64_t MovedAt() const {
        LocalToWorld();
        return m_ComputedAt;
    }

    // True at first, and again as soon as the placement of this object or one above it is set. Stays true until
    // somebody sets it to false.
    bool HasChanged() const noexcept;
    void SetHasChanged(bool changed) noexcept;

protected:
    // Its own position, rotation or scale was set.
    virtual void OnPlacementChanged() {}
    // It stands below another parent, or has another place among its siblings. The default tells its children.
    virtual void OnMovedInTree();
    // It came to its parent, is about to leave it, or was switched on or off there.
    virtual void OnCameOrWent() {}
    // This transform has replaced the object's plain Transform, and has its values.
    virtual void OnReplaced() {}

private:
    friend class Lifecycle;
    friend class SceneObject;

    struct WorldPlacement {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale;
    };

    static const Class<Transform> s_Class;

    WorldPlacement GetWorldPlacement() const { return {Position(), Rotation(), WorldScale()}; }
    void SetWorldPlacement(const WorldPlacement& placement);
    void CheckStoredPlacement();
    void PlacementChanged() {
        m_SetAt = ++s_Moves;
        if (m_IsDerived)
            OnPlacementChanged();
    }
    void Refresh() const;

    Transform* m_Above = nullptr;  // the transform of the object's parent
    Vector3 m_Position;
    Quaternion m_Rotation;
    Vector3 m_Scale{1, 1, 1};
    bool m_IsDerived = false;  // only derived classes get OnPlacementChanged: plain ones are set too often for an empty virtual call
    // Times, counted in placements set so far by all transforms. Setting a placement doesn't touch the objects below
    // it: whoever reads a matrix looks upwards for a newer time.
    static std::uint64_t s_Moves;
    std::uint64_t m_SetAt = 1;                // the own placement was set
    std::uint64_t m_ReadAt = 0;               // the changed flag was lowered
    mutable std::uint64_t m_CheckedAt = 0;    // the matrix was found to be right
    mutable std::uint64_t m_ComputedAt = 0;   // the matrix was computed
    mutable Matrix m_LocalToWorld;
};
