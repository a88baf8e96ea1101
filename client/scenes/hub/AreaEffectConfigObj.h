#pragma once

#include "client/scenes/hub/AreaEffectConfig.h"
#include "engine/object/Behaviour.h"

#include <vector>

// What happens in an area of the town while the player is there, such as lanterns that light up. Stands on the object
// with the area's trigger, such as that of a NodeRange. Only works in a scene with a GameTownSceneControl.
class AreaEffectConfigObj final : public Behaviour {
public:
    bool IsPlayerThere = false;  // set by GameTownSceneControl

    const std::vector<AreaEffectConfig>& Configs() const { return m_Configs; }

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<AreaEffectConfigObj> s_Class;

    std::vector<AreaEffectConfig> m_Configs;
};
