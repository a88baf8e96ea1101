#include "engine/draw/SkyBox.h"

const Class<SkyBox> SkyBox::s_Class("Skybox", [](Builder<SkyBox>& c) {
    c.Base<Behaviour>();
    c.Saved("Material", &SkyBox::m_Material);
    c.Property("material", &SkyBox::GetMaterial, &SkyBox::SetMaterial);
});
