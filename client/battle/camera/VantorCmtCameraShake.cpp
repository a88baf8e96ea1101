/*
 * Hands the whole shake to a single CameraShakeTimer that lasts as long as the command, End -
 * Start seconds, and clears the camera's offset when the base class breaks that timer off before
 * it has finished.
 */
#include "client/battle/camera/VantorCmtCameraShake.h"

#include "client/camera/CameraModule.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtCameraShake::Begin(CameraModule& hub, TimerMgr& timers) {
    timers.AddTimer(std::make_shared<CameraShakeTimer>(0.0f, End - Start, ShakeType, Amplitude, Frequency, Acceleration));
}

void VantorCmtCameraShake::PutBack(CameraModule& hub) {
    // Only the offset that belongs to ShakeType is cleared, the other is left as it is.
    if (ShakeType == eShakeType::ZoomInAndOut)
        hub.SetFovOffset(0);
    else
        hub.SetParentPosOffset({});
}

const Class<VantorCmtCameraShake> VantorCmtCameraShake::s_Class("VantorCmtCameraShake", [](Builder<VantorCmtCameraShake>& c) {
    c.Base<VantorCmtCameraTimers>();
    c.Saved("ShakeType", &VantorCmtCameraShake::ShakeType);
    c.Saved("Amplitude", &VantorCmtCameraShake::Amplitude);
    c.Saved("Frequency", &VantorCmtCameraShake::Frequency);
    c.Saved("Acceleration", &VantorCmtCameraShake::Acceleration);
});
