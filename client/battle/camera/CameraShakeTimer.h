#pragma once

#include "client/anim/Timer.h"

// What a shake changes: the position of the camera's parent object, along the camera's own axes, or the camera's field of view.
enum class eShakeType : int { LeftAndRight = 0, UpAndDown = 1, ZoomInAndOut = 2 };

// Shakes the main camera in waves, which grow or fade evenly. Once they have faded to nothing, it stays still.
class CameraShakeTimer final : public Timer {
public:
    // The amplitude is a distance, or for ZoomInAndOut a part of the field of view; its sign says in which direction
    // the shake begins. The acceleration is added to the amplitude in each second.
    CameraShakeTimer(float delay, float duration, eShakeType shakeType, float amplitude, float frequency, float acceleration);

    // Puts the rig back at once, but leaves the field of view as it is.
    void Stop() override;

protected:
    void OnTimerUpdate(float stepTime) override;

private:
    float NextWave(float stepTime);

    float ShakeTime = 0, ShakeDuration;
    eShakeType ShakeMode;
    float ShakeAmplitude, ShakeFrequency, AmplitudeRate;
    bool AmplitudePositive;  // in the beginning
};
