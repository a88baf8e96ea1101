#pragma once

#include "engine/object/Ref.h"

#include <string>

class Animator;
template <class T> class Class;

// One effect of an area: an animator that plays it while one switch is on, and ends it and returns to its state "Default" once
// another is. That state needs a clip, too, or who comes back to the place finds it as he left it. A copy works on the same animator.
struct AreaEffectConfig {
    std::string m_Name;  // its object's, with its place in the list: "Market_0"
    Ref<Animator> m_EffectAnimator;
    float m_StartDelayTime = 0, m_StopDelayTime = 0;
    std::string m_StartParam = "Start", m_StopParam = "Stop";

    void StartEffect() const;
    void StopEffect() const;
    // In each frame: takes back the switch that ended it.
    void Update() const;

private:
    static const Class<AreaEffectConfig> s_Class;
};
