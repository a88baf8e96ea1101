#pragma once

#include "engine/object/Behaviour.h"

// For test scenes: begins the game with the GameManager as the only manager. Scripts don't start, since there is no LuaManager. The scene
// needs an object "GameManager".
class TestGame final : public Behaviour {
public:
    void OnCreated() override;

private:
    static const Class<TestGame> s_Class;
};
