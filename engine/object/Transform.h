#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

#include <cstdint>

// Where an object stands: position, rotation and scale relative to its parent. Every object has exactly one, from its
// first moment; RectTransform takes its place on user-interface elements.
class Transform : public Component {
public:
    const Vector3& LocalPosition() const noexcept { return m_Position; }     // relative to the parent
    const Quaternion& LocalRotation() const noexcept { return m_Rotation; }  // relative to the parent
    const Vector3& LocalScale() const noexcept { return m_Scale; }           // relative to the parent
    Vector3 LocalEulerAngles() const noexcept;                               // the LocalRotation as angles about x, y and z, in degrees
    void SetLocalPosition(const Vector3& position) noexcept {
        m_Position = position;
        PlacementChanged();
    }
    void SetLocalRotation(const Quaternion& rotation) noexcept;
    void SetLocalScale(const Vector3& scale) noexcept;
    void SetLocalEulerAngles(const Vector3& degrees) noexcept;

    Vector3 Position() const noexcept {  // in world space
        const Matrix& matrix = LocalToWorld();
        return {matrix.m[12], matrix.m[13], matrix.m[14]};
    }
    Quaternion Rotation() const noexcept;  // in world space
    Vector3 EulerAngles() const noexcept;  // the Rotation as angles about x, y and z, in degrees
    Vector3 WorldScale() const noexcept;   // the local scales of the object and its ancestors, multiplied for each axis
    void SetPosition(const Vector3& position) noexcept;
    void SetRotation(const Quaternion& rotation) noexcept;
    void SetEulerAngles(const Vector3& degrees) noexcept;

    // The direction of the object's z axis in world space. Setting it turns the object.
    Vector3 Forward() const noexcept;
    Vector3 Right() const noexcept;  // the direction of the object's x axis in world space
    Vector3 Up() const noexcept;     // the direction of the object's y axis in world space
    void SetForward(const Vector3& direction) noexcept;

    void Translate(const Vector3& along) noexcept;      // along its own axes
    void Rotate(const Vector3& eulerDegrees) noexcept;  // about its own axes
    // Turns the object about an axis through a point of the world, so that it also moves.
    void RotateAround(const Vector3& point, const Vector3& axis, float degrees) noexcept;
    void LookAt(const Vector3& target, const Vector3& up = {0, 1, 0});  // turns the object's z axis to a point of the world

    Vector3 TransformPoint(const Vector3& point) const noexcept;                 // from local to world space
    Vector3 TransformVector(const Vector3& vector) const noexcept;               // to world space: only scaled and rotated
    Vector3 TransformDirection(const Vector3& direction) const noexcept;         // to world space: only rotated
    Vector3 InverseTransformPoint(const Vector3& point) const noexcept;          // from world to local space
    Vector3 InverseTransformVector(const Vector3& vector) const noexcept;        // to local space: only scaled and rotated
    Vector3 InverseTransformDirection(const Vector3& direction) const noexcept;  // to local space: only rotated
    const Matrix& LocalToWorld() const {
        if (m_CheckedAt != s_Moves)
            Refresh();
        return m_LocalToWorld;
    }
    Matrix WorldToLocal() const;

    // --- The tree, with the same functions as SceneObject ---
    Transform* Parent() const;
    // Makes the object a root if the parent is nothing. The object stays where it is in the world; if `keepWorldPlacement` is
    // false, it keeps its place relative to its parent instead.
    void SetParent(Transform* parent, bool keepWorldPlacement = true);
    int ChildCount() const;             // inactive children count, too
    Transform* Child(int index) const;  // the first child has the index 0. Nothing when there is none with this index
    Transform* Root() const;            // the topmost ancestor; of a root, itself

    // For caches of anything computed from placements: nothing has moved while LatestMove returns the same number, and
    // this object hasn't while MovedAt does.
    static std::uint64_t LatestMove() { return s_Moves; }
    std::uint64_t MovedAt() const {
        LocalToWorld();
        return m_ComputedAt;
    }

    // True at first, and again as soon as the placement of this object or an ancestor is set. Stays true until it is set to false.
    bool HasChanged() const noexcept;
    void SetHasChanged(bool changed) noexcept;

protected:
    // Called when the transform's own position, rotation or scale was set, also for a new parent.
    virtual void OnPlacementChanged() {}
    // Called when SetParent or SetSiblingIndex has moved the object in the tree. The default calls it for all children, too.
    virtual void OnMovedInTree();
    // Called when the object was created as a copy, became active or inactive, or is about to leave its parent or to be
    // destroyed. Only the topmost object that this happens to gets the call. When it has its new parent, OnMovedInTree is called.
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
    // Counts how often any transform's placement was set. The four members below are values of this counter, used as times: so setting
    // a placement needn't touch the object's descendants. Reading a matrix compares its time with those of the ancestors instead.
    static std::uint64_t s_Moves;
    std::uint64_t m_SetAt = 1;                // the own placement was set
    std::uint64_t m_ReadAt = 0;               // HasChanged was set to false
    mutable std::uint64_t m_CheckedAt = 0;    // the matrix was found to be up to date
    mutable std::uint64_t m_ComputedAt = 0;   // the matrix was computed
    mutable Matrix m_LocalToWorld;
};
