/*
 * Registers a camera's design size and its fitted flag, which CameraFovAdapter reads before it
 * widens the view.
 */
#include "client/camera/AdjustCamFovCfg.h"

#include "engine/object/Class.h"

const Class<AdjustCamFovCfg> AdjustCamFovCfg::s_Class("AdjustCamFovCfg", [](Builder<AdjustCamFovCfg>& c) {
    c.Base<Behaviour>();
    c.Saved("DefaultWidth", &AdjustCamFovCfg::DefaultWidth);
    c.Saved("DefaultHeight", &AdjustCamFovCfg::DefaultHeight);
    c.Saved("IsAdjust", &AdjustCamFovCfg::IsAdjust);
});
