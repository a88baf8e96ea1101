#pragma once

#include "engine/draw/Material.h"
#include "engine/math/Matrix.h"
#include "engine/object/Behaviour.h"

#include <cstdint>

template <class T> class Class;

// Throws a material along its forward axis onto all opaque models in its way, as a slide projector does. The material needs a
// shader that is made for this, such as Shadow/Projector. Layers in IgnoredLayers are left out.
class Projector : public Behaviour {
public:
    Material* GetMaterial() const { return m_Material.Get(); }
    void SetMaterial(Material* material) { m_Material = material; }
    std::uint32_t IgnoredLayers() const { return m_IgnoredLayers; }  // a bit for each layer
    void SetIgnoredLayers(std::uint32_t layers) { m_IgnoredLayers = layers; }
    bool IsOrthographic() const { return m_Orthographic; }  // true: the picture has the same size at any distance
    void SetOrthographic(bool on) { m_Orthographic = on; }
    float OrthographicSize() const { return m_OrthographicSize; }  // half the picture's height in units, if Orthographic is true
    void SetOrthographicSize(float size) { m_OrthographicSize = size; }
    float FieldOfView() const { return m_FieldOfView; }  // vertical, in degrees, unless Orthographic is true
    void SetFieldOfView(float degrees) { m_FieldOfView = degrees; }
    float Aspect() const { return m_Aspect; }  // the picture's width divided by its height
    void SetAspect(float aspect) { m_Aspect = aspect; }
    float Near() const { return m_Near; }  // nothing nearer than this gets the picture
    void SetNear(float distance) { m_Near = distance; }
    float Far() const { return m_Far; }  // nothing farther away than this gets the picture
    void SetFar(float distance) { m_Far = distance; }

    // From the world to the slide: x and y 0 to 1 over its picture, z 0 to 1 from near to far.
    Matrix WorldToSlide() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class CameraRender;

    static const Class<Projector> s_Class;

    Use<Material> m_Material;
    std::uint32_t m_IgnoredLayers = 0;
    bool m_Orthographic = false;
    float m_OrthographicSize = 10, m_FieldOfView = 60, m_Aspect = 1, m_Near = 0.1f, m_Far = 100;
};
