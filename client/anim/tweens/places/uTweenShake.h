#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/math/Vector.h"

#include <optional>

class Transform;

// What is shaken.
enum class eShake : int { Position, Rotation, Scale };

// Shakes its object: at full strength in the beginning, then less and less until it is as before. "As before" is how the first
// shake found it, for all that follow.
//
// A shaken rectangle gets its local position as its anchored one. These are the same only where the anchors lie on the
// parent's pivot, so shake what is centred, or put something centred in between.
class uTweenShake : public uTweener {
public:
    enum class Space : int { World = 0, Local = 1 };

    Vector3 limit;  // how far it goes at most, each axis by itself
    Space space = Space::Local;
    eShake shakeType = eShake::Position;

    static uTweenShake* Begin(SceneObject& object, const Vector3& limit, float duration, float delay);
    void SetShakeType(eShake type) { shakeType = type; }

    Transform* Target();

    // How far it is from its place now. Setting it shows at once.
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
