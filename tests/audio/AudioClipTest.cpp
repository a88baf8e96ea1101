/*
 * Checks that sounds can be read in each of the listed formats, and that damaged or extreme files
 * end in a FormatError instead of a crash or an endless sound. Encoded makes the good files with
 * libsndfile, going through a temporary file. The tests then read them back through AudioClip and
 * SoundReader, whole, from the middle, or after random damage.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/SoundReader.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "tests/Fuzz.h"
#include "tests/audio/Sounds.h"

#include <gtest/gtest.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <stdexcept>
#include <string>
#include <vector>

#include <unistd.h>

namespace {

// Returns a sound file in this format (SF_FORMAT_...), with a tone of one second.
std::string Encoded(int format) {
    // The process id keeps test programs that run at the same time from writing to the same file.
    const std::string path = testing::TempDir() + "omni-encoded-" + std::to_string(::getpid());
    SF_INFO info{.samplerate = 48000, .channels = 1, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    // There is no handle to ask after a failure; given null, sf_strerror tells why the last
    // sf_open failed.
    if (!file)
        throw std::runtime_error(sf_strerror(nullptr));
    std::vector<float> samples(48000);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = 0.5f * std::sin(0.05f * static_cast<float>(i));
    sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
    sf_close(file);
    std::string bytes = Files::ReadBytes(path);
    Files::Delete(path);
    return bytes;
}

constexpr int Formats[] = {SF_FORMAT_WAV | SF_FORMAT_FLOAT, SF_FORMAT_FLAC | SF_FORMAT_PCM_16, SF_FORMAT_OGG | SF_FORMAT_VORBIS,
                           SF_FORMAT_OGG | SF_FORMAT_OPUS, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III};

}  // namespace

TEST(AudioClip, HoldsSoundsOfAllUsualFormats) {
    for (const int format : Formats) {
        const AudioClip clip(Encoded(format));
        EXPECT_NEAR(clip.Length(), 1, 0.05) << format;
        SoundReader sound(clip.File());
        std::vector<std::int16_t> samples(24000);
        sound.Seek(12000);
        EXPECT_EQ(sound.Read(samples), samples.size()) << format;
        // The tone's peak of 0.5 is 16384 in samples of 16 bits. Lossy formats only come near it.
        EXPECT_NEAR(*std::max_element(samples.begin(), samples.end()), 16384, 2500) << format;
    }
}

TEST(AudioClip, RefusesWhatIsNoSoundOrBeyondMeasure) {
    const std::string good = ToneFile(0.5f);
    EXPECT_EQ(AudioClip(good).Length(), 0.5f);
    EXPECT_EQ(AudioClip(ToneFile(0)).Length(), 0);
    // After the 44 bytes of the header, 4000 bytes are 2000 samples of 16 bits, which last 0.25 s
    // at 8000 Hz.
    EXPECT_EQ(AudioClip(good.substr(0, 44 + 4000)).Length(), 0.25f);  // cut off: what is there can be heard

    std::string manyChannels = good;
    // In a WAV header, byte 22 begins the number of channels and byte 32 the size of a frame. 9
    // channels of 2 bytes make 18, so both fields agree, and the reason to refuse the file is the
    // number of channels.
    manyChannels[22] = 9;
    manyChannels[32] = 18;
    for (const std::string& bad :
         {std::string(), std::string("no sound"), good.substr(0, 20), manyChannels, ToneFile(0.1f, 100), ToneFile(0.001f, 2'000'000)})
        EXPECT_THROW(AudioClip{bad}, FormatError) << bad.size();
}

// Whatever a file holds, it becomes an error or a sound that ends.
TEST(AudioClip, SurvivesDamage) {
    // The fixed seed makes each run damage the files in the same way.
    std::mt19937 random(7);
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 100);
    std::vector<std::int16_t> samples(8192);
    for (const int format : Formats) {
        const std::string good = Encoded(format);
        for (int round = 0; round < rounds; ++round) {
            std::string bad = good;
            // Changes 1 to 8 bytes. The first, third and so on lie within the first 200 bytes,
            // where the headers are; the others can be anywhere.
            for (unsigned i = 0, count = 1 + random() % 8; i < count; ++i)
                bad[random() % (i % 2 ? bad.size() : std::min<std::size_t>(bad.size(), 200))] = static_cast<char>(random());
            if (random() % 4 == 0)
                bad.resize(random() % bad.size());
            try {
                SoundReader sound(bad);
                // A sound of one second needs about six pieces of 8192 samples, so one that
                // reaches 1000 pieces counts as endless.
                for (int piece = 0; sound.Read(samples); ++piece)
                    ASSERT_LT(piece, 1000);
                sound.Seek(sound.FrameCount() / 2);
                sound.Read(samples);
            } catch (const FormatError&) {
            }
        }
    }
}
