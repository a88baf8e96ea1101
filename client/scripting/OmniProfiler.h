#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

// Measures how many frames a second the player sees, and how much memory the game takes.
class OmniProfiler final : public Behaviour {
public:
    float RefreshInterval = 1;       // seconds of real time between two values
    Callback<void()> RefreshAction;  // called when there is a new FPS

    float FPS() const { return m_FPS; }

    static float TotalUsedMemory();    // physical memory that the game uses, in MiB
    static float TotalAllocMemory();   // memory that the game has requested from the system, used or not, in MiB
    static float ManagedUsedMemory();  // memory that native code uses, in MiB; without that of scripts
    static float ManagedAllocMemory(); // memory that is set aside for native code, in MiB

    void OnFrame() override;

private:
    static const Class<OmniProfiler> s_Class;

    int frameCount = 0;
    float elapsedTime = 0;
    float m_FPS = 0;
};
