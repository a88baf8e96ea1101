#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"

#include <optional>

// A camera with this one stands again where it stood, once another one has become the main camera. So does the object that it
// stands below.
class ResetCameraTransform : public Behaviour {
public:
    void Save();
    void Reset();  // to what was saved last

private:
    static const Class<ResetCameraTransform> s_Class;

    struct Placement {
        explicit Placement(Transform& transform);
        void Restore() const;

        Ref<Transform> Of;
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale;
    };

    std::optional<Placement> m_Own, m_Parent;
};
