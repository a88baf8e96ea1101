#pragma once

#include "engine/object/Behaviour.h"

// Starts the client's framework: its object, "GameManager", gets all managers.
class Main final : public Behaviour {
public:
    // Starts the framework at once if there is an object "GameManager". Else creates one, which starts it in the next frame.
    static void CreateGameManagerObj();

    void OnStarted() override;

private:
    static const Class<Main> s_Class;
};
