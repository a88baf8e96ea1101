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

// Plays a character's clips by AnimType: "Ani_Sproutling_Hurt_01" for HURT, with the fade, wrap mode and layer of that kind. Each
// VantorActorCtrl has one, m_kAnimCtrl.
//
// After New, and when the model gets other clips, call SetAnimNames first. Without an Animation on the model's topmost object, nothing
// plays.
class AnimationCtrl {
public:
    explicit AnimationCtrl(VantorActorCtrl& owner);

    // Finds out the model's name from its first clip, and with it the clip of each kind.
    void SetAnimNames();
    // Chooses the clip of one kind. With the variant "Red", it is "Ani_Sproutling_Red_Hurt_01"; an empty variant means the usual one.
    void SetAnimName(AnimType kind, std::string_view variant);

    // Plays the clip of a kind, and returns its number among the kind's clips: 0, since there is only one. Most kinds have a wrap mode
    // of their own, and some a fade time, which replace those given. Only ATTACK, ATTACK2, PREPARE and the skills take the speed. The
    // flag is ignored.
    int CallAnim(AnimType kind, float fadeSeconds, WrapMode wrap, float speed, bool flag);
    int CallAnim(AnimType kind, float fadeSeconds, WrapMode wrap, bool flag) { return CallAnim(kind, fadeSeconds, wrap, 1, flag); }
    int CallAnim(AnimType kind, bool flag) { return CallAnim(kind, m_fDefaultFadeTime, WrapMode::Default, 1, flag); }
    int CallAnim(AnimType kind) { return CallAnim(kind, true); }
    // Plays the clip from a point within its length on, 0 for its start to 1 for its end, with these settings instead
    // of the kind's own. If the idle clip stands in, only the fade and the point count.
    void CallAnimWithTime(AnimType kind, float fadeSeconds, WrapMode wrap, int layer, float speed, float normalizedTime);
    void PlaySpeIdle();      // plays SPE_IDLE; without a clip for it, IDLE
    void PlayGetHeroAnim();  // plays the end of BORN, then SPE_IDLE

    void Stop();
    void Stop(AnimType kind);  // throws for NONE; does nothing for other kinds than IDLE that play the idle clip
    // Sets the speed of a kind's clip, unless the idle clip stands in for it. For ATTACK, ATTACK2, BORN, PREPARE and the skills, this
    // only lasts until they are next played. Returns true. Throws for NONE, and before SetAnimNames.
    bool SetAnimSpeed(AnimType kind, float speed);
    void Pause(bool pause);  // halts all clips, or with false lets them go on as fast as before

    bool IsPlaying() const;
    bool IsPlayingAnim(AnimType kind) const;
    float GetAnimLength(AnimType kind) const;  // in seconds; if the model lacks the clip, that of the one played instead, mostly IDLE's
    // Returns how much is left of the clip's present cycle, in seconds at speed 1: the whole length when the clip isn't played. A clip
    // that keeps its last pose goes on counting cycles.
    float GetRemainLength(AnimType kind) const;

    // Poses the target as in the clip at that time, in seconds. The target can be any object with nodes of the same names.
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
