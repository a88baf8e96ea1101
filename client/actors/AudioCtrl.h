#pragma once

#include "client/audio/AudioManager.h"
#include "engine/audio/AudioClip.h"

#include <map>

// What a character says. In the names of clips, such as "vo_sproutling_idle_01", each value but None has its own ending.
enum class VoiceType : int {
    None = 0,
    Idle1 = 1,
    Idle2 = 2,
    Die = 3,
    EvoFront = 4,
    EvoAfter = 5,
    Skill1 = 6,
    Skill2 = 7,
    Skill3 = 8,
    Skill4 = 9,
    Skill5 = 10,
    Skill6 = 11,
    Skill7 = 12,
    Skill8 = 13,
    Skill9 = 14,
    Skill10 = 15,
};

// A model's voice. Belongs on the model's topmost object. Each clip is named after the model and a VoiceType, such as
// "vo_sproutling_idle_01"; clips with other names are never played.
class AudioCtrl final : public Behaviour {
public:
    using VolumeCtrl = AudioConfig::VolumeCtrl;

    // Call once: sorts the clips by VoiceType. Only those that are named after the same model as the first one count. Throws a KeyError
    // when two of them have the same name.
    void InitAudio();
    // Returns null for None, and when the model has no such clip. The latter is logged as a warning, unless quiet.
    AudioClip* GetClip(VoiceType voice, bool quiet) const;

    // Returns null when there is no such clip, or no AudioManager yet.
    AudioSource* Play(VoiceType voice) { return Play(voice, {}, false, nullptr, false); }
    AudioSource* Play(VoiceType voice, const Vector3& position, bool loop, const VolumeCtrl* ctrl, bool quiet);

private:
    static const Class<AudioCtrl> s_Class;

    std::vector<Use<AudioClip>> Clips;
    std::map<VoiceType, Ref<AudioClip>> clipsByVoice;
    Ref<AudioManager> audioManager;
};
