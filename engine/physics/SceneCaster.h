#pragma once

#include "engine/events/RayCaster.h"

#include <cstdint>

// Belongs on the object of a Camera. Lets players touch the objects with a Collider that this camera shows on the screen.
class SceneCaster : public RayCaster {
public:
    // Which layers can be touched, of those that the camera shows.
    std::uint32_t LayerMask() const { return static_cast<std::uint32_t>(m_LayerMask); }
    void SetLayerMask(std::uint32_t layers) { m_LayerMask = static_cast<int>(layers); }

    Camera* EventCamera() const override;
    void Cast(Vector2 screenPoint, const Visitor& visitor) override;

private:
    static const Class<SceneCaster> s_Class;

    int m_LayerMask = -1;
};
