/*
 * Plays sounds and music on AudioSources that are used again and again. Each Play takes a source
 * through AcquireInfo, which lists it in m_PlayingInfos, and StartSound then either plays an
 * effect and softens the music or has StartMusic load the music's pack first. OnFrame drives the
 * timers that repeat a sound, end it, or bring the music back to its level. End undoes what the
 * start did: it removes the entry, stops its timer, frees the source and gives back the pack.
 * Playing by id needs Init before it, and again after Clear.
 */
#include "client/audio/AudioManager.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/AppFacade.h"
#include "client/framework/DebugLog.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/tween/TweenTarget.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr float PauseSeconds = 0.15f;      // after each play
constexpr float MusicStartSeconds = 1;

AssetBundleModule& Packs() { return *Ref<AssetBundleModule>(AssetBundleModule::GetInst()); }

// With a maxDistance of 0 or less, the sound is not placed in space, so its distance from the
// listener doesn't matter.
void SetSpatial(AudioSource& source, float maxDistance) {
    const bool isInSpace = maxDistance > 0;
    source.SetMinDistance(isInSpace ? 0 : 1);
    source.SetMaxDistance(isInSpace ? maxDistance : 500);
    source.SetSpatialBlend(isInSpace ? 1 : 0);
    source.SetRolloff(isInSpace ? AudioRolloffMode::Linear : AudioRolloffMode::Logarithmic);
}

void StopTween(Tween::Handle& tween) {
    if (tween)
        tween->Stop();
    tween = nullptr;
}

}  // namespace

void AudioManager::Init() {
    LoadAudioConfig();
    SourceRoot();
    if (!s_SharedListener) {
        SceneObject* const listener = SceneObject::Create("AudioListener");
        s_SharedListener = listener->AddComponent<AudioListener>();
        listener->SetParent(&GetSceneObject());
    }
    // Static like the callback itself: a second Init, even on another manager, must not register
    // it again.
    static bool isListening = false;
    if (!isListening)
        Scenes::AddLoadedListener(&OnSceneLoaded);
    isListening = true;
    m_IsReady = true;
}

void AudioManager::LoadAudioConfig() {
    constexpr std::string_view Table = "client/AudioConfig";
    JsonManager::ReadRows(Table, ResourceManager::LoadConfigBytes(Table).value_or(""), [this](const ConfigRow& row) {
        AudioConfig config;
        config.ParseConfig(row);
        // When an id occurs twice, the later row replaces the earlier one.
        m_AudioConfigs.insert_or_assign(row.GetInt("id"), std::move(config));
    });
}

void AudioManager::Clear() {
    // From here on Play refuses ids, until Init has filled the table again.
    m_IsReady = false;
    m_AudioConfigs.clear();
    // Goes through a copy, because End erases from m_PlayingInfos. Music that is still loading
    // loses its entry here too, so OnMusicClipLoaded only releases its pack.
    for (const Info& info : std::vector(m_PlayingInfos) | std::views::reverse)
        End(info);
    m_EffectClips.clear();
}

void AudioManager::OnFrame() {
    // Scripts can destroy the AudioSource of a sound.
    for (const Info& info : std::vector(m_PlayingInfos))
        if (!info->Source)
            End(info);
    // Has to follow the loop above: the callbacks of AwaitEnd use their source without checking
    // that it still exists. Unscaled time keeps the timers in step with the sounds when the game's
    // time is slowed or stopped.
    m_AudioTimers.OnUpdate(Clock::UnscaledDeltaTime());
    SilenceSceneListeners();
}

// --- Sounds ---

AudioSource* AudioManager::Play(SoundType type, int id) {
    if (!m_IsReady)
        return nullptr;
    const auto row = m_AudioConfigs.find(id);
    const AudioConfig::ClipUnit* const found = row == m_AudioConfigs.end() ? nullptr : row->second.GetPlayInfo();
    if (!found) {
        Log::Warning("Can't play audio for id=" + std::to_string(id));
        DebugLog::LogScriptStack(Log::Level::Warning);
        return nullptr;
    }
    const VolumeCtrl ctrl = row->second.BgmCtrl;
    const Info info = AcquireInfo(type, id, *found);  // `row` is invalid now if scripts on the source have cleared the table
    // Music gets its clip later, in OnMusicClipLoaded.
    if (type != SoundType::BGM)
        info->Source->SetClip(GetEffectClip(info->Clip.ClipPath));
    return StartSound(info, &ctrl);
}

AudioSource* AudioManager::Play(SoundType type, int id, const Vector3& position, float maxDistance) {
    AudioSource* const source = Play(type, id);
    if (source) {
        // Place and range can only be set after Play, because AcquireInfo resets both.
        source->GetTransform().SetPosition(position);
        SetSpatial(*source, maxDistance);
    }
    return source;
}

AudioSource* AudioManager::Play(SoundType type, AudioClip* clip, const Vector3& position, bool loop, const VolumeCtrl* ctrl) {
    const float volume = type == SoundType::Skill ? SkillVolume : 1;
    // The id 0 stands for a sound without a row in the table. A looping sound gets 0 as its
    // PlayTimes, which AcquireInfo and PlayCounted take as endless.
    const Info info = AcquireInfo(type, 0, {.ClipPath = {}, .Volume = volume, .PlayTimes = loop ? 0 : 1});
    info->Source->SetClip(clip);
    info->Source->GetTransform().SetPosition(position);
    return StartSound(info, ctrl);
}

AudioManager* AudioManager::Instance() { return AppFacade::Instance().GetManager<AudioManager>("AudioMgr"); }

void AudioManager::PlayEffect(int id) {
    if (AudioManager* const audio = Instance())
        audio->Play(SoundType::SE, id);
}

SceneObject* AudioManager::SourceRoot() {
    // Also makes a new root if the old one was destroyed.
    if (!m_SourceRoot) {
        m_SourceRoot = SceneObject::Create("AudioSource");
        m_SourceRoot->SetParent(&GetSceneObject());
    }
    return m_SourceRoot.Get();
}

// Takes the source that has been free for longest, or a new one. Scripts may have deactivated a source's object or changed its parent, so
// both are reset.
AudioManager::Info AudioManager::AcquireInfo(SoundType type, int id, AudioConfig::ClipUnit clip) {
    Ref<AudioSource> source;
    if (!m_FreeSources.empty()) {
        source = m_FreeSources.front();
        m_FreeSources.pop_front();
    }
    // Also reached when the source from the free list was destroyed while it waited there.
    if (!source)
        source = SceneObject::Create("Sound")->AddComponent<AudioSource>();
    source->GetSceneObject().SetParent(SourceRoot());
    source->GetSceneObject().SetActive(true);
    source->SetPitch(1);
    // Comes after the change of parent, since the position is relative to it.
    source->GetTransform().SetLocalPosition({});
    SetSpatial(*source, -1);
    // Only endless sounds loop by themselves. One with 3 PlayTimes is started three times by
    // PlayCounted.
    source->SetLoop(clip.PlayTimes < 1);
    return m_PlayingInfos.emplace_back(
        std::make_shared<AudioSourceInfo>(AudioSourceInfo{.Id = id, .Clip = std::move(clip), .Source = source, .Type = type}));
}

AudioManager::Info AudioManager::FindInfo(const AudioSource* source) const {
    const auto found = std::ranges::find(m_PlayingInfos, source, [](const Info& info) { return info->Source.Get(); });
    // The check for null is needed: an entry whose source was destroyed holds null as well and
    // would match.
    return source && found != m_PlayingInfos.end() ? *found : nullptr;
}

AudioSource* AudioManager::StartSound(const Info& info, const VolumeCtrl* ctrl) {
    if (info->Type == SoundType::BGM)
        return StartMusic(info);
    AudioSource* const source = info->Source.Get();
    // With an effect volume of 0.5 and a clip volume of 0.8, the source plays at 0.4.
    source->SetVolume(m_SEVolume * info->Clip.Volume);
    DuckMusic(ctrl);
    PlayCounted(source, info->Clip.PlayTimes);
    return source;
}

// Plays the source's clip and lets AwaitEnd call back for the remaining plays. For a clip of 3
// seconds and 2 times, the second play starts after about 3.15 seconds and the source is freed
// after about 6.3. With 0 times no timer is set, and the sound lasts until Stop. Without a clip,
// the source is freed at once.
void AudioManager::PlayCounted(AudioSource* source, int times) {
    if (!source->Clip())
        return Stop(source);
    source->Play();
    if (times > 0)
        AwaitEnd(source, times, source->Clip()->Length() + PauseSeconds);
}

void AudioManager::AwaitEnd(AudioSource* source, int times, float seconds) {
    // The source must have an entry in m_PlayingInfos. The timer is kept there so that End can
    // stop it; otherwise it could fire when the source already plays another sound.
    FindInfo(source)->Timer = m_AudioTimers.Wait(seconds, {this, [this, source = Ref(source), times] {
                                                               // A slowed or paused sound takes longer than its clip,
                                                               // and one with a pitch of 0 would never end.
                                                               if (source->IsPaused() || (source->IsPlaying() && source->Pitch() > 0))
                                                                   AwaitEnd(source.Get(), times, PauseSeconds);
                                                               else if (times > 1)
                                                                   PlayCounted(source.Get(), times - 1);
                                                               else
                                                                   Stop(source.Get());
                                                           }});
}

// Accepts null, and a source without an entry is just stopped. Scripts may therefore call it again
// for a sound that has ended.
void AudioManager::Stop(AudioSource* source) {
    if (!source)
        return;
    source->Stop();
    if (const Info info = FindInfo(source))
        End(info);
}

// Takes a sound out of use. Callers must pass a pointer of their own, not a reference to an
// element of m_PlayingInfos, which the erasing would destroy.
void AudioManager::End(const Info& info) {
    // A second call for the same sound ends here, so its source can't get into the free list twice
    // and its pack isn't released twice.
    if (!std::erase(m_PlayingInfos, info))
        return;
    if (info->Timer)
        info->Timer->Stop();
    if (m_BgmSource == info->Source)
        m_BgmSource = nullptr;
    if (info->Source) {
        info->Source->SetClip(nullptr);
        m_FreeSources.push_back(info->Source);
    }
    // Only set once the pack has arrived. If the music ends earlier, OnMusicClipLoaded releases
    // the pack instead.
    if (info->HoldsPack)
        Packs().ReleaseResource(info->Clip.ClipPath, "", false);
}

AudioClip* AudioManager::GetEffectClip(const std::string& path) {
    // A clip that was destroyed meanwhile is loaded again. Failed loads aren't remembered, so the
    // next call tries once more.
    if (const auto known = m_EffectClips.find(path); known != m_EffectClips.end() && known->second)
        return known->second.Get();
    AudioClip* const clip = Packs().LoadSE(path);
    if (clip)
        m_EffectClips.insert_or_assign(path, clip);
    return clip;
}

// --- Music ---

// What the tweens for fading change: the volume of one piece of music, as a part of its normal volume. So a fade ends at
// the right volume even if the player changes the music's volume meanwhile, and doesn't affect what the source plays next.
struct AudioManager::MusicLevel {
    Ref<AudioManager> Manager;
    std::weak_ptr<AudioSourceInfo> Music;

    bool Exists() const { return bool(Manager); }  // also without its music: so the callback at the fade's end still comes
    float Read() const {
        const Info info = Playing();
        const float normal = info ? info->Clip.Volume * Manager->m_BgmVolume : 0;
        // For a clip volume of 0.5, a music volume of 0.8 and a source at 0.2, the level is 0.2 /
        // 0.4 = 0.5. The check avoids dividing by 0 when the music is turned off.
        return normal > 0 ? info->Source->Volume() / normal : 0;
    }
    void Write(float level) const {
        if (const Info info = Playing())
            info->Source->SetVolume(info->Clip.Volume * level * Manager->m_BgmVolume);
    }

private:
    Info Playing() const {
        const Info info = Music.lock();
        return info && info->Source ? info : nullptr;
    }
};

AudioSource* AudioManager::StartMusic(const Info& info) {
    // Music that is already playing goes on without a break. The source just acquired for the
    // request is freed, and the caller gets the one that plays.
    if (const Info current = FindInfo(m_BgmSource.Get()); current && current->Id == info->Id) {
        Stop(info->Source.Get());
        return current->Source.Get();
    }
    StopBGM();
    m_AwaitedMusic = info;
    const std::string& path = info->Clip.ClipPath;
    // The callback holds the entry weakly, so it doesn't prolong a stopped request, and has its
    // own copy of the path, which it needs to release the pack even when the entry is gone.
    Packs().LoadBGM(path, {this, [this, request = std::weak_ptr(info), path](AudioClip* clip) { OnMusicClipLoaded(request, path, clip); }});
    return info->Source.Get();
}

void AudioManager::OnMusicClipLoaded(const std::weak_ptr<AudioSourceInfo>& request, const std::string& path, AudioClip* clip) {
    const Info info = request.lock();
    // Compares entries and not just sources, because a freed source may already belong to another
    // sound.
    if (!info || FindInfo(info->Source.Get()) != info)  // stopped or destroyed meanwhile
        return Packs().ReleaseResource(path, "", false);
    // Set before the clip is checked, so that Stop also releases the pack when there is no clip in
    // it.
    info->HoldsPack = true;
    AudioSource* const source = info->Source.Get();
    if (!clip)
        return Stop(source);
    m_AwaitedMusic.reset();
    m_BgmSource = source;
    source->SetClip(clip);
    // The fade below starts from silence and reaches the normal volume after MusicStartSeconds.
    source->SetVolume(0);
    PlayCounted(source, info->Clip.PlayTimes);
    StopTween(m_BgmOwnTween);
    m_BgmOwnTween = FadeMusic(info, 1, MusicStartSeconds)->Start();
}

// Stops the music whether it is playing or still loading. In the second case m_BgmSource is null,
// and only m_AwaitedMusic leads to the source.
void AudioManager::StopBGM() {
    Stop(m_BgmSource.Get());
    if (const Info awaited = std::exchange(m_AwaitedMusic, {}).lock())
        Stop(awaited->Source.Get());
}

// Makes a tween that changes the volume evenly and in real time: sounds don't follow the time scale either.
Tween::Handle AudioManager::FadeMusic(const Info& music, float level, float seconds) {
    return std::make_shared<Tween>(std::make_unique<TweenValue<float, MusicLevel>>(MusicLevel{this, music}, level), seconds)
        ->SetEasing(Easing::Linear)
        ->SetUnscaled();
}

// Fades the music within the time that its row in the sound table gives. Null when no music plays, or when that time is
// 0: then the volume is changed at once.
Tween::Handle AudioManager::FadeAsItsRowSays(float level, bool fadeIn) {
    const Info music = FindInfo(m_BgmSource.Get());
    const auto row = music ? m_AudioConfigs.find(music->Id) : m_AudioConfigs.end();
    if (row == m_AudioConfigs.end())
        return nullptr;
    // Just one tween at a time may change the volume, so both the manager's own and the one of
    // FadeBGMTo are stopped, even if the new volume is set at once.
    StopTween(m_BgmOwnTween);
    StopTween(m_BgmFadeTween);
    const float seconds = fadeIn ? row->second.FadeinTime : row->second.FadeoutTime;
    if (seconds > 0)
        return FadeMusic(music, level, seconds)->Start();
    MusicLevel{this, music}.Write(level);
    return nullptr;
}

void AudioManager::FadeBGMTo(float volume, bool fadeIn, Callback<void()> onFinish) {
    if (m_BgmDuckTimer)
        m_BgmDuckTimer->Stop();  // else RestoreMusic would break off this fade
    // Remembered as the level that the music returns to after being softened. After a fade to 0.5,
    // a sound with a VolumeRate of 0.4 lowers it to 0.2, and RestoreMusic brings it back to 0.5.
    if (const Info music = FindInfo(m_BgmSource.Get()))
        music->Level = volume;
    const Tween::Handle fade = FadeAsItsRowSays(volume, fadeIn);
    // The callback comes in any case, even without music, so a caller can rely on it to go on.
    if (!fade)
        return onFinish();
    m_BgmFadeTween = fade->OnDone({this, [this, onFinish = std::move(onFinish)](const Tween::Handle&) {
                                       // Cleared first, because onFinish may start another fade,
                                       // whose handle would be lost otherwise. While it is set,
                                       // DuckMusic does nothing.
                                       m_BgmFadeTween = nullptr;
                                       onFinish();
                                   }});
}

// Softens the music for a sound, unless a fade of FadeBGMTo is running, which takes precedence.
void AudioManager::DuckMusic(const VolumeCtrl* ctrl) {
    if (!ctrl || ctrl->VolumeRate >= 1 || m_BgmFadeTween)
        return;
    // The newest sound decides when the music returns: with a CtrlTime of 2 seconds and a second
    // sound after 1, it gets louder after 3.
    if (m_BgmDuckTimer)
        m_BgmDuckTimer->Stop();
    // Based on the wanted level and not on the current volume, so that overlapping sounds don't
    // lower the music further and further.
    m_BgmOwnTween = FadeAsItsRowSays(ctrl->VolumeRate * WantedLevel(), false);
    m_BgmDuckTimer = m_AudioTimers.Wait(ctrl->CtrlTime, {this, &AudioManager::RestoreMusic});
}

void AudioManager::RestoreMusic() {
    m_BgmDuckTimer = nullptr;
    m_BgmOwnTween = FadeAsItsRowSays(WantedLevel(), true);
}

float AudioManager::WantedLevel() const {
    const Info music = FindInfo(m_BgmSource.Get());
    return music ? music->Level : 1;
}

// --- Volumes and listeners ---

void AudioManager::SetBgmVolume(float value) {
    m_BgmVolume = value;
    // Without music the value is just stored, and the next piece fades in to it.
    if (!m_BgmSource)
        return;
    AudioListener::SetMasterVolume(1);
    if (const Info music = FindInfo(m_BgmSource.Get()))
        MusicLevel{this, music}.Write(1);
}

void AudioManager::SetSEVolume(float value) {
    m_SEVolume = value;
    // Music that is still loading gets this volume too, but OnMusicClipLoaded sets it to 0 before
    // it plays.
    for (const Info& info : m_PlayingInfos)
        if (info->Source && info->Source != m_BgmSource)
            info->Source->SetVolume(info->Clip.Volume * value);
}

void AudioManager::SetAudioListenerPos(const Vector3& position) {
    // CameraModuleMode decides which of the two setters works, so their callers can't move the
    // listener in turns.
    if (!CameraModuleMode && s_SharedListener)
        s_SharedListener->GetTransform().SetPosition(position);
}

void AudioManager::SetAudioListenerPosCameraModule(const Vector3& position) {
    if (CameraModuleMode && s_SharedListener)
        s_SharedListener->GetTransform().SetPosition(position);
}

// Only notes the scene's name. The next OnFrame does the work in SilenceSceneListeners.
void AudioManager::OnSceneLoaded(Scene& scene, SceneLoadMode) {
    s_LastLoadedScene = scene.Name();
    s_SceneListenerCheckPending = true;
}

// Disables the AudioListeners of a new scene and of the main camera: only s_SharedListener is used.
void AudioManager::SilenceSceneListeners() {
    // If the scene can't be found yet, the mark stays set and the next frame tries again.
    Scene* const scene = s_SceneListenerCheckPending ? Scenes::Find(s_LastLoadedScene) : nullptr;
    if (!scene)
        return;
    s_SceneListenerCheckPending = false;
    const auto silence = [](Component* listener) {
        if (listener && listener != s_SharedListener.Get())
            static_cast<AudioListener*>(listener)->SetEnabled(false);
    };
    for (const SceneObject* const root : scene->Roots())
        std::ranges::for_each(root->GetComponentsInChildren(Class<AudioListener>::Info()), silence);
    // Looked up separately, as the main camera need not belong to the new scene.
    if (const Camera* const camera = Camera::Main())
        silence(camera->GetSceneObject().GetComponent<AudioListener>());
}

static const Class<SoundType> s_SoundType("SoundType");

const Class<AudioManager> AudioManager::s_Class("AudioManager", [](Builder<AudioManager>& c) {
    c.Base<Manager>();
    c.Function("Init", &AudioManager::Init);
    // Of the three forms of Play, only the one by id is registered here.
    c.Function("Play", Overload<SoundType, int>(&AudioManager::Play));
    c.Function("Stop", &AudioManager::Stop);
    c.Function("StopBGM", &AudioManager::StopBGM);
    c.Function("Clear", &AudioManager::Clear);
    c.Function("FadeBGMTo", &AudioManager::FadeBGMTo);
    c.Function("SetBgmVolume", &AudioManager::SetBgmVolume);  // sets the volume of the music, from 0 to 1
    c.Function("SetSEVolume", &AudioManager::SetSEVolume);  // sets the volume of all sounds but the music, from 0 to 1
    c.Property("BgmVolume", &AudioManager::BgmVolume);
    c.Property("SEVolume", &AudioManager::SEVolume);
    c.Variable("SkillVolume", &AudioManager::SkillVolume);
    c.Variable("CameraModuleMode", &AudioManager::CameraModuleMode);
});
