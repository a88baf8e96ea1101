#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/commands/VantorCmtEffect.h"

// An effect at a place of a character's model. It looks where the character looks, and is as large as the timeline's owner.
class VantorCmtEffectOnNode final : public VantorCmtEffect {
public:
    enum class eEffectTarget : int { SELF = 0, TARGET = 1 };

    void Show(bool visible) override;
    // It emits no more, and goes back to its pool after its delay.
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtEffectOnNode> s_Class;

    const Ref<VantorActorCtrl>& Actor() const;
    void Place(PoolCtrl& effect, const VantorActorCtrl& actor, SceneObject& node) const;

    eEffectTarget EffectTarget = eEffectTarget::SELF;
    RootType EffectNode = RootType::ROOT;
    bool IsFollow = false;       // it moves with the model
    bool IsResetRot = false;     // with IsFollow, looks where that place of the model looks
    float DelayReleaseTime = 0;  // seconds that it has to run out
};
