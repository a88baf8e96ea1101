#pragma once

#include "engine/object/Behaviour.h"

#include <string>

// Keeps its object turned to another one, but upright: for a signpost, or a character that watches the player.
class TutorialLookAt final : public Behaviour {
public:
    Ref<Transform> Target;

    void LookAt(const std::string& name);  // from now on, if there is an object of this name
    void StopLookAt();                     // it stays as it is turned
    void ResetTransform();                 // resets place, rotation and scale to the parent's; LookAt goes on

    void OnFrame() override;

private:
    static const Class<TutorialLookAt> s_Class;

    bool _isLooking = false;
};
