#pragma once

#include "client/camera/paths/HeadLookCameraConfig.h"
#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/tween/Tween.h"

#include <memory>
#include <utility>
#include <vector>

class Camera;
class CameraModule;
class HeadLookCameraConfigObj;
class Transform;

// Follows somebody with the main camera, by way of the CameraModule. The camera stays on a path that moves along with him and on which
// the player zooms, or it looks at something that he has tapped. From one view to another it glides.
//
// Its object has a HeadLookCameraConfigObj, too: the path, and the view of the player.
//
//     Object "Town" {
//         HeadLookCamera {IsUseCameraBlock = true},  -- colliders with the tag "Block_01" never come between
//         HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 10, m_CameraLookOffset = {0, 1, 0}}},
//     },
//
// It stands still until CameraAniState has taken the camera back once.
class HeadLookCamera final : public Behaviour {
public:
    // How far away the player has zoomed, in percent of the path. It counts for all scenes.
    static inline float Patch_DistancePect = 0;
    // While this exists, a map has a zoom of its own, which begins with that of its camera. Afterwards, the former zoom is back,
    // whichever of several maps ends first.
    class OwnZoom {
    public:
        OwnZoom() : m_Before(std::exchange(Patch_DistancePect, 0.0f)), m_Older(std::exchange(s_Latest, this)) {}
        OwnZoom(const OwnZoom&) = delete;
        OwnZoom& operator=(const OwnZoom&) = delete;
        ~OwnZoom();

    private:
        static inline OwnZoom* s_Latest = nullptr;

        float m_Before;
        OwnZoom* m_Older;
    };

    // Sets whom to follow, and the view: null is the player's own. With isArea, the camera stays on its path. Any other view gives it
    // an angle and a distance to the target.
    void SetTarget(Transform* target, std::shared_ptr<HeadLookCameraConfig> config, bool isArea);
    // The player's own view of somebody, to which the camera glides from where it is.
    void GlideTo(Transform* target);
    // True leaves the camera to an animation. False takes it back: then it glides from where the animation has left it, or with
    // `immediately` from where this had it before. With ChangeCameraImmediately, too, it jumps within this call.
    void CameraAniState(bool isAniPlaying, bool immediately);
    void ChangeCameraDistanceByOffset(float offset);  // how far a finger has moved, in pixels; above 0 zooms out

    const HeadLookCameraConfig* NowConfig() const { return m_NowConfig.get(); }  // maybe between two views; null before the first target

    // How soon the camera follows: the part of the way in a second. Rises for a second after it was taken back.
    float tempCameraChangeSpeed = 0;
    bool ChangeCameraImmediately = false;  // the next step on the path is a jump

    // Returns a point on a chain of cubic curves that share their ends, for t from 0 to 1. Throws for less than four points.
    static Vector3 getPoint(const std::vector<Vector3>& points, float t);

    void OnCreated() override;
    void OnFrame() override;

private:
    static const Class<HeadLookCamera> s_Class;

    CameraModule* GetCameraModule();
    void UpdateCamera(float seconds, bool force);
    void BeginAnew(CameraModule& hub);
    void BlendConfig(float part);
    Vector3 PlaceOnPath(const Vector3& lookAt, float part);
    Vector3 PlaceAroundTarget(float part) const;
    bool IsBlocked(const Vector3& lookDirection, Vector3& place) const;
    void StartResume(const Vector3& place);
    void OnTempSpeedTweenDone() { m_UseTempSpeed = false; }

    float m_DistancePect_Init = 50;
    float m_ZoomScale = 0.02f;
    bool IsUseCameraBlock = false;

    Ref<Camera> m_Camera;  // that it led last
    Ref<Transform> m_Target;
    Ref<HeadLookCameraConfigObj> m_ConfigObj;
    std::vector<Vector3> m_OwnPath;  // for views without one
    std::shared_ptr<CameraModule> m_CameraModule;
    std::shared_ptr<HeadLookCameraConfig> m_TargetConfig;
    std::unique_ptr<HeadLookCameraConfig> m_NowConfig;
    HeadLookCameraType m_CameraType = HeadLookCameraType::None;
    bool m_ResetNowConfig = true;  // the next view comes at once
    Vector3 m_SmoothedPos;         // the last position, regardless of obstacles
    bool m_IsBackFromPoint = false;
    Vector3 m_CurveOffset;         // from the path to where the camera was when it came back to it; fades

    // After an animation.
    bool m_ResumePending = false;
    Vector3 m_ResumeStartPos, m_ResumeOffset;
    bool m_UseTempSpeed = true;
    Tween::Handle m_SpeedTween;
};
