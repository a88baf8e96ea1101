#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On a camera's object: what that camera sees behind everything when it clears to the sky.
class SkyBox : public Behaviour {
public:
    Material* GetMaterial() const { return m_Material.Get(); }
    void SetMaterial(Material* material) { m_Material = material; }

private:
    static const Class<SkyBox> s_Class;

    Use<Material> m_Material;
};
