#pragma once

#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

// While it is enabled, the ambient light of all scenes has its colour.
class EnvLightingUpdater final : public Behaviour {
public:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<EnvLightingUpdater> s_Class;

    Color AmbientColor{0, 0, 0, 0};
    bool ResetWhenDisable = false;
    Color SavedAmbientColor{0, 0, 0, 0};
};
