/*
 * Builds WAV files in memory: ToneFile computes a 440 Hz sine with the channels interleaved, and
 * WavFile puts the header for 16-bit PCM before the samples.
 */
#include "tests/audio/Sounds.h"

#include <cmath>

namespace {

// Copies the number as it lies in memory, so the type of the argument decides the width of the
// header field. WAV expects little-endian numbers.
template <class T> void Append(std::string& file, T number) { file.append(reinterpret_cast<const char*>(&number), sizeof number); }

}  // namespace

std::string WavFile(const std::vector<std::int16_t>& samples, int rate, int channels) {
    const auto size = static_cast<std::uint32_t>(samples.size() * sizeof samples[0]);
    std::string file = "RIFF";
    // This size leaves out the 8 bytes up to its own end: 44 bytes of header less 8 are 36.
    Append(file, size + 36);
    file += "WAVEfmt ";
    Append(file, std::uint32_t{16});
    Append(file, std::uint16_t{1});
    Append(file, static_cast<std::uint16_t>(channels));
    Append(file, static_cast<std::uint32_t>(rate));
    Append(file, static_cast<std::uint32_t>(rate * channels * 2));
    Append(file, static_cast<std::uint16_t>(channels * 2));
    Append(file, std::uint16_t{16});
    file += "data";
    Append(file, size);
    file.append(reinterpret_cast<const char*>(samples.data()), size);
    return file;
}

std::string ToneFile(float seconds, int rate, const std::vector<float>& loudness) {
    std::vector<std::int16_t> samples;
    for (int i = 0; i < static_cast<int>(std::lround(seconds * static_cast<float>(rate))); ++i)
        for (const float one : loudness)
            samples.push_back(static_cast<std::int16_t>(32767 * one * std::sin(440 * 6.2831853 * i / rate)));
    return WavFile(samples, rate, static_cast<int>(loudness.size()));
}
