#pragma once

#include "client/actors/AudioCtrl.h"
#include "client/battle/commands/VantorCmtBase.h"

// A sound or the owner's voice. A loop ends with the command; anything else is heard to its end, unless the timeline has to
// stop immediately or in a pause.
class VantorCmtAudio final : public VantorCmtBase {
public:
    // At whose position the AudioSource is. That can't be heard: the sound is equally loud everywhere.
    enum class AudioPosType : int { SELF = 0, TARGET = 1 };
    // Whether the sound plays as fast as game time runs when it begins.
    enum class AudioTimeScaleState : int { TRUE = 0, FALSE = 1 };

    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

private:
    static const Class<VantorCmtAudio> s_Class;

    Vector3 Place() const;
    AudioSource* StartSound() const;
    AudioSource* Source() const;

    AudioPosType PosType = AudioPosType::SELF;
    Use<AudioClip> Audio;  // without a clip nothing is heard, no voice either
    VoiceType Voice = VoiceType::None;        // instead of the clip, which has to be there all the same
    VoiceType RandomVoice = VoiceType::None;  // if Voice is set, too, chance decides between the two
    bool IsLoop = false;
    AudioTimeScaleState TimeScaleState = AudioTimeScaleState::FALSE;

    Ref<AudioManager> m_AudioManager;
    Ref<AudioSource> m_Source;
    std::weak_ptr<const void> m_Sound;  // this command's sound: the source may play another one by now
};
