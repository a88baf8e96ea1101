#pragma once

class Camera;

// Fits the field of view of cameras with an AdjustCamFovCfg to the screen.
class CameraFovAdapter {
public:
    // Call for a new main camera. Fits it, unless that was done before.
    void OnCameraChange(Camera* camera);
    // Returns the factor for the tangent of half the vertical angle. For a design that isn't wider than the screen, that is the
    // factor of the last design that was wider, or 1.
    float CalcFovScale(float designWidth, float designHeight);

    static float ScreenAspect();  // its long side divided by its short one

private:
    float m_FovScale = 1;
};
