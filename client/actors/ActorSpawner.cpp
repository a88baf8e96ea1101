#include "client/actors/ActorSpawner.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/anim/tweens/uTweener.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/pools/ForEachPart.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/framework/DebugLog.h"
#include "engine/draw/Renderer.h"
#include "engine/log/Log.h"
#include "engine/object/Layers.h"

#include <algorithm>

namespace {

struct Place {
    int FormationId, ForceId;
    Vector3 Position;
    Quaternion Rotation;
    float Scale;
};

// Makes a used model look like its template again: it may have been hidden, made a hologram, or released in the middle of its
// evolution. If a renderer only has its own copies of the template's materials, they stay, with their colours.
void RestoreLook(const SceneObject& from, const SceneObject& to) {
    const auto* const made = from.GetComponent<Renderer>();
    auto* const present = made ? to.GetComponent<Renderer>() : nullptr;
    if (!present)
        return;
    present->SetEnabled(made->IsEnabled());
    const auto standsFor = [present](const Material* worn, const Material* meant) {
        return meant ? present->StandsFor(worn, *meant) : !worn;
    };
    if (!std::ranges::equal(present->SharedMaterials(), made->SharedMaterials(), standsFor))
        present->SetSharedMaterials(made->SharedMaterials());
}

// Resets a used model to its template: it may still lie as it died, and the idle clip might not move all of its nodes back.
void Restore(const Transform& made, const Transform& model) {
    uTweener::EndAddedOnes(made.GetSceneObject(), model.GetSceneObject());
    RestoreLook(made.GetSceneObject(), model.GetSceneObject());
    ForEachPart(made, model, [](const Transform& from, Transform& to) {
        uTweener::EndAddedOnes(from.GetSceneObject(), to.GetSceneObject());
        to.SetLocalPosition(from.LocalPosition());
        to.SetLocalRotation(from.LocalRotation());
        to.SetLocalScale(from.LocalScale());
        RestoreLook(from.GetSceneObject(), to.GetSceneObject());
        to.GetSceneObject().SetActive(from.GetSceneObject().IsActive());
    });
}

VantorActorCtrl* Spawn(GameObjectPool& pool, const std::string& name, const Place& place) {
    SceneObject* const model = pool.SpawnAny(place.Position, place.Rotation).Get();
    if (!model) {
        Log::Error("CreateActor Spawn failed:" + name);
        return nullptr;
    }
    model->GetTransform().SetLocalScale({place.Scale, place.Scale, place.Scale});
    if (const SceneObject* const made = pool.Prefab())
        Restore(made->GetTransform(), model->GetTransform());
    auto* const actor = model->GetOrAddComponent<VantorActorCtrl>();
    // It may have died or been released while it was in the layer of a screen or of a ShadowProjector.
    if (actor->IsOnScreen() || model->Layer() == Layers::Number("ShadowCaster"))
        actor->ReturnToScene();
    actor->ComeFrom(pool);
    actor->Initialize(place.FormationId, place.ForceId);
    return actor;
}

}  // namespace

VantorActorCtrl* ActorSpawner::LoadPrefabSyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                                float directionZ, const std::string& name, int scalePercent) {
    if (!PoolModule::Instance().CheckPoolExist(name)) {
        Log::Error("[LoadPrefabSyncAndCreateActorCtrl]pool not exist:" + name);
        DebugLog::LogScriptStack(Log::Level::Error);
    }
    const auto pool = PoolModule::Instance().CreatePool(name, nullptr, 1, false, PoolRoots::GetActorRoot(), nullptr);
    if (!pool) {
        Log::Error("CreateActor:kPool == null");
        return nullptr;
    }
    return Spawn(*pool, name,
                 {formationId, forceId, {x, y, z}, Quaternion::Look({directionX, 0, directionZ}), static_cast<float>(scalePercent) / 100});
}

int ActorSpawner::LoadPrefabAsyncAndCreateActorCtrl(int formationId, int forceId, float x, float y, float z, float directionX,
                                                    float directionZ, const std::string& name, int scalePercent, const Spawned& callback) {
    const Place place{
        formationId, forceId, {x, y, z}, Quaternion::Look({directionX, 0, directionZ}), static_cast<float>(scalePercent) / 100};
    const auto spawn = [=](std::shared_ptr<GameObjectPool> pool) {
        if (!pool)
            Log::Error("CreateActor:kPool == null");
        VantorActorCtrl* const actor = pool ? Spawn(*pool, name, place) : nullptr;
        if (callback && (actor || !pool))
            callback(actor);
    };
    return ResourceManager::LoadPrefabAsyncAndCreatePool(name, {nullptr, spawn}, PoolRootType::ACTOR);
}
