#pragma once

#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

#include <cstdint>

template <class T> class Class;

// A far light, like the sun: shines along its object's forward axis on everything in the layers of its CullingMask. Of
// several lights on a layer, only the one with the highest Intensity shines. Only seen on materials whose shader uses light,
// such as Model/Lit.
class Light : public Behaviour {
public:
    const Color& GetColor() const { return m_Color; }
    void SetColor(const Color& color) noexcept { m_Color = color; }
    float Intensity() const { return m_Intensity; }  // a factor for the colour
    void SetIntensity(float intensity) noexcept { m_Intensity = intensity; }
    float BounceIntensity() const { return m_BounceIntensity; }  // has no effect
    void SetBounceIntensity(float intensity) noexcept { m_BounceIntensity = intensity; }
    std::uint32_t CullingMask() const { return m_CullingMask; }  // the layers that the light shines on, a bit for each
    void SetCullingMask(std::uint32_t layers) { m_CullingMask = layers; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class CameraRender;

    static const Class<Light> s_Class;

    Color m_Color = Color::White;
    float m_Intensity = 1, m_BounceIntensity = 1;
    std::uint32_t m_CullingMask = 0xFFFFFFFF;
};
