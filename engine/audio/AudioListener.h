#pragma once

#include "engine/object/Behaviour.h"

// Where sounds are heard from. Of several enabled listeners, the one that was enabled last counts. Without any, nothing is heard. The
// game's AudioManager has its own listener, on the object "AudioListener", and disables those of the scenes.
class AudioListener : public Behaviour {
public:
    static AudioListener* Current();

    // A factor for the volume of all sounds.
    static float MasterVolume();
    static void SetMasterVolume(float volume);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<AudioListener> s_Class;
};
