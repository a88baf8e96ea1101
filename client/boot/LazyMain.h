#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Activates two objects of its scene, two seconds after its own start.
class LazyMain final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<LazyMain> s_Class;

    Routine ActivateLater();

    Ref<SceneObject> gameManager, skillObj;
};
