#include "client/battle/camera/CamCfg.h"

#include "engine/draw/EditorOverlay.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

// Shows scene editors this object in red, and in green where the camera will be if no ancestor of this object is turned.
void CamCfg::OnLateFrame() {
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
    const Vector3 place = GetTransform().Position(), eye = place - GetTransform().Rotation() * offset_config;
    EditorOverlay::DrawSphere(place, 0.5f, red);
    EditorOverlay::DrawSphere(eye, 0.5f, green);
    EditorOverlay::DrawLine(place, eye, green);
}

const Class<CamCfg> CamCfg::s_Class("CamCfg", [](Builder<CamCfg>& c) {
    c.Base<Behaviour>();
    c.Saved("offset_config", &CamCfg::offset_config);
    c.Saved("vectorSmooth", &CamCfg::vectorSmooth);
    c.Saved("rotationSmooth", &CamCfg::rotationSmooth);
});
