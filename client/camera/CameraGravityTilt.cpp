/*
 * Compares the phone's acceleration with a smoothed copy that trails behind it, and turns the
 * difference into a small rotation.
 */
#include "client/camera/CameraGravityTilt.h"

#include "client/camera/GravityCameraCfg.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

// Starting from the present reading keeps a new camera from swinging at once.
void CameraGravityTilt::OnCameraChange(const Camera& camera) {
    m_Cfg = camera.GetSceneObject().GetComponent<GravityCameraCfg>();
    const Vector3 acceleration = Input::Acceleration();
    m_SmoothAccX = acceleration.x;
    m_SmoothAccY = acceleration.y;
}

void CameraGravityTilt::OnLateUpdate() {
    if (!m_Cfg)
        return;
    const Vector3 acceleration = Input::Acceleration();
    const float changeX = acceleration.x - m_SmoothAccX, changeY = acceleration.y - m_SmoothAccY;
    // At 0.02 s and a speed of 5 the share is 0.1; the clamp keeps a long frame from overshooting.
    const float share = Math::Clamp01(Clock::DeltaTime() * m_Cfg->SmoothRotateSpeed);
    m_SmoothAccX += changeX * share;
    m_SmoothAccY += changeY * share;
    const Quaternion target = Quaternion::Euler(changeY * m_Cfg->XSpeed, -changeX * m_Cfg->YSpeed, 0);
    m_GravityRotate = Lerp(m_GravityRotate, target, share);
}

Quaternion CameraGravityTilt::GetGravityRotate() const { return m_Cfg ? m_GravityRotate : Quaternion::Identity; }
