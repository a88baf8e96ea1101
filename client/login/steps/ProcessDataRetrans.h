#pragma once

#include "engine/frame/Routine.h"

#include <memory>

// After a relogin: sends the kept messages that the server hasn't confirmed. See Net.
class ProcessDataRetrans : public std::enable_shared_from_this<ProcessDataRetrans> {
public:
    Routine Start();

    bool Success = false;  // set by Start
};
