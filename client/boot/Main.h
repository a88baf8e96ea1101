#pragma once

#include "engine/object/Behaviour.h"

// Starts the client's framework: its object, "GameManager", gets all managers.
class Main final : public Behaviour {
public:
    // Starts it at once when there is such an object, else with the next frame, on a new one.
    static void CreateGameManagerObj();

    void OnStarted() override;

private:
    static const Class<Main> s_Class;
};
