#pragma once

#include "engine/object/Behaviour.h"

#include <string>

// Keeps its object turned to another one, but upright: for a signpost, or a character that watches the player.
class TutorialLookAt final : public Behaviour {
public:
    Ref<Transform> Target;  // the object to which this one is turned, set by LookAt; has no effect before that

    void LookAt(const std::string& name);  // turns to the object with this name from now on; ignored if there is none
    void StopLookAt();                     // the object keeps its rotation
    void ResetTransform();                 // resets place, rotation and scale to the parent's; LookAt goes on

    void OnFrame() override;

private:
    static const Class<TutorialLookAt> s_Class;

    bool _isLooking = false;
};
