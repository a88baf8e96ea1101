#pragma once

#include "engine/object/Behaviour.h"

// Where sounds are heard from. Several may exist; the one that is switched on counts, and of several such the newest.
// Without any, nothing is heard.
class AudioListener : public Behaviour {
public:
    static AudioListener* Current();

    // Of everything.
    static float MasterVolume();
    static void SetMasterVolume(float volume);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<AudioListener> s_Class;
};
