#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

template <class T> class Class;

// Makes the objects of ObjectList inactive when it starts.
class DisableGo final : public Behaviour {
public:
    std::vector<Ref<SceneObject>> ObjectList;

    void OnStarted() override;

private:
    static const Class<DisableGo> s_Class;
};
