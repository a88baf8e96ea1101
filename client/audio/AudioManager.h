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

// BGM is music, of which there is one at a time; SE an effect; Skill a clip that native code plays without the sound table.
enum class SoundType : int { BGM = 0, SE = 1, Skill = 2 };

// Plays the sounds of the game's sound table, client/AudioConfig, and those that characters and skills bring along. Scripts get the
// manager from LuaHelper.GetAudioManager. Nothing is heard until they have called Init and set the volumes, which begin at 0; 1 is full.
//
// A source that Play returns only belongs to the sound until that ends. Then the source is used for other sounds.
class AudioManager final : public Manager {
public:
    using VolumeCtrl = AudioConfig::VolumeCtrl;

    static AudioManager* Instance();  // null until StartUpCommand has created it

    // Reads the sound table. If the table is missing or damaged, logs an error, and only knows the sounds above the damaged row.
    void Init();
    // Ends all sounds and forgets the table.
    void Clear();

    // Plays a sound by its number in the sound table. Returns nothing before Init, and for an unknown number, which is
    // logged. Music begins a moment later and replaces other music. If the same music plays already, it just goes on.
    AudioSource* Play(SoundType type, int id);
    // Plays a sound of the table at a place, from which it is heard up to a distance. With distance 0, it is equally loud everywhere.
    AudioSource* Play(SoundType type, int id, const Vector3& position, float maxDistance);
    AudioSource* Play(SoundType type, AudioClip* clip, const Vector3& position, bool loop, const VolumeCtrl* ctrl);
    // Plays an effect of the sound table, such as a button's. Does nothing when there is no AudioManager.
    static void PlayEffect(int id);

    void Stop(AudioSource* source);  // ends the sound of a source that Play has returned
    // Returns the sound that this source plays now. The pointer expires when the sound ends, also if the source then
    // plays another one.
    std::weak_ptr<const void> SoundOf(const AudioSource* source) const { return FindInfo(source); }
    void StopBGM();  // also music whose clip is still loading
    // Changes the music to a part of its normal volume. The music's row in the table says how long that takes, for
    // louder (fadeIn) and for softer. While music plays, another call before the end replaces this one, whose callback then
    // never comes. Sounds don't soften the music during the change. Sounds that soften it later bring it back to this volume.
    void FadeBGMTo(float volume, bool fadeIn, Callback<void()> onFinish);

    float BgmVolume() const { return m_BgmVolume; }  // the volume of the music
    void SetBgmVolume(float value);
    float SEVolume() const { return m_SEVolume; }  // the volume of all sounds but the music
    void SetSEVolume(float value);
    float SkillVolume = 0;  // the volume of sounds of the type Skill that begin later, as a part of SEVolume

    // Whether the CameraModule places the audio listener, the object "AudioListener". If not, the player's character does in a
    // town, and elsewhere scripts can.
    static inline bool CameraModuleMode = true;
    static void SetAudioListenerPos(const Vector3& position);
    static void SetAudioListenerPosCameraModule(const Vector3& position);

    void OnFrame() override;

private:
    static const Class<AudioManager> s_Class;

    // A sound, from its request to its end.
    struct AudioSourceInfo {
        int Id = 0;  // in the table; 0 for a clip that isn't from there
        AudioConfig::ClipUnit Clip;
        Ref<AudioSource> Source;
        SoundType Type = SoundType::SE;
        TimerMgr::Handle Timer;  // to the end of this play
        bool HoldsPack = false;
        float Level = 1;  // the part of its normal volume that FadeBGMTo has set for this music; 1 before
    };
    using Info = std::shared_ptr<AudioSourceInfo>;
    struct MusicLevel;

    void LoadAudioConfig();
    SceneObject* SourceRoot();

    Info AcquireInfo(SoundType type, int id, AudioConfig::ClipUnit clip);
    Info FindInfo(const AudioSource* source) const;  // null when it plays no sound of this manager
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
    std::weak_ptr<AudioSourceInfo> m_AwaitedMusic;  // the music whose clip is still loading
    float m_BgmVolume = 0, m_SEVolume = 0;
    std::vector<Info> m_PlayingInfos;
    std::deque<Ref<AudioSource>> m_FreeSources;
    OrderedMap<std::string, Use<AudioClip>> m_EffectClips;
    bool m_IsReady = false;
    Tween::Handle m_BgmFadeTween;  // started by FadeBGMTo
    Tween::Handle m_BgmOwnTween;   // for the start of music, and for sounds that soften it
    TimerMgr::Handle m_BgmDuckTimer;

    static inline Ref<AudioListener> s_SharedListener;
    static inline std::string s_LastLoadedScene;
    static inline bool s_SceneListenerCheckPending = false;
};
