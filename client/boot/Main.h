#pragma once

#include "engine/object/Behaviour.h"

// Starts the client's framework, which adds all managers to the object "GameManager".
class Main final : public Behaviour {
public:
    // Starts the framework at once if there is an object "GameManager". Else creates that object, which starts the framework in the
    // next frame.
    static void CreateGameManagerObj();

    void OnStarted() override;

private:
    static const Class<Main> s_Class;
};
