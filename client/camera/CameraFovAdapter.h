#pragma once

class Camera;

// Fits the field of view of cameras with an AdjustCamFovCfg to the screen.
class CameraFovAdapter {
public:
    // Does it once for each camera.
    void OnCameraChange(Camera* camera);
    // By how much the tangent of half the vertical angle has to grow. On a screen that is wide enough, the last factor that
    // was needed on a narrower one still holds.
    float CalcFovScale(float designWidth, float designHeight);

    static float ScreenAspect();  // its long side through its short one

private:
    float m_FovScale = 1;
};
