#pragma once

#include "engine/object/Behaviour.h"

// Begins a scene for tests with the game manager alone. The scene needs an object "GameManager".
class TestGame final : public Behaviour {
public:
    void OnCreated() override;

private:
    static const Class<TestGame> s_Class;
};
