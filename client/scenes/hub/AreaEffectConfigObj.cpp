#include "client/scenes/hub/AreaEffectConfigObj.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void AreaEffectConfigObj::OnCreated() {
    for (std::size_t i = 0; i < m_Configs.size(); ++i)
        m_Configs[i].m_Name = Name() + "_" + std::to_string(i);
}

void AreaEffectConfigObj::OnFrame() {
    for (const AreaEffectConfig& config : m_Configs)
        config.Update();
}

// Ends the effects. Their animators may be on other objects, which stay: there, they would go on for ever.
void AreaEffectConfigObj::OnDestroyed() {
    if (IsPlayerThere)
        for (const AreaEffectConfig& config : m_Configs)
            config.StopEffect();
}

const Class<AreaEffectConfigObj> AreaEffectConfigObj::s_Class("AreaEffectConfigObj", [](Builder<AreaEffectConfigObj>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Configs", &AreaEffectConfigObj::m_Configs);
});
