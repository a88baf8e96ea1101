#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/commands/VantorCmtEffect.h"

// An effect at a place of a character's model. It looks where the character looks, and has the scale of the timeline's owner.
class VantorCmtEffectOnNode final : public VantorCmtEffect {
public:
    enum class eEffectTarget : int { SELF = 0, TARGET = 1 };

    void Show(bool visible) override;
    // Stops the effect's emission, and puts the effect back into its pool after DelayReleaseTime, or at once with `immediately`.
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtEffectOnNode> s_Class;

    const Ref<VantorActorCtrl>& Actor() const;
    void Place(PoolCtrl& effect, const VantorActorCtrl& actor, SceneObject& node) const;

    eEffectTarget EffectTarget = eEffectTarget::SELF;
    RootType EffectNode = RootType::ROOT;
    bool IsFollow = false;       // the effect moves with the model
    bool IsResetRot = false;     // with IsFollow, the effect looks where EffectNode looks
    float DelayReleaseTime = 0;  // seconds after the command's end until the effect disappears; its particles run out meanwhile
};
