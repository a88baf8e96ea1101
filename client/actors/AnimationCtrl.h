#pragma once

#include "client/actors/AnimType.h"
#include "engine/math/Curve.h"
#include "engine/model/Animation.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;
class VantorActorCtrl;
template <class T> class Class;

// Plays a character's clips by what it does: "Ani_Sproutling_Hurt_01" for HURT, faded, repeated and layered as a hurt is.
//
// SetAnimNames comes first, and again when the model has other clips. Without an Animation on the model, nothing plays.
class AnimationCtrl {
public:
    explicit AnimationCtrl(VantorActorCtrl& owner);

    // Finds out the model's name from its first clip, and with it the clip of each kind.
    void SetAnimNames();
    // The clip of one kind, in a variant of the model if one is named: "Ani_Sproutling_Red_Hurt_01".
    void SetAnimName(AnimType kind, std::string_view variant);

    // These return which of the kind's clips plays. Only attacks and skills take the speed, and most kinds have a wrap mode of
    // their own. What the model has no clip for looks like standing idle. The flag means nothing.
    int CallAnim(AnimType kind, float fadeSeconds, WrapMode wrap, float speed, bool flag);
    int CallAnim(AnimType kind, float fadeSeconds, WrapMode wrap, bool flag) { return CallAnim(kind, fadeSeconds, wrap, 1, flag); }
    int CallAnim(AnimType kind, bool flag) { return CallAnim(kind, m_fDefaultFadeTime, WrapMode::Default, 1, flag); }
    int CallAnim(AnimType kind) { return CallAnim(kind, true); }
    // From a part of its length on, with nothing but these settings.
    void CallAnimWithTime(AnimType kind, float fadeSeconds, WrapMode wrap, int layer, float speed, float normalizedTime);
    void PlaySpeIdle();      // or plain idle
    void PlayGetHeroAnim();  // the end of its birth, then the special idle

    void Stop();
    void Stop(AnimType kind);  // leaves the idle clip alone if the kind only borrows it
    // Whether the kind has a clip's name.
    bool SetAnimSpeed(AnimType kind, float speed);
    void Pause(bool pause);

    bool IsPlaying() const;
    bool IsPlayingAnim(AnimType kind) const;
    float GetAnimLength(AnimType kind) const;
    float GetRemainLength(AnimType kind) const;  // of the present cycle

    // Poses any object with nodes of the same names.
    void Sample(SceneObject& target, AnimType kind, float time) const;

private:
    static const Class<AnimationCtrl> s_Class;

    using Names = std::vector<std::string>;

    const Names& NamesOf(AnimType kind) const;  // throws when the kind has none
    bool IsBorrowed(AnimType kind, const std::string& name) const;
    const std::string& Choose(const Names& names, int& index);
    void LetIdleGoOnBelow(const AnimationState& next) const;
    int PlayAnimClip(AnimType kind, const Names& names, float fadeSeconds, WrapMode wrap, int layer, bool restart, float speed);
    AnimationState* OnlyState(AnimType kind) const;

    float m_fDefaultFadeTime = 0.12f;
    std::map<AnimType, Names> m_kAnimNames;
    Ref<Animation> m_kAnimation;
    std::string m_sModelName, m_sCurAnimName;
    std::map<std::string, float> m_kPausedSpeeds;
    bool m_bPaused = false;
};
