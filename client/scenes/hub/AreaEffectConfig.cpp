#include "client/scenes/hub/AreaEffectConfig.h"

#include "engine/model/Animator.h"
#include "engine/object/Class.h"

void AreaEffectConfig::StartEffect() const {
    if (m_EffectAnimator && !m_StartParam.empty())
        m_EffectAnimator->SetBool(m_StartParam, true);
}

void AreaEffectConfig::StopEffect() const {
    if (!m_EffectAnimator)
        return;
    if (!m_StartParam.empty())
        m_EffectAnimator->SetBool(m_StartParam, false);
    if (!m_StopParam.empty())
        m_EffectAnimator->SetBool(m_StopParam, true);
}

void AreaEffectConfig::Update() const {
    if (m_EffectAnimator && !m_StopParam.empty() && m_EffectAnimator->GetBool(m_StopParam) &&
        m_EffectAnimator->CurrentState().IsName("Default"))
        m_EffectAnimator->SetBool(m_StopParam, false);
}

const Class<AreaEffectConfig> AreaEffectConfig::s_Class("AreaEffectConfig", [](Builder<AreaEffectConfig>& c) {
    c.Saved("m_EffectAnimator", &AreaEffectConfig::m_EffectAnimator);
    c.Saved("m_StartDelayTime", &AreaEffectConfig::m_StartDelayTime);  // seconds from entering the area
    c.Saved("m_StartParam", &AreaEffectConfig::m_StartParam);          // the animator's bool parameter that starts the effect
    c.Saved("m_StopDelayTime", &AreaEffectConfig::m_StopDelayTime);    // seconds from leaving the area
    c.Saved("m_StopParam", &AreaEffectConfig::m_StopParam);            // the animator's bool parameter that ends the effect
});
