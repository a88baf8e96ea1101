/*
 * Keeps playback as plain arithmetic on the unscaled clock, without asking a sound device. The
 * position is m_Position plus the time since m_Since, times the pitch, so a change of pitch or
 * loop has to call Settle first. Play hands the source to AudioOutput, which from then on follows
 * its state and m_Beginnings.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioOutput.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

#include <cmath>

void AudioSource::SetClip(AudioClip* clip) {
    // Null goes on to Stop even if the clip is null already.
    if (m_Clip.Get() == clip && clip)
        return;
    Stop();
    m_Clip = clip;
}

void AudioSource::Play() {
    Stop();
    if (!m_Clip || !IsActiveAndEnabled())
        return;
    m_State = State::Playing;
    m_Position = 0;
    m_Since = Clock::ExactUnscaledTime();
    // Lets AudioOutput notice a clip replayed between two frames, when the state is Playing both
    // times.
    ++m_Beginnings;
    AudioOutput::Add(*this);
}

void AudioSource::Stop() { m_State = State::Stopped; }

void AudioSource::Pause() {
    // A clip that has run out becomes Stopped here, so it can't be paused and resumed.
    Settle();
    if (m_State == State::Playing)
        m_State = State::Paused;
}

void AudioSource::Resume() {
    if (m_State != State::Paused)
        return;
    m_State = State::Playing;
    m_Since = Clock::ExactUnscaledTime();
}

double AudioSource::Position() const {
    if (m_State == State::Stopped || !m_Clip)
        return 0;
    double position = m_Position;
    // From 1 second, at pitch 1.5, 2 seconds later: 4.
    if (m_State == State::Playing)
        position += (Clock::ExactUnscaledTime() - m_Since) * m_Pitch;
    const double length = m_Clip->Length();
    return m_Loop && length > 0 ? std::fmod(position, length) : position;
}

// Rounds the position to a float, as routines do with the time that they have waited: so a clip ends with the frame that lasts exactly
// up to its end, and not one later.
bool AudioSource::IsPlaying() const {
    return m_State == State::Playing && m_Clip && (m_Loop || static_cast<float>(Position()) < m_Clip->Length());
}

void AudioSource::Settle() {
    if (m_State != State::Playing)
        return;
    // Without this, turning on Loop later would bring an ended clip back to life.
    if (!IsPlaying())
        return Stop();
    m_Position = Position();
    m_Since = Clock::ExactUnscaledTime();
}

void AudioSource::SetPitch(float pitch) {
    // The time up to now counts at the old pitch.
    Settle();
    // NaN fails the comparison, so it becomes 0 as well.
    m_Pitch = pitch > 0 && std::isfinite(pitch) ? pitch : 0;
}

void AudioSource::SetLoop(bool loop) {
    if (loop == m_Loop)
        return;
    // Settles by the old setting: a looping 2-second clip at 5 seconds is stored at 1, and plays
    // on to its end once Loop is off.
    Settle();
    m_Loop = loop;
    // AudioOutput has decoded ahead, by the old setting.
    if (m_State != State::Stopped)
        ++m_Beginnings;
}

void AudioSource::OnAppPaused(bool paused) { AudioOutput::SetPaused(paused); }

static const Class<AudioRolloffMode> s_Rolloff("AudioRolloffMode");

const Class<AudioSource> AudioSource::s_Class("AudioSource", [](Builder<AudioSource>& c) {
    c.Base<Behaviour>();
    c.Field("Clip", &AudioSource::m_Clip, &AudioSource::SetClip);  // a new clip ends what plays
    c.Field("Volume", &AudioSource::m_Volume, &AudioSource::SetVolume);
    c.Field("Pitch", &AudioSource::m_Pitch, &AudioSource::SetPitch);
    c.Field("Loop", &AudioSource::m_Loop, &AudioSource::SetLoop);
    c.Field("SpatialBlend", &AudioSource::m_SpatialBlend, &AudioSource::SetSpatialBlend);
    c.Field("MinDistance", &AudioSource::m_MinDistance, &AudioSource::SetMinDistance);
    c.Field("MaxDistance", &AudioSource::m_MaxDistance, &AudioSource::SetMaxDistance);
    c.Field("Rolloff", &AudioSource::m_Rolloff, &AudioSource::SetRolloff);
    // Puts a stored pitch through the same check as one that is set.
    c.AfterRead<&AudioSource::TakeStored>();
    c.Function("Play", &AudioSource::Play);
    c.Function("Stop", &AudioSource::Stop);
    c.Function("Pause", &AudioSource::Pause);
    c.Function("Resume", &AudioSource::Resume);
    c.Property("IsPlaying", &AudioSource::IsPlaying);
});
