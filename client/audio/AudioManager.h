#pragma once

#include "client/anim/TimerMgr.h"
#include "client/audio/AudioConfig.h"
#include "client/framework/messages/Manager.h"
#include "engine/base/OrderedMap.h"
#include "engine/math/Vector.h"
#include "engine/tween/Tween.h"

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class AudioClip;
class AudioListener;
class AudioSource;
class Scene;
enum class SceneLoadMode;

// BGM is music, of which there is one at a time; SE an effect; Skill a sound that native code brings along.
enum class SoundType : int { BGM = 0, SE = 1, Skill = 2 };

// Plays the sounds of the game's sound table, and those that characters bring along. Nothing is heard until scripts have
// called Init and set the volumes, which begin at 0.
//
// A source that it returns belongs to the sound only until that ends; then it gets another one.
class AudioManager final : public Manager {
public:
    using VolumeCtrl = AudioConfig::VolumeCtrl;

    static AudioManager* Instance();  // none before the start

    // Reads the sound table. Throws when that is missing or damaged, and then plays nothing of it.
    void Init();
    // Ends all sounds and forgets the table.
    void Clear();

    // By its number in the table. None when that isn't there, which is logged, and before Init. Music comes a moment later,
    // in place of the one before; if it is the one that plays, it just goes on.
    AudioSource* Play(SoundType type, int id);
    // The same, heard from a place up to a distance; with distance 0 equally loud everywhere.
    AudioSource* Play(SoundType type, int id, const Vector3& position, float maxDistance);
    AudioSource* Play(SoundType type, AudioClip* clip, const Vector3& position, bool loop, const VolumeCtrl* ctrl);
    // An effect as a control makes it: without a manager there is none.
    static void PlayEffect(int id);

    void Stop(AudioSource* source);
    // The sound that this source plays now. It expires when that ends, whatever the source plays next.
    std::weak_ptr<const void> SoundOf(const AudioSource* source) const { return FindInfo(source); }
    void StopBGM();  // also music that hasn't come yet
    // Changes the music to a part of its normal volume, over the time that its row has for louder or softer. Another call
    // before the end takes the place of this one, which then never calls back. Sounds that soften the music leave it alone,
    // and those behind it come back to this volume.
    void FadeBGMTo(float volume, bool fadeIn, Callback<void()> onFinish);

    float BgmVolume() const { return m_BgmVolume; }
    void SetBgmVolume(float value);
    float SEVolume() const { return m_SEVolume; }
    void SetSEVolume(float value);
    float SkillVolume = 0;  // of sounds that are brought along, from the next one on

    // Who places the ears: the camera module, or with false all others.
    static inline bool CameraModuleMode = true;
    static void SetAudioListenerPos(const Vector3& position);
    static void SetAudioListenerPosCameraModule(const Vector3& position);

    void OnFrame() override;

private:
    static const Class<AudioManager> s_Class;

    // A sound, from its request to its end.
    struct AudioSourceInfo {
        int Id = 0;  // in the table; 0 for one that was brought along
        AudioConfig::ClipUnit Clip;
        Ref<AudioSource> Source;
        SoundType Type = SoundType::SE;
        TimerMgr::Handle Timer;  // to the end of this play
        bool HoldsPack = false;
        float Level = 1;  // the part of its normal volume that scripts want of this music
    };
    using Info = std::shared_ptr<AudioSourceInfo>;
    struct MusicLevel;

    void LoadAudioConfig();
    SceneObject* SourceRoot();

    Info AcquireInfo(SoundType type, int id, AudioConfig::ClipUnit clip);
    Info FindInfo(const AudioSource* source) const;  // none when it plays nothing of ours
    AudioSource* StartSound(const Info& info, const VolumeCtrl* ctrl);
    void PlayCounted(AudioSource* source, int times);
    void AwaitEnd(AudioSource* source, int times, float seconds);
    void End(const Info& info);
    AudioClip* GetEffectClip(const std::string& path);

    AudioSource* StartMusic(const Info& info);
    void OnMusicClipLoaded(const std::weak_ptr<AudioSourceInfo>& request, const std::string& path, AudioClip* clip);
    Tween::Handle FadeMusic(const Info& music, float level, float seconds);
    Tween::Handle FadeAsItsRowSays(float level, bool fadeIn);
    void DuckMusic(const VolumeCtrl* ctrl);
    void RestoreMusic();
    float WantedLevel() const;

    static void OnSceneLoaded(Scene& scene, SceneLoadMode);
    static void SilenceSceneListeners();

    TimerMgr m_AudioTimers;
    std::unordered_map<int, AudioConfig> m_AudioConfigs;
    Ref<SceneObject> m_SourceRoot;
    Ref<AudioSource> m_BgmSource;
    std::weak_ptr<AudioSourceInfo> m_AwaitedMusic;  // its clip still loads
    float m_BgmVolume = 0, m_SEVolume = 0;
    std::vector<Info> m_PlayingInfos;
    std::deque<Ref<AudioSource>> m_FreeSources;
    OrderedMap<std::string, Use<AudioClip>> m_EffectClips;
    bool m_IsReady = false;
    Tween::Handle m_BgmFadeTween;  // that somebody asked for
    Tween::Handle m_BgmOwnTween;   // at the start of music, and for a sound over it
    TimerMgr::Handle m_BgmDuckTimer;

    static inline Ref<AudioListener> s_SharedListener;
    static inline std::string s_LastLoadedScene;
    static inline bool s_SceneListenerCheckPending = false;
};
