#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The bytes of a WAV file with a tone. `rate` is in samples a second, `loudness` from 0 to 1 for each channel.
std::string ToneFile(float seconds, int rate = 8000, const std::vector<float>& loudness = {0.5f});
// The bytes of a WAV file with these samples.
std::string WavFile(const std::vector<std::int16_t>& samples, int rate, int channels);
