#include "engine/draw/Light.h"

#include "engine/draw/CameraRender.h"

void Light::OnEnabled() { CameraRender::Add(*this); }
void Light::OnDisabled() { CameraRender::Remove(*this); }

const Class<Light> Light::s_Class("Light", [](Builder<Light>& c) {
    c.Base<Behaviour>();
    c.Saved("Color", &Light::m_Color);
    c.Saved("Intensity", &Light::m_Intensity);
    c.Saved("BounceIntensity", &Light::m_BounceIntensity);
    c.Saved("CullingMask", &Light::m_CullingMask);
    c.Property("color", &Light::GetColor, &Light::SetColor);
    c.Property("intensity", &Light::Intensity, &Light::SetIntensity);
    c.Property("bounceIntensity", &Light::BounceIntensity, &Light::SetBounceIntensity);
    c.Property("cullingMask", &Light::CullingMask, &Light::SetCullingMask);
});
