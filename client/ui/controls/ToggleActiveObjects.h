#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Toggle;
template <class T> class Class;

// Shows some objects while the toggle on its object is on, and others while it is off.
class ToggleActiveObjects final : public Behaviour {
public:
    void OnClick(bool isOn);

    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<ToggleActiveObjects> s_Class;

    std::vector<Ref<SceneObject>> actives, inactives;
    Ref<Toggle> cachedToggle;
};
