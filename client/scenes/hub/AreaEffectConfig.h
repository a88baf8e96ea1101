#pragma once

#include "engine/object/Ref.h"

#include <string>

class Animator;
template <class T> class Class;

// One effect of an area, played by an animator. Its bool parameter m_StartParam starts the effect; m_StopParam ends it and leads back
// to the state "Default". That state needs a clip, too, which resets what the effect has changed. A copy works on the same animator.
struct AreaEffectConfig {
    std::string m_Name;  // the object's name and the effect's place in its list, such as "Market_0"
    Ref<Animator> m_EffectAnimator;
    float m_StartDelayTime = 0, m_StopDelayTime = 0;
    std::string m_StartParam = "Start", m_StopParam = "Stop";

    void StartEffect() const;
    void StopEffect() const;
    // Call in each frame: resets m_StopParam once the animator is in "Default" again.
    void Update() const;

private:
    static const Class<AreaEffectConfig> s_Class;
};
