#pragma once

#include "engine/model/ModelPose.h"
#include "engine/object/Behaviour.h"

// Base of components that move their object by clips. Takes part in the frame while it is switched on and its object is
// active; else its time stands still.
class ClipPlayer : public Behaviour {
public:
    // The main loop's part: all players move on and pose their models, in the order in which they were made. Then the
    // components that clips drive or call get their share.
    static void AdvanceAll();
    static int StepCount();  // how often that was begun

    // Classes below that override these call them too.
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    // By this much game time. Runs no code of the game.
    virtual void Advance(float deltaTime) = 0;

    void ShowPose(std::span<ModelPose::Part* const> parts);
    // The clip was played from one time to another, both counted on without end.
    void CallMethods(const AnimationClip& clip, WrapMode wrap, double from, double to);

    ModelPose m_Pose;
};
