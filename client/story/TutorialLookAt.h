#pragma once

#include "engine/object/Behaviour.h"

#include <string>

// Keeps its object turned to another one, upright: a signpost, somebody who looks after the player.
class TutorialLookAt final : public Behaviour {
public:
    Ref<Transform> Target;

    void LookAt(const std::string& name);  // from now on, if there is an object of this name
    void StopLookAt();                     // it stays as it is turned
    void ResetTransform();                 // to where its parent is, as large and turned as that; while it looks, it turns back

    void OnFrame() override;

private:
    static const Class<TutorialLookAt> s_Class;

    bool _isLooking = false;
};
