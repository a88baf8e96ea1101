#include "engine/audio/AudioOutput.h"

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundReader.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Transform.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <chrono>
#include <future>
#include <memory>
#include <optional>
#include <span>
#include <thread>
#include <utility>
#include <vector>

namespace {

// Sounds are decoded in pieces, a few each frame, until ReadySeconds of them are queued: a frame may take so long
// without a gap in the sound.
constexpr float PieceSeconds = 0.1f;
constexpr float ReadySeconds = 1;
constexpr int PiecesAFrame = 3;
constexpr float LateSeconds = 0.15f;
constexpr float MaxPitch = 8;
constexpr float SoftSeconds = 0.005f;  // how long a sound fades in that begins amid its clip: else it would click
constexpr float FadingSeconds = 0.1f;  // how long a sound plays on after it was cut: then it is silent for certain
constexpr double RetrySeconds = 2;

bool s_IsAllowed = false;

float AtLeastZero(float value) { return value > 0 ? value : 0; }

}  // namespace

class AudioOutput::Device {
public:
    // The first call begins to open the sound device.
    static Device& Get() {
        static Device device;
        return device;
    }

    // Whether the device is still being opened. That can take longer than a frame, so another thread does it.
    bool IsOpening() {
        if (!m_Opening.valid())
            return false;
        if (m_Opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return true;
        Take(m_Opening.get());
        return false;
    }
    bool Exists() const { return m_Context; }
    // Whether the device has stopped working, as when the system's sound server is restarted.
    bool IsLost() const {
        ALCint isConnected = ALC_TRUE;
        alcGetIntegerv(m_Device, ALC_CONNECTED, 1, &isConnected);
        return !isConnected;
    }
    bool HasPlayed() const { return m_HasPlayed; }
    // Closes a lost device, and begins to open it again if the last attempt was at least RetrySeconds ago.
    void OpenAgain() {
        FreeFaded(0);
        Close();
        if (Clock::ExactRealTime() - m_OpenedAt >= RetrySeconds)
            Open();
    }

    // Ends a sound without a click: the library lowers the volume gradually within the next piece that it mixes. Only
    // after that, FreeFaded deletes the source.
    static void Cut(ALuint source, std::vector<ALuint> buffers) {
        alSourcef(source, AL_GAIN, 0);
        s_Fading.push_back({source, std::move(buffers), PlaceOf(source)});
    }
    static bool IsAnyFading() { return !s_Fading.empty(); }
    // Deletes the sounds that were cut and have ended since, or have played on for `afterSeconds`. These are seconds of the sound,
    // not of real time: on a busy machine, the library may mix nothing for a while.
    static void FreeFaded(float afterSeconds = FadingSeconds) {
        std::erase_if(s_Fading, [&](const Fading& sound) {
            ALint state = 0;
            alGetSourcei(sound.Source, AL_SOURCE_STATE, &state);
            if (state == AL_PLAYING && PlaceOf(sound.Source) - sound.Since < afterSeconds)
                return false;
            alDeleteSources(1, &sound.Source);
            alDeleteBuffers(static_cast<ALsizei>(sound.Buffers.size()), sound.Buffers.data());
            return true;
        });
    }

    void PlaceListener(const AudioListener* listener) {
        alListenerf(AL_GAIN, listener ? AtLeastZero(AudioListener::MasterVolume()) : 0);
        if (!listener)
            return;
        const Transform& place = listener->GetTransform();
        const Vector3 position = place.Position(), forward = place.Forward(), up = place.Up();
        const float directions[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
        alListener3f(AL_POSITION, position.x, position.y, -position.z);  // in the library, z points backward
        alListenerfv(AL_ORIENTATION, directions);
    }

    void SetPaused(bool paused) { paused ? alcDevicePauseSOFT(m_Device) : alcDeviceResumeSOFT(m_Device); }

private:
    struct Fading {
        ALuint Source;
        std::vector<ALuint> Buffers;
        float Since;  // the position in seconds at which the source was cut
    };
    static float PlaceOf(ALuint source) {
        float seconds = 0;
        alGetSourcef(source, AL_SEC_OFFSET, &seconds);
        return seconds;
    }

    Device() { Open(); }
    // Waits for a device that is being opened, as the library may crash when the program ends meanwhile; but only
    // briefly, since a device may never answer.
    ~Device() {
        if (m_Opening.valid() && m_Opening.wait_for(std::chrono::milliseconds(500)) == std::future_status::ready)
            m_Device = m_Opening.get();
        Close();
    }

    void Open() {
        m_OpenedAt = Clock::ExactRealTime();
        std::packaged_task<ALCdevice*()> open([] { return alcOpenDevice(nullptr); });
        m_Opening = open.get_future();
        std::thread(std::move(open)).detach();  // not joined: the device may never answer
    }
    void Close() {
        alcMakeContextCurrent(nullptr);
        if (m_Context)
            alcDestroyContext(std::exchange(m_Context, nullptr));
        if (m_Device)
            alcCloseDevice(std::exchange(m_Device, nullptr));
    }

    void Take(ALCdevice* device) {
        m_Device = device;
        if (m_Device)
            m_Context = alcCreateContext(m_Device, nullptr);
        if (!m_Context)
            return;
        m_HasPlayed = true;
        alcMakeContextCurrent(m_Context);
        alEnable(AL_SOURCE_DISTANCE_MODEL);
    }

    std::future<ALCdevice*> m_Opening;
    ALCdevice* m_Device = nullptr;
    ALCcontext* m_Context = nullptr;
    double m_OpenedAt = 0;
    bool m_HasPlayed = false;
    static inline std::vector<Fading> s_Fading;
};

// Plays the sound of one AudioSource on the device.
class AudioOutput::Voice {
public:
    explicit Voice(AudioSource& source) : m_Source(&source) {}
    ~Voice() { Free(); }
    Voice(const Voice&) = delete;

    bool Is(const AudioSource& source) const { return m_Source.Get() == &source; }

    // False when there is nothing more to hear.
    bool Update() {
        const AudioSource* const source = m_Source.Get();
        if (!source || source->m_State == AudioSource::State::Stopped || !source->Clip())
            return false;
        if (source->m_State == AudioSource::State::Paused || source->Pitch() == 0) {
            Free();
            return true;
        }
        if (!m_Id || source->m_Beginnings != m_Beginning || IsInSpace(*source) != m_IsInSpace)
            Begin(*source);
        if (!m_Id)
            return source->IsPlaying();
        Place(*source);
        return Feed(*source);
    }

    // Ends what is heard. If the source plays on, Update begins again.
    void Free() {
        if (m_Id)
            Device::Cut(std::exchange(m_Id, 0), std::exchange(m_Buffers, {}));
        m_Unused.clear();
    }

private:
    static bool IsInSpace(const AudioSource& source) { return source.SpatialBlend() > 0; }

    void Begin(const AudioSource& source) {
        Free();
        alGetError();
        alGenSources(1, &m_Id);
        if (alGetError() != AL_NO_ERROR) {
            m_Id = 0;  // the device can't play more sounds at once: this one joins in when another has ended
            return;
        }
        const bool isNew = source.m_Beginnings != m_Beginning;
        m_Beginning = source.m_Beginnings;
        m_IsInSpace = IsInSpace(source);
        m_Reader.reset();  // it reads the old clip's bytes
        m_Clip = source.Clip();
        m_Reader.emplace(m_Clip->File());
        // What has only just begun is played from the start: so short sounds are heard whole, even if opening the device took a moment.
        GoTo(isNew && source.Position() < LateSeconds ? 0 : source.Position());
    }

    void GoTo(double seconds) {
        m_Reader->Seek(static_cast<std::int64_t>(std::min(seconds * m_Reader->Rate(), static_cast<double>(m_Reader->FrameCount()))));
        m_IsAmid = seconds > 0;
        m_IsAtEnd = false;
    }

    void Place(const AudioSource& source) {
        alSourcef(m_Id, AL_GAIN, AtLeastZero(source.Volume()));
        alSourcef(m_Id, AL_PITCH, std::min(source.Pitch(), MaxPitch));
        alSourcei(m_Id, AL_SOURCE_RELATIVE, !m_IsInSpace);
        alSourcef(m_Id, AL_ROLLOFF_FACTOR, std::min(AtLeastZero(source.SpatialBlend()), 1.0f));
        if (!m_IsInSpace)
            return;
        const Vector3 position = source.GetTransform().Position();
        const bool isLinear = source.Rolloff() == AudioRolloffMode::Linear;
        alSource3f(m_Id, AL_POSITION, position.x, position.y, -position.z);
        alSourcei(m_Id, AL_DISTANCE_MODEL, isLinear ? AL_LINEAR_DISTANCE_CLAMPED : AL_INVERSE_DISTANCE_CLAMPED);
        // With a reference distance of 0, a sound with logarithmic rolloff would not fade at all.
        alSourcef(m_Id, AL_REFERENCE_DISTANCE, std::max(source.MinDistance(), 0.01f));
        alSourcef(m_Id, AL_MAX_DISTANCE, std::max(source.MaxDistance(), 0.01f));
    }

    bool Feed(const AudioSource& source) {
        ALint state = 0, played = 0, queued = 0;
        alGetSourcei(m_Id, AL_SOURCE_STATE, &state);
        alGetSourcei(m_Id, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(m_Id, 1, &buffer);
            m_Unused.push_back(buffer);
        }
        // A frame took longer than the queued pieces: the clip has gone on meanwhile.
        if (state == AL_STOPPED && !m_IsAtEnd)
            GoTo(source.Position());

        alGetSourcei(m_Id, AL_BUFFERS_QUEUED, &queued);
        const float wanted = ReadySeconds / PieceSeconds * std::clamp(source.Pitch(), 1.0f, MaxPitch);
        for (int i = 0; i < PiecesAFrame && !m_IsAtEnd && static_cast<float>(queued) < wanted; ++i)
            queued += Queue(source.Loop());
        if (queued > 0 && state != AL_PLAYING)
            alSourcePlay(m_Id);
        return queued > 0;
    }

    // Decodes and queues one piece. Returns how many were queued: 0 at the end of the clip.
    int Queue(bool loops) {
        const int channels = m_Reader->Channels();
        static std::vector<std::int16_t> samples;
        samples.resize(static_cast<std::size_t>(static_cast<float>(m_Reader->Rate()) * PieceSeconds) * static_cast<std::size_t>(channels));
        std::size_t count = 0, turn = samples.size();  // turn: where a looping clip began anew within this piece
        while (count < samples.size()) {
            const std::size_t read = m_Reader->Read(std::span(samples).subspan(count)) * static_cast<std::size_t>(channels);
            count += read;
            if (read)
                continue;
            if (!loops || turn == count) {
                m_IsAtEnd = true;
                break;
            }
            if (turn < count) {
                Repeat(samples, turn, count);
                count = samples.size();
                break;
            }
            m_Reader->Seek(0);
            turn = count;
        }
        if (!count)
            return 0;
        if (std::exchange(m_IsAmid, false))
            FadeIn(samples, channels);

        const bool isMixed = m_IsInSpace && channels == 2;  // the library only places sounds with one channel
        if (isMixed) {
            count /= 2;
            for (std::size_t i = 0; i < count; ++i)
                samples[i] = static_cast<std::int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
        }
        const ALuint buffer = TakeBuffer();
        alBufferData(buffer, channels == 2 && !isMixed ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                     static_cast<ALsizei>(count * sizeof(std::int16_t)), m_Reader->Rate());
        alSourceQueueBuffers(m_Id, 1, &buffer);
        return 1;
    }

    // Fills the rest of a piece by repeating a clip that is shorter than a piece. Seeking back for each repetition
    // could take long.
    void Repeat(std::span<std::int16_t> samples, std::size_t start, std::size_t end) {
        const std::size_t length = end - start;
        for (std::size_t i = end; i < samples.size(); ++i)
            samples[i] = samples[i - length];
        m_Reader->Seek(static_cast<std::int64_t>((samples.size() - start) % length) / m_Reader->Channels());
    }

    void FadeIn(std::span<std::int16_t> samples, int channels) const {
        const int frames = static_cast<int>(static_cast<float>(m_Reader->Rate()) * SoftSeconds);
        for (int i = 0; i < frames * channels; ++i) {
            std::int16_t& sample = samples[static_cast<std::size_t>(i)];
            sample = static_cast<std::int16_t>(sample * (i / channels) / frames);
        }
    }

    ALuint TakeBuffer() {
        if (m_Unused.empty()) {
            ALuint buffer = 0;
            alGenBuffers(1, &buffer);
            m_Buffers.push_back(buffer);
            return buffer;
        }
        const ALuint buffer = m_Unused.back();
        m_Unused.pop_back();
        return buffer;
    }

    Ref<AudioSource> m_Source;
    int m_Beginning = 0;
    bool m_IsInSpace = false;
    bool m_IsAtEnd = false;
    bool m_IsAmid = false;  // starts amid its clip: the next piece has to fade in
    Keep<AudioClip> m_Clip;
    std::optional<SoundReader> m_Reader;
    ALuint m_Id = 0;
    std::vector<ALuint> m_Buffers, m_Unused;
};

void AudioOutput::Allow() { s_IsAllowed = true; }

// Never destroyed: at the end of the process, the device is closed with everything on it.
std::vector<std::unique_ptr<AudioOutput::Voice>>& AudioOutput::Voices() {
    static auto& voices = *new std::vector<std::unique_ptr<Voice>>;
    return voices;
}

void AudioOutput::Add(AudioSource& source) {
    // With a fixed frame time, the game may run faster or slower than real time, and sounds would be out of step with it.
    if (!s_IsAllowed || Clock::FixedFrameTime() > 0)
        return;
    if (std::ranges::none_of(Voices(), [&](const auto& voice) { return voice->Is(source); }))
        Voices().push_back(std::make_unique<Voice>(source));
}

void AudioOutput::RunFrame() {
    if (Voices().empty() && !Device::IsAnyFading())
        return;
    Device& device = Device::Get();
    if (device.IsOpening())
        return;
    if (!device.Exists() && !device.HasPlayed()) {
        Log::Info("There is no sound device: nothing can be heard.");
        Voices().clear();
        s_IsAllowed = false;
        return;
    }
    if (!device.Exists() || device.IsLost()) {
        for (const auto& voice : Voices())
            voice->Free();
        return device.OpenAgain();
    }
    Device::FreeFaded();
    device.PlaceListener(AudioListener::Current());
    std::erase_if(Voices(), [](const auto& voice) { return !voice->Update(); });
}

void AudioOutput::SetPaused(bool paused) {
    if (!Voices().empty() && !Device::Get().IsOpening() && Device::Get().Exists())
        Device::Get().SetPaused(paused);
}
