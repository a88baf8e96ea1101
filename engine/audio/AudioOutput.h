#pragma once

#include <memory>
#include <vector>

class AudioSource;

// Lets the sounds that play be heard: mixes them on the sound device, which is opened when the first one begins. Nothing
// else depends on it, so the game runs the same without a device.
class AudioOutput {
public:
    // Sounds are only heard if they begin after this call.
    static void Allow();

    // Lets a source be heard that has begun to play.
    static void Add(AudioSource& source);
    // Once a frame, when everything has moved: brings what is heard in line with sources and listener.
    static void RunFrame();
    static void SetPaused(bool paused);

private:
    class Device;
    class Voice;
    static std::vector<std::unique_ptr<Voice>>& Voices();
};
