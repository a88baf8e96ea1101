#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Switches on two objects of its scene, two seconds after it was switched on itself.
class LazyMain final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<LazyMain> s_Class;

    Routine ActivateLater();

    Ref<SceneObject> gameManager, skillObj;
};
