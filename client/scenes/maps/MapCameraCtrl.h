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

// What content says of a map's camera.
struct MapCameraSettings {
    std::uint32_t EventLayer = 0;  // the layers of what can be tapped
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
    // Between Begin and End, fingers move the map, and the player's zoom is the map's. Each Begin needs an End of its own.
    void Begin();
    void End();

    void CameraFollowTarget(Transform* target);  // glides there
    // Moves the point that the camera looks at by this offset, also out of the rectangle.
    void MoveCameraOffset(const Vector3& offset, float duration, const Tween::DoneHandler& onComplete) const;
    // The smallest rectangle with all these places: x and z of each.
    void InitSceneBound(const std::vector<float>& points);

    Callback<void(SceneObject*)> OnTapAction;       // what was tapped, or nil
    Callback<void(float, float)> OnPanAction;       // each movement of a drag as x and z, also where the map ends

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
