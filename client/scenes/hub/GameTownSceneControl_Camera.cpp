// What the camera of the town looks at.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/camera/paths/HeadLookCamera.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/hub/AreaEffectConfigObj.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/draw/Camera.h"
#include "engine/physics/Collider.h"

#include <algorithm>
#include <functional>

void GameTownSceneControl::CameraAniState(bool isAniPlaying) {
    if (m_HeadLookCamera)
        m_HeadLookCamera->CameraAniState(isAniPlaying, false);
}

void GameTownSceneControl::SetCameraTarget(Transform& target, std::shared_ptr<HeadLookCameraConfig> config) {
    if (!m_HeadLookCamera)
        return;
    const bool isArea = !config && !m_AreaCameraConfigs.empty();
    m_HeadLookCamera->SetTarget(&target, isArea ? m_AreaCameraConfigs.front() : std::move(config), isArea);
}

void GameTownSceneControl::FollowOwnPlayer() {
    if (m_OwnMoveCtrl)
        SetCameraTarget(m_OwnMoveCtrl->GetTransform(), nullptr);
}

void GameTownSceneControl::ResetCameraTarget() {
    if (m_PlayerDict.contains(m_iOwnUserID))
        FollowOwnPlayer();
}

float GameTownSceneControl::GetHeadLookCameraYawAngle() const {
    const HeadLookCameraConfig* const view = m_HeadLookCamera ? m_HeadLookCamera->NowConfig() : nullptr;
    return view ? view->m_YawAngle : 0;
}

Vector3 GameTownSceneControl::WorldToScreenPoint(const Vector3& position) const {
    const Camera* const eye = Camera::Main();
    return eye ? eye->WorldToScreenPoint(position) : Vector3();
}

void GameTownSceneControl::ChangeCameraDistanceByOffset(float offset) {
    if (m_HeadLookCamera)
        m_HeadLookCamera->ChangeCameraDistanceByOffset(offset);
}

// --- Areas ---

// Ignores colliders that are no areas, such as those of characters.
void GameTownSceneControl::OnOwnPlayerArea(Collider& area, bool isInside) {
    const auto* const view = area.GetSceneObject().GetComponent<HeadLookCameraConfigObj>();
    auto* const effects = area.GetSceneObject().GetComponent<AreaEffectConfigObj>();
    if (view ? view->m_Config->m_HeadLookCameraType != HeadLookCameraType::Area : !effects)
        return;
    std::erase(m_Areas, &area);
    if (isInside)
        m_Areas.emplace_back(&area);
    TakeAreaViews();
    if (effects)
        SetAreaEffects(*effects, isInside);
}

void GameTownSceneControl::TakeAreaViews() {
    std::vector<std::shared_ptr<HeadLookCameraConfig>> views;
    for (const Ref<Collider>& area : m_Areas)
        if (const auto* const view = area ? area->GetSceneObject().GetComponent<HeadLookCameraConfigObj>() : nullptr)
            views.push_back(view->m_Config);
    std::ranges::stable_sort(views, std::greater(), [](const auto& entered) { return entered->m_Level; });
    if (std::exchange(m_AreaCameraConfigs, views) != views)
        FollowOwnPlayer();
}

// OnTriggerExit isn't called when an area is disabled or destroyed while the player stands in it.
void GameTownSceneControl::LeaveClosedAreas() {
    if (std::erase_if(m_Areas, [](const Ref<Collider>& area) { return !area || !area->IsActiveAndEnabled(); }) > 0)
        OnAreasLost();
}

void GameTownSceneControl::OnAreasLost() {
    const auto isLeft = [this](const AreaEffectConfigObj& effects) {
        return std::ranges::none_of(
            m_Areas, [&](const Ref<Collider>& area) { return &area->GetSceneObject() == &effects.GetSceneObject(); });
    };
    for (const Ref<AreaEffectConfigObj>& effects : std::vector(m_AreaEffects))
        if (effects && effects->IsPlayerThere && isLeft(*effects))
            SetAreaEffects(*effects, false);
    TakeAreaViews();
}

void GameTownSceneControl::SetAreaEffects(AreaEffectConfigObj& effects, bool isInside) {
    if (std::ranges::find(m_AreaEffects, Ref(&effects)) == m_AreaEffects.end())
        m_AreaEffects.emplace_back(&effects);
    effects.IsPlayerThere = isInside;
    for (const AreaEffectConfig& effect : effects.Configs())
        SetDelayTimeCallback(isInside ? effect.m_StartDelayTime : effect.m_StopDelayTime,
                             {&effects, [&effects, effect, isInside] {
                                  // Doesn't start an effect when the player has left meanwhile, nor end it when the player is back.
                                  // But a start whose delay is no longer than the end's always runs: the end is sure to follow.
                                  if (effects.IsPlayerThere == isInside || (isInside && effect.m_StartDelayTime <= effect.m_StopDelayTime))
                                      isInside ? effect.StartEffect() : effect.StopEffect();
                              }});
}

// Ends all effects at once, without their delays: Release cancels the timers that would end them.
void GameTownSceneControl::StopAreaEffects() {
    for (const Ref<AreaEffectConfigObj>& area : std::exchange(m_AreaEffects, {}))
        if (area) {
            area->IsPlayerThere = false;
            for (const AreaEffectConfig& effect : area->Configs())
                effect.StopEffect();
        }
}
