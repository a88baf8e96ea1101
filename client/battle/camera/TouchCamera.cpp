#include "client/battle/camera/TouchCamera.h"

#include "client/battle/VantorBattleFormation.h"
#include "client/camera/CameraModule.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

#include <algorithm>
#include <ranges>

void TouchCamera::Active(bool on) {
    isActive = on;
    if (on || !tacticsNode)
        FindField();
    if (!cameraModule)
        cameraModule = CameraModule::Instance();
    if (!on)
        return;
    lastTouches = {};
    touchMode = TouchMode::None;
    if (!tacticsNode || !cameraModule)
        return;
    distance = DistanceTo(tacticsNode->GetTransform().Position());
    const Vector3 angles = cameraModule->Rot().EulerAngles();
    yaw = angles.y;
    pitch = Math::Clamp(angles.x, RotateYMin, RotateYMax);
}

// The player's side may be another one than in the last battle.
void TouchCamera::FindField() {
    const int force = std::max(1, VantorBattleFormation::PlayerForce());
    if (SceneObject* const node = SceneObject::Find("BattleCamera/Force" + std::to_string(force) + "/Node5_BattleTactics"))
        tacticsNode = node;
    if (!tacticsNode)
        Log::Error("[TouchCamera]no this node:BattleCamera\\Node5_BattleTactics");
}

void TouchCamera::OnFrame() {
    if (isActive)
        HandleTouches();
}

void TouchCamera::HandleTouches() {
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.empty()) {
        lastTouches = {};
        touchMode = TouchMode::None;
    } else if (touches.size() == 1) {
        const Vector2 place = touches[0].Position;
        if (!lastTouches[0] || lastTouches[1])  // a new drag, or what is left of a pinch
            touchMode = TouchMode::Rotate;
        else if (touchMode == TouchMode::Rotate)
            RotateBy(place - *lastTouches[0]);
        lastTouches = {place, std::nullopt};
    } else {
        const float span = (touches[0].Position - touches[1].Position).Length();
        if (lastTouches[1])
            ZoomBy((span - lastPinchDistance) * MobileZoomSeepd);
        lastTouches = {touches[0].Position, touches[1].Position};
        lastPinchDistance = span;
    }
    // In the next frame, the place in `touches` of a finger that lifts now may belong to another finger. The distance between the two
    // mustn't count as a movement.
    if (std::ranges::any_of(touches | std::views::take(2), [](const Touch& touch) { return touch.Phase >= TouchPhase::Ended; }))
        lastTouches = {};
}

void TouchCamera::RotateBy(Vector2 pixels) {
    yaw += pixels.x * RotateSpeed;
    pitch = Math::Clamp(pitch - pixels.y * RotateSpeed, RotateYMin, RotateYMax);
    ApplyPose();
}

void TouchCamera::ZoomBy(float units) {
    distance = Math::Clamp(distance - units, DistanceMin, DistanceMax);
    ApplyPose();
    zoomChanged = true;
}

void TouchCamera::ApplyPose() {
    if (!tacticsNode || !cameraModule)
        return;
    const Quaternion rotation = Quaternion::Euler(pitch, yaw, 0);
    const Vector3 pivot = tacticsNode->GetTransform().Position(), back = rotation * Vector3(0, 0, -1);
    cameraModule->SetRot(rotation);
    const auto obstacle = Physics::Raycast({pivot, back}, distance, Layers::BitOf(Layers::Number("SceneObstacle")));
    const Vector3 place = obstacle ? obstacle->Point : pivot + back * distance;
    if (obstacle)
        ResyncDistance(pivot);
    cameraModule->SetPos(place);
}

// A pinch mustn't add distance behind an obstacle that stops the camera: the next pinch would have to take that distance away again
// before the camera comes closer.
void TouchCamera::ResyncDistance(const Vector3& pivot) {
    if (!zoomChanged)
        return;
    distance = DistanceTo(pivot);
    zoomChanged = false;
}

float TouchCamera::DistanceTo(const Vector3& pivot) const {
    return Math::Clamp((cameraModule->Pos() - pivot).Length(), DistanceMin, DistanceMax);
}

const Class<TouchCamera> TouchCamera::s_Class("TouchCamera", [](Builder<TouchCamera>& c) {
    c.Base<Behaviour>();
    c.Saved("RotateSpeed", &TouchCamera::RotateSpeed);
    c.Saved("ZoomSpeed", &TouchCamera::ZoomSpeed);
    c.Saved("MobileZoomSeepd", &TouchCamera::MobileZoomSeepd);
    c.Saved("RotateYMin", &TouchCamera::RotateYMin);
    c.Saved("RotateYMax", &TouchCamera::RotateYMax);
    c.Saved("DistanceMin", &TouchCamera::DistanceMin);  // how near two fingers can bring the camera
    c.Saved("DistanceMax", &TouchCamera::DistanceMax);  // how far away two fingers can move the camera
    c.Saved("MaxOffset", &TouchCamera::MaxOffset);
});
