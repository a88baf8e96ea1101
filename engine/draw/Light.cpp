/*
 * Hands a light to CameraRender when it is enabled and takes it out again when it is disabled. Its
 * values are registered by name as fields.
 */
#include "engine/draw/Light.h"

#include "engine/draw/CameraRender.h"
#include "engine/object/Class.h"

void Light::OnEnabled() { CameraRender::Add(*this); }
void Light::OnDisabled() { CameraRender::Remove(*this); }

const Class<Light> Light::s_Class("Light", [](Builder<Light>& c) {
    c.Base<Behaviour>();
    c.Field("Color", &Light::m_Color, &Light::SetColor);
    c.Field("Intensity", &Light::m_Intensity, &Light::SetIntensity);
    c.Field("BounceIntensity", &Light::m_BounceIntensity, &Light::SetBounceIntensity);
    c.Field("CullingMask", &Light::m_CullingMask, &Light::SetCullingMask);
});
