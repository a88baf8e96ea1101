/*
 * Works out a sine wave in each timer step and hands it to the CameraModule as an offset, either
 * to the field of view or to the position of the camera's parent. NextWave also changes the
 * amplitude step by step. Without a camera the time still runs on, but nothing is moved.
 */
#include "client/battle/camera/CameraShakeTimer.h"

#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

#include <cmath>

CameraShakeTimer::CameraShakeTimer(float delay, float duration, eShakeType shakeType, float amplitude, float frequency, float acceleration)
    : Timer(delay, duration),
      ShakeDuration(duration),
      ShakeMode(shakeType),
      ShakeAmplitude(amplitude),
      ShakeFrequency(frequency),
      AmplitudeRate(acceleration),
      AmplitudePositive(!(amplitude < 0)) {}

void CameraShakeTimer::OnTimerUpdate(float stepTime) {
    // The last step puts the camera back, also when rounding lets it come a moment too early.
    const float wave = ShakeTime < ShakeDuration && !IsFinish() ? NextWave(stepTime) : 0;
    // Added after the wave was taken, so the first wave is sin(0) = 0 and the shake starts without
    // a jump.
    ShakeTime += stepTime;
    const auto hub = CameraModule::Instance();
    const Camera* const camera = hub ? hub->GetCamera() : nullptr;
    if (!camera)
        return;
    switch (ShakeMode) {
    case eShakeType::ZoomInAndOut: hub->SetFovOffset(wave * camera->FieldOfView()); break;
    case eShakeType::LeftAndRight: hub->SetParentPosOffset(camera->GetTransform().Right() * wave); break;
    default: hub->SetParentPosOffset(camera->GetTransform().Up() * wave);
    }
}

float CameraShakeTimer::NextWave(float stepTime) {
    constexpr float FullCircle = 6.2831855f;
    ShakeAmplitude += AmplitudeRate * stepTime;
    // An amplitude that reaches or crosses zero is held there, or the waves would grow again with
    // the opposite sign. From 1 with an acceleration of -0.5, that happens after 2 seconds.
    if (AmplitudePositive ? ShakeAmplitude <= 0 : ShakeAmplitude >= 0)
        ShakeAmplitude = 0;
    return std::sin(ShakeTime * (ShakeFrequency * FullCircle)) * ShakeAmplitude;
}

void CameraShakeTimer::Stop() {
    Timer::Stop();
    if (const auto hub = CameraModule::Instance())
        hub->SetParentPosOffset({});
}

static const Class<eShakeType> s_ShakeType("eShakeType");
