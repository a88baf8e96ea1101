#pragma once

#include "engine/frame/Routine.h"

#include <memory>

// After a relogin: sends everything again that the server hasn't confirmed.
class ProcessDataRetrans : public std::enable_shared_from_this<ProcessDataRetrans> {
public:
    Routine Start();

    bool Success = false;  // once it has ended
};
