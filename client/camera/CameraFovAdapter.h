#pragma once

class Camera;

// Fits the field of view of cameras with an AdjustCamFovCfg to the screen.
class CameraFovAdapter {
public:
    // Does it once for each camera.
    void OnCameraChange(Camera* camera);
    // Returns the factor for the tangent of half the vertical angle. On a screen that is wide enough, that is the last factor that was
    // needed on a narrower one, or 1.
    float CalcFovScale(float designWidth, float designHeight);

    static float ScreenAspect();  // its long side divided by its short one

private:
    float m_FovScale = 1;
};
