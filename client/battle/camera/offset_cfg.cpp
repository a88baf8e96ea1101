/*
 * Registers the camera settings with the class system, each field under the name by which it is
 * saved.
 */
#include "client/battle/camera/offset_cfg.h"

#include "engine/object/Class.h"

const Class<offset_cfg> offset_cfg::s_Class("offset_cfg", [](Builder<offset_cfg>& c) {
    c.Saved("vectorOffset", &offset_cfg::vectorOffset);
    c.Saved("rotationOffset", &offset_cfg::rotationOffset);
    c.Saved("vectorSmooth", &offset_cfg::vectorSmooth);
    c.Saved("rotationSmooth", &offset_cfg::rotationSmooth);
});
