#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"

#include <optional>

// When the camera on its object stops being the main camera, puts that camera and its parent back to where they were when it became the
// main camera.
class ResetCameraTransform : public Behaviour {
public:
    void Save();
    void Reset();  // restores what Save has stored last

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
