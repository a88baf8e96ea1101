#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

// Measures how many frames a second the player sees, and how much memory the game takes.
class OmniProfiler final : public Behaviour {
public:
    float RefreshInterval = 1;       // seconds of real time between two values
    Callback<void()> RefreshAction;  // there is a new one

    float FPS() const { return m_FPS; }

    // In MiB.
    static float TotalUsedMemory();    // of the machine's memory
    static float TotalAllocMemory();   // what the system has promised
    static float ManagedUsedMemory();  // of it, what native code has in use; that of scripts is not in here
    static float ManagedAllocMemory(); // and what is set aside for it

    void OnFrame() override;

private:
    static const Class<OmniProfiler> s_Class;

    int frameCount = 0;
    float elapsedTime = 0;
    float m_FPS = 0;
};
