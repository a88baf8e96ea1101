#pragma once

#include "engine/object/Asset.h"

#include <string>

// A sound or piece of music: WAV, FLAC, Ogg Vorbis, Opus or MP3, mono or stereo. Kept as the file is, and decoded while
// it plays.
class AudioClip : public Asset {
public:
    AudioClip() = default;
    // From a file's bytes. Throws FormatError when SoundReader can't open them.
    explicit AudioClip(std::string file);

    float Length() const { return m_Length; }           // in seconds
    const std::string& File() const { return m_File; }  // the bytes of the sound file

private:
    static const Class<AudioClip> s_Class;

    void TakeFile();

    std::string m_File;
    float m_Length = 0;
};
