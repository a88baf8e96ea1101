#pragma once

#include "client/scenes/maps/MapCameraCtrl.h"
#include "engine/object/Behaviour.h"

// A map that fingers drag, between two corners:
//
//     Object "Map" {
//         HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 55, m_DistancePectMin = 0, m_ChangeSpeed = 10}},
//         GenericMapSceneCtrl {
//             CameraCtrl = {_camFollow = "Map", _headLookObj = "Map"}, _PointLB = "South-west", _PointRT = "North-east",
//         },
//         Object "CurveRoot" {
//             BezierCurve {points = {"Near", "Far"}},
//             Object "Near" {LocalPosition = {0, 0, -15}, BezierPoint {_curve = "CurveRoot"}},
//             Object "Far" {LocalPosition = {0, 0, -25}, BezierPoint {_curve = "CurveRoot"}},
//         },
//     },
//
// The map stands still until a script calls CameraFollowTarget of its CameraCtrl. Then the camera looks from the near end of its path.
class GenericMapSceneCtrl final : public Behaviour {
public:
    // Sets the functions that are called at taps and drags: OnTapAction and OnPanAction of MapCameraCtrl.
    void SetRayActions(const Callback<void(SceneObject*)>& tap, const Callback<void(float, float)>& pan);

    void OnEnabled() override { m_CameraCtrl->Begin(); }
    void OnStarted() override;
    void OnDisabled() override { m_CameraCtrl->End(); }

private:
    static const Class<GenericMapSceneCtrl> s_Class;

    void SetCameraCtrl(std::shared_ptr<MapCameraCtrl> camera);
    void TakeStoredSettings() { static_cast<MapCameraSettings&>(*m_CameraCtrl) = m_StoredSettings; }
    void StoreSettings() { m_StoredSettings = *m_CameraCtrl; }

    // Shared with scripts. Never null.
    std::shared_ptr<MapCameraCtrl> m_CameraCtrl = std::make_shared<MapCameraCtrl>();
    MapCameraSettings m_StoredSettings;
    Ref<Transform> ModelRoot;
    Ref<Transform> m_PointLB, m_PointRT;
};
