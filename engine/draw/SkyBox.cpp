/*
 * Registers SkyBox as a Behaviour whose Material is set through SetMaterial.
 */
#include "engine/draw/SkyBox.h"

#include "engine/object/Class.h"

const Class<SkyBox> SkyBox::s_Class("SkyBox", [](Builder<SkyBox>& c) {
    c.Base<Behaviour>();
    c.Field("Material", &SkyBox::m_Material, &SkyBox::SetMaterial);
});
