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
    // Begins with where the camera is, which moves with the first finger only. Scripts switch the BattleCamera off meanwhile.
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
    float ZoomSpeed = 5;           // stored with scenes
    float MobileZoomSeepd = 1;     // units for a pixel between two fingers
    float RotateYMin = 15, RotateYMax = 65;  // degrees from above
    float DistanceMin = 8, DistanceMax = 20;
    float MaxOffset = 10;          // stored with scenes

    bool isActive = false;
    std::shared_ptr<CameraModule> cameraModule;
    Ref<SceneObject> tacticsNode;  // in the middle

    std::array<std::optional<Vector2>, 2> lastTouches;
    float lastPinchDistance = 0;
    TouchMode touchMode = TouchMode::None;

    float distance = 10, yaw = 0, pitch = 0;
    bool zoomChanged = false;  // since the distance was last that of the camera
};
