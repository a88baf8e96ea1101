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
    c.Saved("ResetWhenDisable", &EnvLightingUpdater::ResetWhenDisable);  // restores the light from before; else the next scene has this one
});
