/*
 * Holds a sound file's bytes and measures their length once, by briefly opening a SoundReader,
 * whether the clip is constructed or read from storage.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/SoundReader.h"
#include "engine/object/Class.h"

#include <utility>

AudioClip::AudioClip(std::string file) : m_File(std::move(file)) { TakeFile(); }

void AudioClip::TakeFile() {
    const SoundReader sound(m_File);
    // For example, 66150 frames at 44100 a second give 1.5.
    m_Length = static_cast<float>(static_cast<double>(sound.FrameCount()) / sound.Rate());
}

const Class<AudioClip> AudioClip::s_Class("AudioClip", [](Builder<AudioClip>& c) {
    c.Base<Asset>();
    c.Saved("File", &AudioClip::m_File);
    c.MadeFrom(".wav .ogg .flac .mp3 .opus", "File");
    c.AfterRead<&AudioClip::TakeFile>();
    c.Property("Length", &AudioClip::Length);
});
