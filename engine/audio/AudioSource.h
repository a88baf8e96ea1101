#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/object/Behaviour.h"

#include <cstdint>

// How the sound of a source in space fades between its minimum and maximum distance.
enum class AudioRolloffMode : int { Logarithmic = 0, Linear = 1 };

// Plays a clip when Play is called: equally loud everywhere or, with a SpatialBlend above 0, from where its object is. The clip runs on
// unscaled time, at the speed of the source's pitch, whether or not there is a sound device.
class AudioSource : public Behaviour {
public:
    AudioClip* Clip() const { return m_Clip.Get(); }
    void SetClip(AudioClip* clip);  // stops the present clip if this is another one; may be null

    // Plays the clip from its beginning. Without a clip, or when the component is disabled or its object inactive, this only stops the
    // sound.
    void Play();
    void Stop();             // ends the clip: Resume doesn't bring it back
    void Pause();            // halts the clip where it is, until Resume
    void Resume();           // a paused clip goes on from where it was
    bool IsPlaying() const;  // false when the clip is stopped, paused or at its end
    bool IsPaused() const { return m_State == State::Paused; }

    float Volume() const { return m_Volume; }  // 0: silent, 1: as loud as the clip
    void SetVolume(float volume) { m_Volume = volume; }
    float Pitch() const { return m_Pitch; }  // the speed, and with it the height of the tone; 0: stands still
    void SetPitch(float pitch);
    bool Loop() const { return m_Loop; }
    void SetLoop(bool loop);

    // 0: equally loud everywhere. 1: heard from the object's place.
    float SpatialBlend() const { return m_SpatialBlend; }
    void SetSpatialBlend(float blend) { m_SpatialBlend = blend; }
    float MinDistance() const { return m_MinDistance; }  // full volume up to here
    void SetMinDistance(float distance) { m_MinDistance = distance; }
    float MaxDistance() const { return m_MaxDistance; }  // fades no further from here on; silent with linear rolloff and SpatialBlend 1
    void SetMaxDistance(float distance) { m_MaxDistance = distance; }
    // How the sound fades from MinDistance to MaxDistance: evenly with Linear, fast at first with Logarithmic.
    AudioRolloffMode Rolloff() const { return m_Rolloff; }
    void SetRolloff(AudioRolloffMode rolloff) { m_Rolloff = rolloff; }

    // Seconds from the beginning of the clip; 0 when stopped. Goes on past the end of a clip that isn't repeated.
    double Position() const;

    void OnDisabled() override { Stop(); }
    void OnAppPaused(bool paused) override;

private:
    friend class AudioOutput;

    static const Class<AudioSource> s_Class;

    enum class State : std::uint8_t { Stopped, Playing, Paused };

    // Counts time anew from the present position, so that pitch or loop can change.
    void Settle();
    void TakeStored() { SetPitch(m_Pitch); }

    Use<AudioClip> m_Clip;
    float m_Volume = 1, m_Pitch = 1;
    bool m_Loop = false;
    float m_SpatialBlend = 0, m_MinDistance = 1, m_MaxDistance = 500;
    AudioRolloffMode m_Rolloff = AudioRolloffMode::Logarithmic;

    State m_State = State::Stopped;
    double m_Position = 0;   // in the clip, at the time `m_Since`
    double m_Since = 0;
    int m_Beginnings = 0;    // raised when AudioOutput has to begin again
};
