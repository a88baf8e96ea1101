#pragma once

#include "client/camera/paths/HeadLookCamera.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"
#include "engine/tween/Tween.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class FGPanRecognizer;
class FGTapRecognizer;
class HeadLookCameraConfigObj;
class SceneObject;
class Transform;

// The settings of a map's camera that content stores.
struct MapCameraSettings {
    std::uint32_t EventLayer = 0;  // a mask of the layers whose colliders can be tapped: by default, none
    float DragSpeed = 0.008f;      // how far the view moves for a pixel of a drag
    Vector3 m_PlayerLookPoint{0, 1, 0};
    Ref<HeadLookCameraConfigObj> m_HeadLookObj;
    Ref<HeadLookCamera> m_CamFollow;
    Ref<Transform> Target;
    Vector3 BoundsOffset;

private:
    static const Class<MapCameraSettings> s_Class;
};

// Lets fingers drag a map. The scene's HeadLookCamera follows somebody or something there, and a drag moves the point that it looks at,
// but not out of a rectangle on the ground. Without anybody to follow, the map stands still.
class MapCameraCtrl final : public MapCameraSettings, public std::enable_shared_from_this<MapCameraCtrl> {
public:
    // Between Begin and End, fingers move the map, and the camera has a zoom of its own for it. Each Begin needs an End
    // of its own. A GenericMapSceneCtrl calls both for its CameraCtrl.
    void Begin();
    void End();  // ends what Begin has begun

    void CameraFollowTarget(Transform* target);  // lets the camera glide to the target and follow it
    // Moves the point that the camera looks at by this offset, also out of the rectangle of InitSceneBound.
    void MoveCameraOffset(const Vector3& offset, float duration, const Tween::DoneHandler& onComplete) const;
    // Sets the rectangle within which fingers move the view: the smallest one around all these places (x and z of each), moved by
    // BoundsOffset.
    void InitSceneBound(const std::vector<float>& points);

    Callback<void(SceneObject*)> OnTapAction;       // called at each tap, with the tapped object or nothing
    // Called at each movement of a drag, with how far it would move the view along x and z if the map had no end.
    Callback<void(float, float)> OnPanAction;

private:
    static const Class<MapCameraCtrl> s_Class;

    HeadLookCameraConfig& HeadLook() const;
    void OnTapRecognized(FGTapRecognizer* tap);
    void OnPanRecognized(FGPanRecognizer* pan);

    std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
    std::optional<HeadLookCamera::OwnZoom> m_Zoom;
    Quaternion m_DragRot;
    Vector3 m_MinCorner, m_MaxCorner;
};
