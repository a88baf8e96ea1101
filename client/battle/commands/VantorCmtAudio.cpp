/*
 * Starts a clip or a voice of the owner in Play, and keeps the AudioSource together with a weak
 * handle to the sound that was begun. Pausing, resuming and stopping go through Source, which
 * gives the AudioSource only while that handle is alive. So a source that has gone on to another
 * sound is not touched.
 */
#include "client/battle/commands/VantorCmtAudio.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/audio/AudioManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtAudio::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    m_AudioManager = AudioManager::Instance();
}

void VantorCmtAudio::Play() {
    // This return comes before the base call, so IsPlaying stays false and the timeline calls Play
    // again in each frame until End.
    if (!Audio)
        return;
    VantorCmtBase::Play();
    AudioSource* const source = StartSound();
    m_Source = source;
    // Without a manager the handle is empty, which counts as expired: Source then gives null.
    m_Sound = m_AudioManager ? m_AudioManager->SoundOf(source) : std::weak_ptr<const void>();
    // Set once, when the sound begins: at a time scale of 0.5 the pitch becomes 0.5, and later
    // changes of the time scale don't alter it.
    if (source && TimeScaleState == AudioTimeScaleState::TRUE)
        source->SetPitch(Clock::TimeScale());
}

AudioSource* VantorCmtAudio::StartSound() const {
    const Vector3 place = Place();
    if (Voice == VoiceType::None)
        return m_AudioManager ? m_AudioManager->Play(SoundType::Skill, Audio.Get(), place, IsLoop, nullptr) : nullptr;
    if (RandomVoice == VoiceType::None)
        return OwnerCtrl->PlayVoice(Voice, place, IsLoop, nullptr);
    return OwnerCtrl->RandomPlayVoice(Voice, RandomVoice, place, IsLoop, nullptr);
}

AudioSource* VantorCmtAudio::Source() const { return m_Sound.expired() ? nullptr : m_Source.Get(); }

Vector3 VantorCmtAudio::Place() const {
    switch (PosType) {
    case AudioPosType::SELF: return OwnerCtrl->GetTransform().Position();
    case AudioPosType::TARGET: return TargetCtrl->GetTransform().Position();
    }
    // Reached only if PosType holds a number other than 0 and 1.
    return {};
}

void VantorCmtAudio::Stop(bool immediately) {
    // The base call clears Playing but not Paused, so IsPause below still tells whether the stop
    // came in a pause.
    VantorCmtBase::Stop(immediately);
    if (IsLoop || immediately || IsPause())  // a paused sound would never be resumed
        if (AudioSource* const source = Source())
            m_AudioManager->Stop(source);
    m_Source = nullptr;
}

void VantorCmtAudio::OnPause(bool pause) {
    // A repeated call with the same state ends here, so the source is not paused or resumed twice.
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    if (AudioSource* const source = Source())
        pause ? source->Pause() : source->Resume();
}

static const Class<VantorCmtAudio::AudioPosType> s_AudioPosType("VantorCmtAudio.AudioPosType");

static const Class<VantorCmtAudio::AudioTimeScaleState> s_AudioTimeScaleState("VantorCmtAudio.AudioTimeScaleState");

const Class<VantorCmtAudio> VantorCmtAudio::s_Class("VantorCmtAudio", [](Builder<VantorCmtAudio>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("PosType", &VantorCmtAudio::PosType);
    c.Saved("Audio", &VantorCmtAudio::Audio);
    c.Saved("Voice", &VantorCmtAudio::Voice);
    c.Saved("RandomVoice", &VantorCmtAudio::RandomVoice);
    c.Saved("IsLoop", &VantorCmtAudio::IsLoop);
    c.Saved("TimeScaleState", &VantorCmtAudio::TimeScaleState);
});
