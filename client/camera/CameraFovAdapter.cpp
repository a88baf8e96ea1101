/*
 * Widens a camera's vertical angle on screens narrower than its design, and marks its
 * AdjustCamFovCfg so that a second call doesn't widen it again.
 */
#include "client/camera/CameraFovAdapter.h"

#include "client/camera/AdjustCamFovCfg.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>

void CameraFovAdapter::OnCameraChange(Camera* camera) {
    if (!camera) {
        Log::Error("_kCamera == null");
        return;
    }
    auto* const design = camera->GetSceneObject().GetComponent<AdjustCamFovCfg>();
    if (!design || design->IsAdjust)
        return;
    // The visible height grows with the tangent of half the angle, not with the angle, so the
    // factor is applied to the tangent.
    const float halfTangent = std::tan(camera->FieldOfView() * 0.5f * Math::DegreesToRadians);
    const float scale = CalcFovScale(design->DefaultWidth, design->DefaultHeight);
    camera->SetFieldOfView(std::atan(halfTangent * scale) * Math::RadiansToDegrees * 2);
    design->IsAdjust = true;
}

float CameraFovAdapter::CalcFovScale(float designWidth, float designHeight) {
    const float designAspect = designWidth / designHeight, screenAspect = ScreenAspect();
    if (designAspect > screenAspect)
        m_FovScale = designAspect / screenAspect;
    return m_FovScale;
}

// Turning the screen makes no difference: 750 x 1334 and 1334 x 750 both give about 1.78.
float CameraFovAdapter::ScreenAspect() {
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
    return aspect < 1 ? 1 / aspect : aspect;
}
