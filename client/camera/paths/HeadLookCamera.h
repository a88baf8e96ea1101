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

// Lets the main camera follow a target, such as the player's character, by way of the CameraModule. The camera stays on a path that moves
// along with the target and on which the player zooms, or it looks at something that the player has tapped. It glides from one view to
// another.
//
// Its object also needs a HeadLookCameraConfigObj, with the player's own view. The path is the BezierCurve of its child "CurveRoot";
// without one, the camera gets a path that leads 30 units away from the target.
//
//     Object "Town" {
//         HeadLookCamera {IsUseCameraBlock = true},  -- moves in front of colliders with the tag "Block_01" that hide the target
//         HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 10, m_CameraLookOffset = {0, 1, 0}}},
//     },
//
// The camera stands still until CameraAniState was called once with true and then with false. Scripts get this done by
// EnterTownWithNoAni of GameTownSceneControl, CameraFollowTarget of MapCameraCtrl, or Lua_CameraFollowTarget of
// IsleOfConquestSceneControl.
class HeadLookCamera final : public Behaviour {
public:
    // How far away the player has zoomed, in percent of the path. All scenes without an OwnZoom share this value.
    static inline float Patch_DistancePect = 0;
    // While this exists, a map has a zoom of its own. The zoom begins at 0; a HeadLookCamera that is created later sets it to the
    // camera's m_DistancePect_Init. The destructor restores the former zoom. Several maps may end in any order.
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

    // Sets whom to follow, and the view: null is the player's own. With that view or with isArea, the camera stays on its path. Any
    // other view gives it an angle and a distance to the target.
    void SetTarget(Transform* target, std::shared_ptr<HeadLookCameraConfig> config, bool isArea);
    // Lets the camera glide from where it is to the player's own view of the target.
    void GlideTo(Transform* target);
    // True leaves the camera to an animation. False takes it back: then the camera glides from where the animation has left it or,
    // with `immediately`, from where it was before the animation. With ChangeCameraImmediately, it jumps to its place on the path
    // instead; with both, within this call.
    void CameraAniState(bool isAniPlaying, bool immediately);
    void ChangeCameraDistanceByOffset(float offset);  // how far a finger has moved, in pixels; above 0 zooms out

    // The present view, which may be a blend of two; null before the first SetTarget.
    const HeadLookCameraConfig* NowConfig() const { return m_NowConfig.get(); }

    // How soon the camera follows: the part of the remaining way per second. Each frame sets this to the view's m_CameraSpeed, except
    // in the second after the camera was taken back from an animation: then this rises from 1 to 10.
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

    Ref<Camera> m_Camera;  // the main camera at the last update
    Ref<Transform> m_Target;
    Ref<HeadLookCameraConfigObj> m_ConfigObj;
    std::vector<Vector3> m_OwnPath;  // for views without CurvePoints
    std::shared_ptr<CameraModule> m_CameraModule;
    std::shared_ptr<HeadLookCameraConfig> m_TargetConfig;
    std::unique_ptr<HeadLookCameraConfig> m_NowConfig;
    HeadLookCameraType m_CameraType = HeadLookCameraType::None;
    bool m_ResetNowConfig = true;  // the next update takes over the view's values without a blend
    Vector3 m_SmoothedPos;         // where the last update wanted the camera, regardless of obstacles; the camera glides there
    bool m_IsBackFromPoint = false;
    Vector3 m_CurveOffset;         // from the path to where m_SmoothedPos was when the view changed back to the path; fades

    // After an animation.
    bool m_ResumePending = false;
    Vector3 m_ResumeStartPos, m_ResumeOffset;
    bool m_UseTempSpeed = true;
    Tween::Handle m_SpeedTween;
};
