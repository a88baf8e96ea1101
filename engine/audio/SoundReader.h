#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

// Decodes a sound file that lies in memory, piece by piece.
class SoundReader {
public:
    // The bytes must outlive the reader. Throws FormatError when they are no sound, damaged, or beyond its limits: two
    // channels, an hour, 4 to 192 kHz.
    explicit SoundReader(std::string_view file);
    ~SoundReader();

    int Channels() const { return m_Channels; }  // 1 or 2
    int Rate() const { return m_Rate; }          // frames a second; a frame has a sample for each channel
    std::int64_t FrameCount() const { return m_FrameCount; }

    // Returns the number of frames, fewer than fit only at the end.
    std::size_t Read(std::span<std::int16_t> samples);
    void Seek(std::int64_t frame);

private:
    struct Platform;
    std::unique_ptr<Platform> m_Platform;
    int m_Channels = 0, m_Rate = 0;
    std::int64_t m_FrameCount = 0;
};
