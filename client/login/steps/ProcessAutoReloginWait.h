#pragma once

#include "engine/frame/Routine.h"

#include <memory>

// Watches the connection to the game server after a login, and calls LoginManager::OnLinkLost when it is lost. Each object watches one
// connection: the next login or relogin makes a new object.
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
