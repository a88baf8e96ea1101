#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

// Decodes a sound file that lies in memory, piece by piece.
class SoundReader {
public:
    // The bytes must outlive the reader. Throws FormatError when they don't begin like a sound file, or when the sound is beyond the
    // reader's limits: two channels, an hour, 4 to 192 kHz. Damage further on in the file may go unnoticed.
    explicit SoundReader(std::string_view file);
    ~SoundReader();

    int Channels() const { return m_Channels; }  // 1 or 2
    int Rate() const { return m_Rate; }          // frames a second; a frame has a sample for each channel
    std::int64_t FrameCount() const { return m_FrameCount; }

    // Reads the next frames. Returns their number: fewer than fit only at the end of the sound, or where the file is damaged.
    std::size_t Read(std::span<std::int16_t> samples);
    void Seek(std::int64_t frame);

private:
    struct Platform;
    std::unique_ptr<Platform> m_Platform;
    int m_Channels = 0, m_Rate = 0;
    std::int64_t m_FrameCount = 0;
};
