#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A WAV file of a tone with this many samples a second, loudness 0 to 1 for each channel.
std::string ToneFile(float seconds, int rate = 8000, const std::vector<float>& loudness = {0.5f});
// The bytes of a WAV file with these samples.
std::string WavFile(const std::vector<std::int16_t>& samples, int rate, int channels);
