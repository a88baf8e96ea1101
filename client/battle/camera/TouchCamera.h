#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <array>
#include <memory>
#include <optional>

class CameraModule;
class SceneObject;

// While it is active, the player's fingers take the battle's camera round the middle of the field: one turns it, two bring it
// closer or further away. What stands in between never hides the field.
class TouchCamera final : public Behaviour {
public:
    // Starts from where the camera is, which only moves when a finger does. Scripts disable the BattleCamera meanwhile.
    void Active(bool on);

    void OnFrame() override;

private:
    static const Class<TouchCamera> s_Class;

    enum class TouchMode { None = 0, Rotate = 1 };

    void FindField();
    void HandleTouches();
    void RotateBy(Vector2 pixels);
    void ZoomBy(float units);
    void ApplyPose();
    void ResyncDistance(const Vector3& pivot);
    float DistanceTo(const Vector3& pivot) const;

    float RotateSpeed = 0.1f;      // degrees for a pixel
    float ZoomSpeed = 5;           // has no effect; scenes contain it
    float MobileZoomSeepd = 1;     // units for a pixel between two fingers
    float RotateYMin = 15, RotateYMax = 65;  // how steeply the camera may look down, in degrees
    float DistanceMin = 8, DistanceMax = 20;
    float MaxOffset = 10;          // has no effect; scenes contain it

    bool isActive = false;
    std::shared_ptr<CameraModule> cameraModule;
    Ref<SceneObject> tacticsNode;  // the middle of the field, round which the camera moves

    std::array<std::optional<Vector2>, 2> lastTouches;
    float lastPinchDistance = 0;
    TouchMode touchMode = TouchMode::None;

    float distance = 10, yaw = 0, pitch = 0;
    bool zoomChanged = false;  // a pinch has changed `distance`, and the camera may not have got there
};
