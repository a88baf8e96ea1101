#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <array>
#include <memory>
#include <optional>

class CameraModule;
class SceneObject;

// Lets the player move the battle's camera after VantorBattleEngine.ActiveTouchCamera(true): one finger turns it round the object
// Node5_BattleTactics (see BattleCamera), and two fingers bring it closer or further away. They never move the camera behind a collider in
// the layer "SceneObstacle", which would hide the field.
class TouchCamera final : public Behaviour {
public:
    // Turns the control by fingers on or off. The camera stays where it is until a finger touches the screen. Scripts have to disable
    // the BattleCamera meanwhile, which would move the camera, too.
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
