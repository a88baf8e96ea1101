#pragma once

#include "client/actors/AnimType.h"
#include "client/battle/commands/VantorCmtBase.h"

// Plays an animation on the timeline's owner or target. The end of the command only stops SHOW1, SHOW2 and SHOW3. Other
// animations go on, and end as AnimType says, unless FadeToNone is set.
class VantorCmtAnimation final : public VantorCmtBase {
public:
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtAnimation> s_Class;

    const Ref<VantorActorCtrl>& Actor() const;

    AnimType m_Anim = AnimType::IDLE;
    bool FadeToNone = false;     // the character goes back to its idle clip when the command ends, which HURT needs
    bool PlayForTarget = false;  // true: the target plays the animation, false: the owner
};
