#pragma once

#include "client/actors/AnimType.h"
#include "client/battle/commands/VantorCmtBase.h"

// What a character does: the timeline's owner, or its target. Most clips run out by themselves, whenever the command ends.
class VantorCmtAnimation final : public VantorCmtBase {
public:
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtAnimation> s_Class;

    const Ref<VantorActorCtrl>& Actor() const;

    AnimType m_Anim = AnimType::IDLE;
    bool FadeToNone = false;  // in the end, it stands idle again, which HURT needs
    bool PlayForTarget = false;
};
