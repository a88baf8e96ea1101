// The walk animation of characters, and the sound of the player's steps.
#include "client/scenes/hub/PlayerMoveController.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/assets/ResourceManager.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"

namespace {

constexpr float FadeSeconds = 0.12f;

}  // namespace

// Starts the walk animation unless it is playing: another animation may have ended it.
void PlayerMoveController::KeepWalkAni() {
    VantorActorCtrl* const actor = Actor();
    if (m_IsWalkingAni && actor && actor->IsPlayingAnim(AnimType::WALK))
        return;
    m_IsWalkingAni = true;
    StartWalkAni();
}

// Stops the walk animation in front of a wall. The walk isn't over, as the joystick is still pushed.
void PlayerMoveController::RestWalkAni() {
    m_IsWalkingAni = true;
    if (VantorActorCtrl* const actor = Actor(); actor && actor->IsPlayingAnim(AnimType::WALK))
        StopWalkAni();
}

void PlayerMoveController::StartWalkAni() {
    VantorActorCtrl* const actor = Actor();
    if (!actor)
        return;
    actor->PlayAnim(AnimType::WALK, FadeSeconds);
    if (!m_IsOwnPlayer)
        return;
    m_WalkTimelineWanted = true;
    if (m_WalkTimelineLoaded && !WalkTimeline())
        PlayWalkTimeline();
    if (m_WalkTimelineUse)
        return;
    m_WalkTimelineUse = ResourceManager::Generation();
    m_WalkTimelineRequest =
        ResourceManager::LoadPrefabAsyncAndCreatePool(m_WalkTimelineName, {this, &PlayerMoveController::OnWalkTimelineLoaded});
}

void PlayerMoveController::OnWalkTimelineLoaded(std::shared_ptr<GameObjectPool> pool) {
    m_WalkTimelineLoaded = pool != nullptr;
    if (m_WalkTimelineLoaded && m_WalkTimelineWanted)
        PlayWalkTimeline();
}

void PlayerMoveController::PlayWalkTimeline() {
    SceneObject* const model = m_PlayerDoll ? m_PlayerDoll->ModelObj() : nullptr;
    if (!model)
        return;
    m_WalkTimeline =
        VantorBattleEngine::PlayTimeLine(m_WalkTimelineName, model, model, PlayTimeLineMode::DUNGEON_MODE, false, CameraAnimMode::PLAY);
    if (!m_WalkTimeline)
        return;
    m_WalkTimelineTurn = m_WalkTimeline->Turn();
    m_WalkTimeline->GetTransform().SetParent(&model->GetTransform(), false);  // so that the sound ends when the model is released
}

// Null once the timeline has ended: it comes from a pool, and may play for somebody else by now.
VantorCmtTimeLineCtrl* PlayerMoveController::WalkTimeline() const {
    return m_WalkTimeline && m_WalkTimeline->Turn() == m_WalkTimelineTurn ? m_WalkTimeline.Get() : nullptr;
}

void PlayerMoveController::StopWalkAni() {
    if (VantorActorCtrl* const actor = Actor())
        actor->PlayAnim(AnimType::NONE);
    m_WalkTimelineWanted = false;
    if (VantorCmtTimeLineCtrl* const timeline = WalkTimeline())
        timeline->Stop(true);
    m_WalkTimeline = nullptr;
}

void PlayerMoveController::ReleaseWalkTimeline() {
    m_WalkTimelineLoaded = false;
    if (const std::optional<int> use = std::exchange(m_WalkTimelineUse, {}))
        ResourceManager::EndUse(m_WalkTimelineName, *use, m_WalkTimelineRequest);
}
