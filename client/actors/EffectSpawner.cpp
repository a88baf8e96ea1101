/*
 * Takes an effect out of the pool of its template, brings it back to the template's look and
 * starts it. CreateEffect does the whole job: it picks the pool's root, spawns a copy, undoes what
 * an earlier use may have left on it, and only then plays its particles and animations. The
 * PoolCtrl that it returns is the handle by which the effect goes back to its pool, after the
 * delay or when the caller releases it. PlayEffectOnPosition is the same without a parent,
 * followed by a move.
 */
#include "client/actors/EffectSpawner.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/anim/tweens/uTweener.h"
#include "client/assets/pools/ForEachPart.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/log/Log.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

// Gives a used effect the layer and the sorting of its template.
void TakeLayersFrom(const Transform& original, const Transform& copy) {
    copy.GetSceneObject().SetLayer(original.GetSceneObject().Layer());
    const Renderer* const made = original.GetSceneObject().GetComponent<Renderer>();
    // A part without a renderer, in the template or in the copy, gets the layer only.
    if (Renderer* const renderer = copy.GetSceneObject().GetComponent<Renderer>(); made && renderer) {
        renderer->SetSortingLayerName(made->SortingLayerName());
        renderer->SetSortingOrder(made->SortingOrder());
    }
}

}  // namespace

PoolCtrl* EffectSpawner::CreateEffect(const std::string& name, SceneObject* parent, bool useParent, float delayReleaseTime, bool canPause,
                                      SceneObject* original) {
    // A character never becomes the root of a pool: else it would take the effects of others along when it goes back to its own pool.
    const auto* const actor = useParent && parent ? parent->GetComponentInParent<VantorActorCtrl>(true) : nullptr;
    // For example, a parent inside a character gives the common particle root, while a plain panel
    // as parent becomes the root itself, if useParent is set.
    SceneObject* const root = useParent && parent && !actor ? parent : PoolRoots::GetPSRoot();
    const std::shared_ptr<GameObjectPool> pool = PoolModule::Instance().CreatePool(name, original, 1, false, root, nullptr);
    if (!pool) {
        Log::Error("CreateEffect:kPool == null");
        return nullptr;
    }
    // The parent gives the position even when useParent is false; without a parent, the particle
    // root does.
    SceneObject* const effect = pool->SpawnAny((parent ? parent : PoolRoots::GetPSRoot())->GetTransform().Position(), {}).Get();
    if (!effect) {
        Log::Error("Create ParticleSystem Spawn failed:" + name);
        return nullptr;
    }
    // A former parent may have changed the effect's scale, and a screen its layers.
    if (const SceneObject* const made = pool->Prefab()) {
        // An effect whose pool was asked for with another root keeps its present scale, unless it
        // lies directly below the skill root.
        if (root == PoolRoots::GetPSRoot() || effect->Parent() == PoolRoots::GetSkillRoot())
            effect->GetTransform().SetLocalScale(made->GetTransform().LocalScale());
        uTweener::EndAddedOnes(*made, *effect);
        TakeLayersFrom(made->GetTransform(), effect->GetTransform());
        ForEachPart(made->GetTransform(), effect->GetTransform(), TakeLayersFrom);
    }
    auto* const control = effect->GetOrAddComponent<PoolCtrl>();
    control->ComeFrom(*pool);
    control->Initialize(canPause);
    // The hanging comes after the spawn, since the pool's root must not be the character. If the
    // character lies in its pool, the effect stays where its own pool put it.
    if (actor && !actor->IsInPool())
        effect->SetParent(parent);
    for (Component* const particles : effect->GetComponentsInChildren(Class<ParticleSystem>::Info()))
        static_cast<ParticleSystem*>(particles)->Play();
    Animation::BeginAnew(*effect);
    if (delayReleaseTime != 0)
        control->Release(delayReleaseTime);
    return control;
}

PoolCtrl* EffectSpawner::PlayEffectOnPosition(const std::string& name, float x, float y, float z, float delayReleaseTime) {
    PoolCtrl* const effect = CreateEffect(name, nullptr, false, delayReleaseTime, false, nullptr);
    // The effect is already playing at this point, so it is moved within the same call, before the
    // caller gets it.
    if (effect)
        effect->GetTransform().SetPosition({x, y, z});
    return effect;
}
