/*
 * Puts a pooled effect at a spot of the battle formation, which PosType picks by the ForceID and
 * FormationID of the owner or the target. Position, direction and scale are set once in Play, so
 * the effect does not follow characters that move later. Stop hands it to EndEffect.
 */
#include "client/battle/commands/VantorCmtEffectOnPos.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "engine/object/Class.h"

void VantorCmtEffectOnPos::Play() {
    VantorCmtBase::Play();
    const Transform& owner = OwnerCtrl->GetTransform();
    const Vector3 position = GetEffectPosition();
    // Without a parent the effect begins at the root of all effects, so its position is set
    // afterwards. Whether it can pause does not depend on the timeline's IsCanPause here.
    PoolCtrl* const effect = BeginEffect(nullptr, false);
    if (!effect)
        return;
    effect->GetTransform().SetPosition(position);
    effect->GetTransform().SetForward(owner.Forward());
    // Both choices set a scale, so none remains from an earlier use of the pooled object.
    effect->GetTransform().SetLocalScale(IsScale ? owner.LocalScale() : Vector3::One);
}

Vector3 VantorCmtEffectOnPos::GetEffectPosition() const {
    using Formation = VantorBattleFormation;
    // The TARGET cases need a target in the timeline. The middle of a side is found by the ForceID
    // alone, a row or its front also by the FormationID.
    switch (PosType) {
    case EffectPosType::SELF_COLUMN: return Formation::GetColumnFrontPos(OwnerCtrl->ForceID, OwnerCtrl->FormationID);
    case EffectPosType::SELF_ROW_CENTER: return Formation::GetRowCenter(OwnerCtrl->ForceID, OwnerCtrl->FormationID);
    case EffectPosType::SELF_FORMATION_CENTER: return Formation::GetFormationCenterPos(OwnerCtrl->ForceID);
    case EffectPosType::TARGET_COLUMN: return Formation::GetColumnFrontPos(TargetCtrl->ForceID, TargetCtrl->FormationID);
    case EffectPosType::TARGET_ROW_CENTER: return Formation::GetRowCenter(TargetCtrl->ForceID, TargetCtrl->FormationID);
    case EffectPosType::TARGET_FORMATION_CENTER: return Formation::GetFormationCenterPos(TargetCtrl->ForceID);
    case EffectPosType::SCENE_CENTER: return Formation::SceneCenter();
    }
    // Reached only if PosType holds a number outside 0 to 6.
    return {};
}

void VantorCmtEffectOnPos::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    // With a DelayReleaseTime of 2, an effect whose command ends at second 5 is released at second
    // 7, or at second 5 with `immediately`.
    EndEffect(immediately ? 0 : DelayReleaseTime);
}

static const Class<VantorCmtEffectOnPos::EffectPosType> s_EffectPosType("VantorCmtEffectOnPos.EffectPosType");

const Class<VantorCmtEffectOnPos> VantorCmtEffectOnPos::s_Class("VantorCmtEffectOnPos", [](Builder<VantorCmtEffectOnPos>& c) {
    c.Base<VantorCmtEffect>();
    c.Saved("PosType", &VantorCmtEffectOnPos::PosType);
    c.Saved("DelayReleaseTime", &VantorCmtEffectOnPos::DelayReleaseTime);
    c.Saved("IsScale", &VantorCmtEffectOnPos::IsScale);
});
