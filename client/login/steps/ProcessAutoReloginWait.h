#pragma once

#include "engine/frame/Routine.h"

#include <memory>

// Watches the game's connection while the player is in, and logs in again when it is lost. Used once: the next login or
// relogin begins a new one.
class ProcessAutoReloginWait : public std::enable_shared_from_this<ProcessAutoReloginWait> {
public:
    Routine Start();
    // Call before the connection is ended on purpose: then there is no relogin. Has no effect before Start.
    void Close() { m_Closed = true; }

private:
    void OnDisconnect() { m_Disconnected = true; }

    bool m_Closed = false;
    bool m_Disconnected = false;
};
