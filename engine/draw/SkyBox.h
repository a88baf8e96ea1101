#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On a camera's object: what that camera sees behind everything while its Clearing is Sky. The material needs a shader for
// skies, such as Sky/Gradient.
class SkyBox : public Behaviour {
public:
    Material* GetMaterial() const { return m_Material.Get(); }
    void SetMaterial(Material* material) { m_Material = material; }

private:
    static const Class<SkyBox> s_Class;

    Use<Material> m_Material;
};
