#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

#include <vector>

// Switches some objects off when it starts.
class DisableGo final : public Behaviour {
public:
    std::vector<Ref<SceneObject>> ObjectList;

    void OnStarted() override;

private:
    static const Class<DisableGo> s_Class;
};
