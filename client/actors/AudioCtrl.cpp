/*
 * Finds a model's voice clips by the endings of their names, and plays them through the
 * AudioManager. InitAudio sorts Clips into clipsByVoice, GetClip looks a voice up there, and Play
 * hands the clip on. Until InitAudio has run, no voice is found.
 */
#include "client/actors/AudioCtrl.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

namespace {

constexpr std::string_view AudioPrefix = "vo_";

// By VoiceType.
constexpr std::string_view VoiceSubfix[] = {
    "",          "_idle_01",  "_idle_02",  "_die",      "_evo_front", "_evo_after", "_skill_01", "_skill_02",
    "_skill_03", "_skill_04", "_skill_05", "_skill_06", "_skill_07",  "_skill_08",  "_skill_09", "_skill_10",
};
// Row 0 is the empty ending of None, so loops over the voices start at 1.
constexpr int VoiceCount = std::size(VoiceSubfix);

// Returns the model's name: "vo_sproutling_idle_01" gives "sproutling". Expects lower case, like
// the endings.
std::string VoiceName(std::string_view clip) {
    if (clip.starts_with(AudioPrefix))
        clip.remove_prefix(AudioPrefix.size());
    std::string name(clip);
    for (int voice = 1; voice < VoiceCount; ++voice)
        name = Replace(name, VoiceSubfix[voice], "");
    return name;
}

}  // namespace

void AudioCtrl::InitAudio() {
    audioManager = AudioManager::Instance();
    std::string model;
    for (const Use<AudioClip>& clip : Clips) {
        if (!clip)
            continue;
        const std::string name = ToLower(clip->Name());
        // The first clip that isn't null decides the model, so its name has to consist of the
        // model and a known ending.
        if (model.empty())
            model = VoiceName(name);
        for (int voice = 1; voice < VoiceCount; ++voice) {
            if (name != std::string(AudioPrefix).append(model).append(VoiceSubfix[voice]))
                continue;
            // Names are compared in lower case, so two that differ only in case collide here. A
            // second call of InitAudio would also throw, at the first clip that matches.
            if (!clipsByVoice.emplace(static_cast<VoiceType>(voice), clip).second)
                throw KeyError("The voice " + name + " is there twice.");
            break;
        }
    }
}

AudioClip* AudioCtrl::GetClip(VoiceType voice, bool quiet) const {
    if (voice == VoiceType::None)
        return nullptr;
    const auto found = clipsByVoice.find(voice);
    // Voices without a clip have no entry, and are treated like an entry whose clip is null.
    AudioClip* const clip = found == clipsByVoice.end() ? nullptr : found->second.Get();
    if (!clip && !quiet)
        Log::Warning("找不到声音内容：" + ToText(voice));
    return clip;
}

AudioSource* AudioCtrl::Play(VoiceType voice, const Vector3& position, bool loop, const VolumeCtrl* ctrl, bool quiet) {
    AudioClip* const clip = GetClip(voice, quiet);
    // InitAudio may have run before there was an AudioManager.
    if (clip && !audioManager)
        audioManager = AudioManager::Instance();
    return clip && audioManager ? audioManager->Play(SoundType::Skill, clip, position, loop, ctrl) : nullptr;
}

static const Class<VoiceType> s_VoiceType("VoiceType");

const Class<AudioCtrl> AudioCtrl::s_Class("AudioCtrl", [](Builder<AudioCtrl>& c) {
    c.Base<Behaviour>();
    c.Saved("Clips", &AudioCtrl::Clips);
});
