#pragma once

#include "client/scenes/hub/AreaEffectConfig.h"
#include "engine/object/Behaviour.h"

#include <vector>

// What happens in a place while the player is there, such as lanterns that light up. Stands on the object with the area's trigger.
class AreaEffectConfigObj final : public Behaviour {
public:
    bool IsPlayerThere = false;  // set by who knows of the player

    const std::vector<AreaEffectConfig>& Configs() const { return m_Configs; }

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<AreaEffectConfigObj> s_Class;

    std::vector<AreaEffectConfig> m_Configs;
};
