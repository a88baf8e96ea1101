/*
 * Registers the three swing settings as saved values; the component itself does nothing in a
 * frame, it only holds them.
 */
#include "client/camera/GravityCameraCfg.h"

#include "engine/object/Class.h"

const Class<GravityCameraCfg> GravityCameraCfg::s_Class("GravityCameraCfg", [](Builder<GravityCameraCfg>& c) {
    c.Base<Behaviour>();
    c.Saved("XSpeed", &GravityCameraCfg::XSpeed);
    c.Saved("YSpeed", &GravityCameraCfg::YSpeed);
    c.Saved("SmoothRotateSpeed", &GravityCameraCfg::SmoothRotateSpeed);
});
