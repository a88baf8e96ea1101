/*
 * Lets scripts play timelines, steer the battle's camera, and pause or stop what is playing. A
 * timeline is a copy spawned from a pool: it learns which pool it came from and is then started.
 * The camera functions share three remembered references, to the camera's root object and to two
 * components, and look them up again by object name when they are gone or inactive. Pausing and
 * stopping go out as the events OnPause and OnStop. The table at the end registers the functions
 * for scripts.
 */
#include "client/battle/VantorBattleEngine.h"

#include "client/actors/EffectSpawner.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/battle/camera/BattleCamera.h"
#include "client/battle/camera/TouchCamera.h"
#include "engine/log/Log.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <iterator>

namespace {

bool IsShown(const SceneObject* object) { return object && object->IsActiveInHierarchy(); }

}  // namespace

// Returns null after a missing pool, a failed spawn or a prefab without the component, so callers
// have to check the result. Even a timeline that is returned may be over already, as Initialize
// can end it.
VantorCmtTimeLineCtrl* VantorBattleEngine::PlayTimeLine(const std::string& name, SceneObject* owner, SceneObject* target,
                                                        PlayTimeLineMode mode, bool hiddenStart, CameraAnimMode cameraMode) {
    const std::shared_ptr<GameObjectPool> pool =
        PoolModule::Instance().CreatePool(name, nullptr, 1, false, PoolRoots::GetSkillRoot(), nullptr);
    if (!pool) {
        Log::Error("[PlayTimeLine]PlayTimeLine:kPool == null");
        return nullptr;
    }
    SceneObject* const copy = pool->SpawnAny(PoolRoots::GetSkillRoot()->GetTransform().Position(), {}).Get();
    if (!copy) {
        Log::Error("[PlayTimeLine]Create TimeLine Spawn failed:" + name);
        return nullptr;
    }
    auto* const timeline = copy->GetComponent<VantorCmtTimeLineCtrl>();
    if (!timeline) {
        Log::Error("[PlayTimeLine]no VantorCmtTimeLineCtrl:" + name);
        return nullptr;
    }
    timeline->ComeFrom(*pool);  // before Initialize, as a command may end the timeline at once
    Animation::BeginAnew(*copy);
    timeline->Initialize(owner, target, mode, hiddenStart, cameraMode);
    return timeline;
}

// --- The camera ---

// Looks for an active camera first: scenes that the player has left may stay loaded, with inactive cameras. A camera
// that a script has deactivated is still used as long as there is no other.
SceneObject* VantorBattleEngine::GetBattleCameraRoot() {
    // The remembered root is kept while it is active. Otherwise a root found by name replaces it,
    // and if none is found, the old one stays in use even though it is inactive.
    if (!IsShown(BattleCameraRootNode.Get()))
        if (SceneObject* const shown = SceneObject::Find("BattleCamera")) {
            BattleCameraRootNode = shown;
            // Both components belong to the previous root. GetBattleCamera returns early while
            // BattleCameraComp is set, so without this reset the new root would be used with the
            // old scene's camera.
            BattleCameraComp = nullptr;
            TouchCameraComp = nullptr;
        }
    if (!BattleCameraRootNode) {
        Log::Error("[GetBattleCameraRoot]no BattleCamera node in this scene");
        return nullptr;
    }
    // A failure in here is only logged: the root is returned even when its camera components are
    // missing.
    GetBattleCamera();
    return BattleCameraRootNode.Get();
}

// Fills both component references in one go. TouchCameraComp is looked up only when
// BattleCameraComp was empty, so the two have to be reset together.
void VantorBattleEngine::GetBattleCamera() {
    if (BattleCameraComp)
        return;
    const SceneObject* const node = SceneObject::Find("BattleCamera/CameraNode/Camera");
    if (!node) {
        Log::Error("[GetBattleCamera]no BattleCamera/CameraNode/Camera node in this scene");
        return;
    }
    BattleCameraComp = node->GetComponent<BattleCamera>();
    if (!BattleCameraComp) {
        Log::Error("[GetBattleCamera]no BattleCamera component on camera node");
        return;
    }
    TouchCameraComp = node->GetComponent<TouchCamera>();
    if (!TouchCameraComp)
        Log::Error("[GetBattleCamera]no TouchCamera component on camera node");
}

// Returns `camera`, after looking for the battle's camera if it is null or inactive: so scripts needn't call GetBattleCameraRoot first.
template <class T> T* VantorBattleEngine::Find(const Ref<T>& camera) {
    // `camera` refers to one of the static fields, not to a copy. GetBattleCameraRoot may refill
    // that field, and the return below then sees the new component. It can still be null, so
    // callers check it.
    if (!camera || !IsShown(&camera->GetSceneObject()))
        GetBattleCameraRoot();
    return camera.Get();
}

void VantorBattleEngine::ActiveBattleCamera(bool on) {
    if (BattleCamera* const camera = Find(BattleCameraComp))
        camera->SetEnabled(on);
}

void VantorBattleEngine::ActiveTouchCamera(bool on) {
    if (TouchCamera* const camera = Find(TouchCameraComp))
        camera->Active(on);
}

void VantorBattleEngine::CameraLookAtPos(int pos, bool immediately) {
    constexpr const char* Views[] = {
        "Node1_EnemyFront", "Node2_Default", "Node3_SelfRangeAttack", "Node4_WinSelfFront", "Node5_BattleTactics"};
    // Views counts from 0 but `pos` from 1: 1 gives Views[0], "Node1_EnemyFront", and 5 gives
    // Views[4], "Node5_BattleTactics". A 0 or 6 would read outside the array.
    if (pos < 1 || pos > static_cast<int>(std::size(Views))) {
        Log::Error("[CameraLookAtPos]pos is out of range");
        return;
    }
    // The player's force is 0 until a script sets it, and then the views of "Force1" are used.
    // Force 2 leads to "BattleCamera/Force2".
    const int force = std::max(1, VantorBattleFormation::PlayerForce());
    const SceneObject* const group = SceneObject::Find("BattleCamera/Force" + std::to_string(force));
    SceneObject* const view = group ? group->FindChild(Views[pos - 1]) : nullptr;
    // Covers a missing force object as well as a missing view below it.
    if (!view) {
        Log::Error("[GetBattleCamera]no target pos:" + std::to_string(pos));
        return;
    }
    if (BattleCamera* const camera = Find(BattleCameraComp))
        camera->CameraLook(&view->GetTransform(), false, immediately);
}

void VantorBattleEngine::CameraLookAtActor(VantorActorCtrl* actor, bool useEvolutionOffset) {
    BattleCamera* const camera = Find(BattleCameraComp);
    // Unlike CameraLookAtPos, this leaves a disabled camera's target as it was, so enabling the
    // camera later doesn't turn it to this actor.
    if (camera && camera->IsEnabled())
        camera->CameraLook(&Ref(actor)->GetTransform(), useEvolutionOffset, false);
}

// --- All at once ---

void VantorBattleEngine::Pause(bool paused) {
    // Set before the event, so that a listener that reads the flag already finds the new state.
    PoolCtrl::IsBattlePaused = paused;
    OnPause(paused);
}

void VantorBattleEngine::Clear() {
    // Comes first, while the timelines' objects still exist: the next call destroys what the pools
    // have made.
    StopAllTimeLine();
    PoolModule::Instance().Clear(true);
}

void VantorBattleEngine::Release() {
    // The same order as in Clear: timelines end before their objects go back into the pools.
    StopAllTimeLine();
    PoolModule::Instance().Release();
}

const Class<VantorBattleEngine> VantorBattleEngine::s_Class("VantorBattleEngine", [](Builder<VantorBattleEngine>& c) {
    c.New<>();
    c.Function("GetActorRoot", &PoolRoots::GetActorRoot);
    c.Function("GetSkillRoot", &PoolRoots::GetSkillRoot);
    c.Function("GetPSRoot", &PoolRoots::GetPSRoot);
    c.Function("CreateEffect", &EffectSpawner::CreateEffect, Defaults(nullptr, false, 15.0f, false, nullptr));
    c.Function("PlayEffectOnPosition", &EffectSpawner::PlayEffectOnPosition, Defaults(15.0f));
    // Defaults stand for the last parameters: a script that gives only name, owner, target and
    // mode gets hiddenStart = false and CameraAnimMode::PLAY.
    c.Function("PlayTimeLine", &VantorBattleEngine::PlayTimeLine, Defaults(false, CameraAnimMode::PLAY));
    c.Function("GetBattleCameraRoot", &VantorBattleEngine::GetBattleCameraRoot);
    c.Function("ActiveBattleCamera", &VantorBattleEngine::ActiveBattleCamera);
    c.Function("ActiveTouchCamera", &VantorBattleEngine::ActiveTouchCamera);
    c.Function("CameraLookAtPos", &VantorBattleEngine::CameraLookAtPos, Defaults(false));
    c.Function("CameraLookAtActor", &VantorBattleEngine::CameraLookAtActor);
    c.Function("Pause", &VantorBattleEngine::Pause);
    c.Function("StopAllTimeLine", &VantorBattleEngine::StopAllTimeLine);
    c.Function("Clear", &VantorBattleEngine::Clear);
    c.Function("Release", &VantorBattleEngine::Release);
    c.OneErrorText();
    c.Variable("PlayerForce", &VantorBattleEngine::PlayerForce);
});
