/*
 * Tracks the enabled listeners in a list shared by all of them, whose last entry is the current
 * one, beside one master volume for all sounds.
 */
#include "engine/audio/AudioListener.h"

#include "engine/object/Class.h"

#include <vector>

namespace {

std::vector<AudioListener*> s_On;  // in the order in which they were enabled
float s_MasterVolume = 1;

}  // namespace

AudioListener* AudioListener::Current() { return s_On.empty() ? nullptr : s_On.back(); }

float AudioListener::MasterVolume() { return s_MasterVolume; }
void AudioListener::SetMasterVolume(float volume) { s_MasterVolume = volume; }

void AudioListener::OnEnabled() { s_On.push_back(this); }
// Erased wherever it stands: with A, B, C enabled, disabling C makes B current.
void AudioListener::OnDisabled() { std::erase(s_On, this); }

const Class<AudioListener> AudioListener::s_Class("AudioListener", [](Builder<AudioListener>& c) {
    c.Base<Behaviour>();
    c.Property("MasterVolume", &AudioListener::MasterVolume, &AudioListener::SetMasterVolume);
});
