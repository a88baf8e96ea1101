#pragma once

#include "engine/model/ModelPose.h"
#include "engine/object/Behaviour.h"

// Base of components that move their object by clips. Its time only goes on while it is enabled and its object active.
class ClipPlayer : public Behaviour {
public:
    // The main loop's part: advances all players and poses their models, in the order in which they were made. Then
    // sets the fields and calls the methods that their clips say.
    static void AdvanceAll();
    static int StepCount();  // how often AdvanceAll was called

    // Derived classes that override these have to call them, too.
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    // Moves on by so many seconds of game time, and poses the model. Must not run scripts: they could destroy players
    // while AdvanceAll goes through them.
    virtual void Advance(float deltaTime) = 0;

    void ShowPose(std::span<ModelPose::Part* const> parts);
    // Has AdvanceAll make the clip's calls between two times. These aren't wrapped: when a clip repeats, they grow
    // beyond its length.
    void CallMethods(const AnimationClip& clip, WrapMode wrap, double from, double to);

    ModelPose m_Pose;
};
