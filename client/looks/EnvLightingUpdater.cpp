#include "client/looks/EnvLightingUpdater.h"

#include "engine/draw/RenderSettings.h"
#include "engine/object/Class.h"

void EnvLightingUpdater::OnEnabled() { SavedAmbientColor = RenderSettings::AmbientColor; }
void EnvLightingUpdater::OnFrame() { RenderSettings::AmbientColor = AmbientColor; }
void EnvLightingUpdater::OnDisabled() {
    if (ResetWhenDisable)
        RenderSettings::AmbientColor = SavedAmbientColor;
}

const Class<EnvLightingUpdater> EnvLightingUpdater::s_Class("EnvLightingUpdater", [](Builder<EnvLightingUpdater>& c) {
    c.Base<Behaviour>();
    c.Saved("AmbientColor", &EnvLightingUpdater::AmbientColor);
    // Restores the former ambient light when the component is disabled. If false, AmbientColor stays in effect.
    c.Saved("ResetWhenDisable", &EnvLightingUpdater::ResetWhenDisable);
});
