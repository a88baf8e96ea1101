/*
 * Starts an effect below a fixed node of the battle's UI. If that node isn't found, Play logs an
 * error and begins no effect.
 */
#include "client/battle/commands/VantorCmtUIEffect.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"

void VantorCmtUIEffect::Play() {
    VantorCmtBase::Play();
    SceneObject* const node = SceneObject::Find("UICanvas/GUIRoot/UI_Battle_Effects_Panel/Node_EffectsParent");
    if (!node) {
        Log::Error("[VantorCmtUIEffect]no UI node:UICanvas//GUIRoot//UI_Battle_Effects_Panel//Node_EffectsParent");
        return;
    }
    PoolCtrl* const effect = BeginEffect(node, false);
    if (!effect)
        return;
    effect->GetSceneObject().SetParent(node);
    // A local position counts from the parent, so this comes after SetParent.
    effect->GetTransform().SetLocalPosition({});
}

void VantorCmtUIEffect::Stop(bool immediately) {
    VantorCmtEffect::Stop(immediately);
    // There is no delay, even if immediately is false.
    EndEffect(0);
}

const Class<VantorCmtUIEffect> VantorCmtUIEffect::s_Class("VantorCmtUIEffect", [](Builder<VantorCmtUIEffect>& c) {
    c.Base<VantorCmtEffect>();
});
