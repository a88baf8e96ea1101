#pragma once

#include "engine/model/ModelPose.h"

#include <string>

// One clip of an Animation and how it is played. Speed, Wrap and Layer can be set at any time, and stay when the clip
// is stopped or started.
class AnimationState {
public:
    AnimationState(std::string name, AnimationClip* clip);

    const std::string& Name() const { return m_Name; }  // the name by which the Animation plays the clip
    float Length() const { return m_Length; }           // of the clip, in seconds
    AnimationClip* Clip() const { return m_Part.Clip.Get(); }

    // How far the clip has been played, in seconds of the clip. With Loop, PingPong and ClampForever, this grows beyond the
    // clip's length.
    float Time() const { return static_cast<float>(m_Time); }
    void SetTime(float time);
    float NormalizedTime() const { return m_Length > 0 ? Time() / m_Length : 0; }  // Time in lengths of the clip: 1 is its end
    void SetNormalizedTime(float time) { SetTime(time * m_Length); }
    float Speed = 1;                    // 1: as the clip was made; below 0: backwards
    WrapMode Wrap = WrapMode::Default;  // Default: as the clip says
    int Layer = 0;                      // higher ones cover lower ones

    float Weight() const { return m_Part.Weight; }  // how much the clip counts among those that play, 0 to 1
    void SetWeight(float weight);

private:
    friend class Animation;

    static const Class<AnimationState> s_Class;

    WrapMode WrapInUse() const;
    void Begin(float weight);
    void End(bool keepsWrittenTime);
    bool FadeTo(float weight, float seconds);  // false when this fade is under way already
    bool MoveOn(float deltaTime);  // false when the clip has faded out, or has ended and no fade is under way

    std::string m_Name;
    float m_Length = 0;
    double m_Time = 0;  // not a float, as a loop may play for days
    int m_TimeWrittenAfter = -1;  // ClipPlayer::StepCount when SetTime was called last

    bool m_IsPlaying = false;
    bool m_IsOver = false;     // played to its end; shows its last moment until its fade is done
    int m_BegunIn = 0;         // Clock::FrameCount, as is m_FadeBegunIn
    float m_FadeTarget = 1, m_FadeLeft = 0;
    int m_FadeBegunIn = 0;
    ModelPose::Part m_Part;
};
