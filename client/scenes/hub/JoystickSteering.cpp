#include "client/scenes/hub/JoystickSteering.h"

#include "client/ui/controls/UI_Joystick_Ctrl.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <utility>

namespace {

// Turns a push of the joystick into a direction on the ground: up is where the camera looks. The camera's tilt makes no difference.
Vector3 AsSeen(const Vector3& push) {
    const Camera* const camera = Camera::Main();
    if (!camera)
        return push;
    const Vector3 side = camera->GetTransform().Right();
    const Vector3 right = Vector3(side.x, 0, side.z).Normalized();
    return right * push.x + Cross(right, Vector3::Up) * push.z;
}

}  // namespace

// Sets the joystick's area at once: in each frame, the gestures get their touches before OnFrame runs.
void JoystickSteering::OnEnabled() {
    m_Joystick = &GetSceneObject().Need<UI_Joystick_Ctrl>();
    if (FGPanRecognizer* const pan = m_Joystick->Pan())
        KeepToRectangle(*pan);
}

void JoystickSteering::OnFrame() {
    FGPanRecognizer* const pan = m_Joystick ? m_Joystick->Pan() : nullptr;
    if (!pan)
        return Steer({});
    KeepToRectangle(*pan);
    if (pan->isOnVGUI)
        pan->resetToPossible();  // ends the touch before the joystick is shown
    Steer(AsSeen(m_Joystick->Direction() * m_Joystick->Power() / 100));
}

void JoystickSteering::KeepToRectangle(FGPanRecognizer& pan) const {
    const RectTransform& rectangle = RectTransform::OfOrMake(GetSceneObject());
    const auto* const canvas = GetSceneObject().GetComponentInParent<Canvas>();
    const Camera* const eye = canvas ? canvas->EventCamera() : nullptr;
    const std::array<Vector3, 4> corners = rectangle.WorldCorners();
    const Vector2 from = RectTransform::WorldToScreenPoint(corners[0], eye), to = RectTransform::WorldToScreenPoint(corners[2], eye);
    pan.boundaryFrame = FGRect::InPixels(from.x, from.y, to.x - from.x, to.y - from.y);
}

// When the push ends, sets the axes to 0 once. Then leaves them alone until the next push: scripts may set them, too.
void JoystickSteering::Steer(const Vector3& push) {
    const bool isPushed = push != Vector3::Zero;
    if (!std::exchange(m_IsSteering, isPushed) && !isPushed)
        return;
    Input::SetAxis("Horizontal", push.x);
    Input::SetAxis("Vertical", push.z);
}

const Class<JoystickSteering> JoystickSteering::s_Class("JoystickSteering", [](Builder<JoystickSteering>& c) {
    c.Base<Behaviour>();
    c.FrameOrder(-78);  // after the gestures, before the characters that walk
});
