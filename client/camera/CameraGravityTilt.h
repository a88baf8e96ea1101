#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Ref.h"

class Camera;
class GravityCameraCfg;

// Turns the main camera a little when the player tilts the phone. The camera swings back while the phone is held still, at whatever
// angle. Only for cameras with a GravityCameraCfg.
class CameraGravityTilt {
public:
    void OnCameraChange(const Camera& camera);
    void OnLateUpdate();
    Quaternion GetGravityRotate() const;

private:
    Ref<GravityCameraCfg> m_Cfg;
    Quaternion m_GravityRotate;
    float m_SmoothAccX = 0, m_SmoothAccY = 0;  // in g
};
