/*
 * Moves an object between two others, asking for both ends anew at each step, so that derived
 * classes can follow moving objects.
 */
#include "client/ui/effects/TweenBetweenObjects.h"

#include "client/ui/panels/PanelManager.h"
#include "engine/draw/Camera.h"

std::optional<Vector3> TweenBetweenObjects::PositionOf(const Ref<SceneObject>& object) {
    return object ? std::optional(object->GetTransform().Position()) : std::nullopt;
}

std::optional<Vector3> TweenBetweenObjects::OnScreenAbove(const Ref<SceneObject>& object) {
    const Camera* const sceneCamera = Camera::Main();
    if (!object || !sceneCamera)
        return {};
    // The way leads through screen pixels, because the scene and the interface have different
    // cameras.
    const Vector3 onScreen = sceneCamera->WorldToScreenPoint(object->GetTransform().Position() + Vector3::Up);
    const Camera* const interfaceCamera = PanelManager::UICamera();
    return interfaceCamera ? interfaceCamera->ScreenToWorldPoint(onScreen) : onScreen;
}

void TweenBetweenObjects::OnTweenUpdate(float factor, bool) {
    const std::optional<Vector3> start = Start(), end = End();
    // The factor isn't limited: an easing that gives 1.1 carries the object a tenth of the way
    // beyond the end.
    if (start && end)
        SetPosition(LerpUnclamped(*start, *end, factor));
}
