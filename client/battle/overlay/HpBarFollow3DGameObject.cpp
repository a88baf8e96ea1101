#include "client/battle/overlay/HpBarFollow3DGameObject.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>

// Keeps the bar invisible until OnLateFrame has placed it: a new bar often has to wait for that until the next frame. Else, the bar
// might fill the screen in this frame, or be seen from the side.
void HpBarFollow3DGameObject::OnEnabled() { GetTransform().SetLocalScale({}); }

void HpBarFollow3DGameObject::OnLateFrame() {
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    Transform& bar = GetTransform();
    const Transform* const parent = bar.Parent();
    const Transform& eye = camera->GetTransform();
    bar.SetRotation(eye.Rotation());
    bar.SetPosition((parent ? parent->Position() : Vector3()) + m_transformOffset);

    constexpr float Steps = 100000;  // keeps 5 decimals: else rounding errors would change the bar in each frame
    const float parentScale = std::trunc((parent ? parent->WorldScale().x : 1) * Steps) / Steps;
    const float worldSize = std::pow((bar.Position() - eye.Position()).Length(), 0.4f) * 0.003f;
    if (const float scale = worldSize / parentScale; std::isfinite(scale) && scale != bar.LocalScale().x)
        bar.SetLocalScale({scale, scale, scale});
}

const Class<HpBarFollow3DGameObject> HpBarFollow3DGameObject::s_Class("HpBarFollow3DGameObject", [](Builder<HpBarFollow3DGameObject>& c) {
    c.Base<Behaviour>();
    c.LateOrder(100);  // after characters and cameras
    // Sets the distance from the parent object to the bar, in world space.
    c.Function("SetTransformOffset",
               [](HpBarFollow3DGameObject& bar, const Vector3& offset) { bar.SetTransformOffset(offset.x, offset.y, offset.z); });
});
