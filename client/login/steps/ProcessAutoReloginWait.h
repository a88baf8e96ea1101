#pragma once

#include "engine/frame/Routine.h"

#include <memory>

// Watches the game's connection while the player is in, and logs in again when it is lost. Used once: the next login or
// relogin begins a new one.
class ProcessAutoReloginWait : public std::enable_shared_from_this<ProcessAutoReloginWait> {
public:
    Routine Start();
    // Before the connection is ended on purpose. Counts from the start on.
    void Close() { m_Closed = true; }

private:
    void OnDisconnect() { m_Disconnected = true; }

    bool m_Closed = false;
    bool m_Disconnected = false;
};
