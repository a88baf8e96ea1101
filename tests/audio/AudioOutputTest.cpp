#include "engine/audio/AudioOutput.h"

#include "engine/app/MainLoop.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundReader.h"
#include "engine/base/Files.h"
#include "engine/device/App.h"
#include "engine/tween/Tween.h"
#include "tests/audio/Sounds.h"
#include "tests/frame/Witness.h"

#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <limits>
#include <sndfile.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {

// What comes out of the device, which is a file here: loudness of the left and right channel, in thousandths.
using Loudness = std::array<int, 2>;

class AudioOutputTest : public testing::Test {
protected:
    AudioOutputTest() {
        std::string folder = "/tmp/omni-sound-XXXXXX";
        m_Folder = mkdtemp(folder.data());
        Files::Write(
            m_Folder + "/conf",
            "[general]\ndrivers = wave\nchannels = stereo\nfrequency = 44100\nhrtf = false\n[wave]\nfile = " + m_Folder + "/heard.wav\n");
        ::setenv("ALSOFT_CONF", (m_Folder + "/conf").c_str(), 1);
    }
    ~AudioOutputTest() override { Files::DeleteFolder(m_Folder); }

    using Arrange = std::function<void(AudioSource&, AudioListener&)>;

    std::function<void(AudioSource&)> Halfway;

    // Plays for a moment in a process of its own, as the device only completes its file when the process ends. Returns what was heard, the
    // samples of both channels in turn.
    std::vector<std::int16_t> Record(const Arrange& arrange, float clipSeconds = 60, const std::vector<float>& channels = {0.5f}) {
        Files::Delete(m_Folder + "/heard.wav");
        EXPECT_EXIT(Play(arrange, clipSeconds, channels), testing::ExitedWithCode(0), "");
        const std::string file = Files::ReadBytes(m_Folder + "/heard.wav");
        SoundReader sound(file);
        std::vector<std::int16_t> samples(static_cast<std::size_t>(sound.FrameCount()) * 2);
        sound.Read(samples);
        return samples;
    }
    Loudness Hear(const Arrange& arrange, float clipSeconds = 60, const std::vector<float>& channels = {0.5f}) {
        const std::vector<std::int16_t> samples = Record(arrange, clipSeconds, channels);
        // The loudest moment, since the file begins and ends with silence.
        Loudness loudness{};
        const std::size_t moment = Rate / 20 * 2;
        for (std::size_t from = 0; from + moment <= samples.size(); from += moment)
            for (std::size_t channel = 0; channel < 2; ++channel) {
                double sum = 0;
                for (std::size_t i = from + channel; i < from + moment; i += 2)
                    sum += std::pow(samples[i] / 32768.0, 2);
                loudness[channel] = std::max(loudness[channel], static_cast<int>(1000 * std::sqrt(sum * 2 / static_cast<double>(moment))));
            }
        return loudness;
    }

    std::string m_Folder;
    static constexpr std::size_t Rate = 44100;

    [[noreturn]] void Play(const Arrange& arrange, float clipSeconds, const std::vector<float>& channels) {
        FrameLoop loop(0);
        loop.Run();
        AudioOutput::Allow();
        AudioListener* listener = SceneObject::Create("Listener")->AddComponent<AudioListener>();
        AudioSource* source = SceneObject::Create("Source")->AddComponent<AudioSource>();
        source->SetClip(new AudioClip(ToneFile(clipSeconds, 22050, channels)));
        arrange(*source, *listener);
        source->Play();
        // The device begins to open in the frame in which the sound begins. Once it is open, 1/3 s is recorded. The size of the
        // file measures that, however busy the machine is.
        const auto written = [this] {
            std::error_code missing;
            const std::uintmax_t size = std::filesystem::file_size(m_Folder + "/heard.wav", missing);
            return missing ? 0 : size;
        };
        while (!written())
            loop.Run();
        for (const std::uintmax_t half = written() + 60'000; written() < half;)
            loop.Run();
        if (Halfway)
            Halfway(*source);
        for (const std::uintmax_t end = written() + 60'000; written() < end;)
            loop.Run();
        std::exit(0);
    }
};

}  // namespace

TEST_F(AudioOutputTest, SoundsAreHeardAsLoudAsTheyAre) {
    const Loudness full = Hear([](AudioSource&, AudioListener&) {});
    EXPECT_GT(full[0], 150);
    EXPECT_NEAR(full[0], full[1], 5);
    const Loudness half = Hear([](AudioSource& source, AudioListener&) { source.SetVolume(0.5f); });
    EXPECT_NEAR(half[0], full[0] / 2, 10);
    const Loudness master = Hear([](AudioSource&, AudioListener&) { AudioListener::SetMasterVolume(0.5f); });
    EXPECT_NEAR(master[0], full[0] / 2, 10);
    EXPECT_EQ(Hear([](AudioSource&, AudioListener& listener) { listener.SetEnabled(false); }), (Loudness{0, 0}));
    // Two channels stay apart, and a click that repeats has no gaps.
    const Loudness left = Hear([](AudioSource& source, AudioListener&) { source.SetLoop(true); }, 0.01f, {0.5f, 0});
    EXPECT_GT(left[0], 150);
    EXPECT_LT(left[1], 5);
}

// To start this sound again, a decoder has to search through 20 MB of zeros.
TEST_F(AudioOutputTest, AClickThatRepeatsHoldsUpNobody) {
    SF_INFO info{.samplerate = 48000, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* const writer = sf_open((m_Folder + "/click").c_str(), SFM_WRITE, &info);
    constexpr float sample = 0.1f;
    sf_writef_float(writer, &sample, 1);
    sf_close(writer);
    std::string file = Files::ReadBytes(m_Folder + "/click");
    file.insert(file.rfind("OggS"), 20'000'000, '\0');
    Hear([&file](AudioSource& source, AudioListener&) {
        ::alarm(60);
        source.SetClip(new AudioClip(file));
        source.SetLoop(true);
    });
}

TEST_F(AudioOutputTest, NothingIsHeardWhileThePlayerIsAway) {
    Halfway = [this](AudioSource&) {
        App::SetPaused(true);
        MainLoop::RunFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        const std::uintmax_t size = std::filesystem::file_size(m_Folder + "/heard.wav");
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        std::_Exit(std::filesystem::file_size(m_Folder + "/heard.wav") != size);
    };
    EXPECT_EXIT(Play([](AudioSource&, AudioListener&) {}, 60, {0.5f}), testing::ExitedWithCode(0), "");
}

// 300 silent sounds take all voices of the device. Music that begins meanwhile is heard as soon as one is free.
TEST_F(AudioOutputTest, TheDevicePlaysOnlySoManyAtOnce) {
    const Loudness loudness = Hear([](AudioSource& source, AudioListener&) {
        for (int i = 0; i < 300; ++i) {
            auto* const other = SceneObject::Create("Other")->AddComponent<AudioSource>();
            other->SetVolume(0);
            other->SetClip(source.Clip());
            other->Play();
            Tween::CallLater(0.1f, {other, &AudioSource::Stop});
        }
    });
    EXPECT_GT(loudness[0], 150);
}

TEST_F(AudioOutputTest, SoundsInSpaceComeFromTheirPlace) {
    const auto at = [](const Vector3& position, float blend = 1) {
        return [=](AudioSource& source, AudioListener& listener) {
            listener.GetTransform().SetPosition({100, 0, 0});
            source.GetTransform().SetPosition(position);
            source.SetSpatialBlend(blend);
            source.SetRolloff(AudioRolloffMode::Linear);
            source.SetMinDistance(0);
            source.SetMaxDistance(20);
        };
    };
    const Loudness right = Hear(at({105, 0, 0}));
    EXPECT_GT(right[1], 2 * right[0]);
    const Loudness left = Hear(at({95, 0, 0}), 60, {0.5f, 0.5f});  // also when it has two channels
    EXPECT_GT(left[0], 2 * left[1]);
    const Loudness near = Hear(at({100, 0, 5})), far = Hear(at({100, 0, 15}));
    EXPECT_NEAR(near[0], 3 * far[0], 15);
    EXPECT_EQ(Hear(at({100, 0, 25})), (Loudness{0, 0}));
    EXPECT_GT(Hear(at({100, 0, 25}, 0))[0], 150);
    Hear(at({std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN(), 0}));
}

// The device writes to a named pipe here: opening it blocks until somebody reads.
TEST_F(AudioOutputTest, ADeviceThatDoesntOpenHoldsUpNobody) {
    ASSERT_EQ(::mkfifo((m_Folder + "/heard.wav").c_str(), 0600), 0);
    const auto play = [] {
        ::alarm(20);
        FrameLoop loop(0);
        AudioOutput::Allow();
        AudioSource* const source = SceneObject::Create("Source")->AddComponent<AudioSource>();
        source->SetClip(new AudioClip(ToneFile(1, 22050, {0.5f})));
        source->Play();
        loop.Run(20);
        std::exit(0);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

// A click is a leap between two samples.
TEST_F(AudioOutputTest, SoundsThatAreCutDontClick) {
    const std::function<void(AudioSource&)> cuts[] = {
        [](AudioSource& source) { source.Stop(); },
        [](AudioSource& source) {
            source.Pause();
            Tween::CallLater(0.05f, {&source, &AudioSource::Resume});
        },
        [](AudioSource& source) { source.SetClip(nullptr); },
        [](AudioSource& source) { source.Play(); },
        [](AudioSource& source) { DestroyNow(&source.GetSceneObject()); },
    };
    for (const auto& cut : cuts) {
        Halfway = cut;
        int loudest = 0, leap = 0;
        // A machine that is too busy to mix in time makes clicks of its own, but not again and again.
        for (int tries = 0; tries == 0 || (tries < 4 && leap >= loudest / 8); ++tries) {
            const std::vector<std::int16_t> samples = Record([](AudioSource&, AudioListener&) {});
            loudest = leap = 0;
            for (std::size_t i = 2; i < samples.size(); ++i) {
                loudest = std::max<int>(loudest, samples[i]);
                leap = std::max(leap, std::abs(samples[i] - samples[i - 2]));
            }
        }
        EXPECT_GT(loudest, 3000);
        EXPECT_LT(leap, loudest / 8) << "cut " << &cut - cuts;
    }
}
