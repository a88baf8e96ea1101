#pragma once

#include "client/audio/SoundID.h"

// Gives the button or toggle of its object a sound: at each click, or each change.
class PlaySoundID final : public Behaviour {
public:
    int soundID = SoundID::Default;  // its number in the sound table

    void PlayClickSound(SceneObject* control);

    void OnStarted() override;

private:
    static const Class<PlaySoundID> s_Class;
};
