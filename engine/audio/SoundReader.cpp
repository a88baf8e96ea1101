/*
 * Decodes a sound held in memory with libsndfile, which reaches the bytes through the callbacks in
 * s_Access. The constructor opens the sound and checks its limits, then Read and Seek work on the
 * one open handle and share its position. Samples pass through a float buffer that is kept between
 * reads.
 */
#include "engine/audio/SoundReader.h"

#include "engine/base/Errors.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

namespace {

constexpr int MinRate = 4000, MaxRate = 192000;
constexpr std::int64_t MaxSeconds = 60 * 60;

// The file as the library sees it.
struct Bytes {
    std::string_view All;
    sf_count_t Position = 0;

    sf_count_t Size() const { return static_cast<sf_count_t>(All.size()); }
    static Bytes& Of(void* user) { return *static_cast<Bytes*>(user); }
};

SF_VIRTUAL_IO s_Access{
    .get_filelen = [](void* user) { return Bytes::Of(user).Size(); },
    .seek =
        [](sf_count_t offset, int whence, void* user) {
            Bytes& bytes = Bytes::Of(user);
            const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? bytes.Position : bytes.Size();
            // Position stays within 0 and Size, which the read callback relies on for the count of
            // bytes left.
            return bytes.Position = std::clamp<sf_count_t>(base + offset, 0, bytes.Size());
        },
    .read =
        [](void* into, sf_count_t count, void* user) {
            Bytes& bytes = Bytes::Of(user);
            // With 100 bytes and the position at 90, a request for 20 gets 10; at the end it gets
            // 0.
            count = std::clamp<sf_count_t>(count, 0, bytes.Size() - bytes.Position);
            std::memcpy(into, bytes.All.data() + bytes.Position, static_cast<std::size_t>(count));
            bytes.Position += count;
            return count;
        },
    .write = [](const void*, sf_count_t, void*) -> sf_count_t { return 0; },
    .tell = [](void* user) { return Bytes::Of(user).Position; },
};

// NaN becomes silence: converting it to an integer is undefined behaviour.
std::int16_t ToSample(float value) {
    // NaN fails both comparisons and reaches the last 0. Louder values are clipped: 1.5 gives
    // 32767 and -2 gives -32767.
    return static_cast<std::int16_t>(value > -1 ? std::min(value, 1.0f) * 32767 : value <= -1 ? -32767 : 0);
}

}  // namespace

struct SoundReader::Platform {
    Bytes File;
    std::vector<float> Values;
    SNDFILE* Sound = nullptr;

    // Also runs when the constructor throws after opening, as m_Platform is complete by then.
    ~Platform() {
        if (Sound)
            sf_close(Sound);
    }
};

SoundReader::SoundReader(std::string_view file) : m_Platform(std::make_unique<Platform>()) {
    m_Platform->File.All = file;
    SF_INFO info{};
    // The library keeps the pointer to File for later reads, so File has to stay at its address on
    // the heap.
    m_Platform->Sound = sf_open_virtual(&s_Access, SFM_READ, &info, &m_Platform->File);
    if (!m_Platform->Sound)
        throw FormatError(std::string("This is no sound that can be read: ") + sf_strerror(nullptr));
    if (info.channels < 1 || info.channels > 2)
        throw FormatError("A sound has one or two channels, not " + std::to_string(info.channels) + ".");
    if (info.samplerate < MinRate || info.samplerate > MaxRate)
        throw FormatError("A sound has " + std::to_string(MinRate) + " to " + std::to_string(MaxRate) + " samples a second, not " +
                          std::to_string(info.samplerate) + ".");
    // Has to follow the check of the rate, which rules out dividing by zero. Whole seconds are
    // compared, so 3599.9 passes and 3600 doesn't.
    if (info.frames < 0 || info.frames / info.samplerate >= MaxSeconds)
        throw FormatError("A sound lasts at most an hour.");
    m_Channels = info.channels;
    m_Rate = info.samplerate;
    m_FrameCount = info.frames;
}

// Defined here because the header doesn't know the complete Platform.
SoundReader::~SoundReader() = default;

// Reads floats and converts them here, since the library doesn't scale the samples of float files to integers.
std::size_t SoundReader::Read(std::span<std::int16_t> samples) {
    std::vector<float>& values = m_Platform->Values;
    values.resize(samples.size());
    // Counts whole frames: 9 stereo samples have room for 4.
    const auto fits = static_cast<sf_count_t>(samples.size()) / m_Channels;
    // A negative result would become a huge unsigned count.
    const auto count = static_cast<std::size_t>(std::max<sf_count_t>(sf_readf_float(m_Platform->Sound, values.data(), fits), 0));
    std::transform(values.begin(), values.begin() + static_cast<std::ptrdiff_t>(count) * m_Channels, samples.begin(), ToSample);
    return count;
}

void SoundReader::Seek(std::int64_t frame) { sf_seek(m_Platform->Sound, frame, SEEK_SET); }
