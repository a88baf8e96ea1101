#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/math/Vector.h"

#include <optional>

class Transform;

// What is shaken.
enum class eShake : int { Position, Rotation, Scale };

// Shakes its object: at full strength in the beginning, then less and less until the object is as it was before the
// first shake. Later shakes end there, too, even if the object was moved in between.
//
// A rectangle whose position is shaken gets its local position as its anchored one, or with Space.World its world position. Local and
// anchored position are the same only where the anchors lie on the parent's pivot. So if a rectangle's anchors aren't centred, put it
// into one whose anchors are, and shake that one.
class uTweenShake : public uTweener {
public:
    enum class Space : int { World = 0, Local = 1 };

    Vector3 limit;               // the most that the shake adds to or subtracts from each axis; degrees for a rotation
    Space space = Space::Local;  // for a position or rotation: whether it is shaken relative to the parent or in the world
    eShake shakeType = eShake::Position;

    static uTweenShake* Begin(SceneObject& object, const Vector3& limit, float duration, float delay);
    void SetShakeType(eShake type) { shakeType = type; }

    Transform* Target();  // the Transform of the tween's object

    // What the shake adds to the object's position, rotation or scale now. Setting it changes the object at once.
    const Vector3& Value() const { return m_Offset; }
    void SetValue(const Vector3& offset);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenShake> s_Class;

    struct Placement {
        Vector3 LocalPosition, Position, LocalScale, LocalEulerAngles, EulerAngles;
    };
    const Placement& Origin();
    void ShakePosition();

    std::optional<Placement> m_Origin;
    Vector3 m_Offset;
};
