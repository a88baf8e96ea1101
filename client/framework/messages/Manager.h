#pragma once

#include "client/framework/messages/Base.h"

// Base of the long-lived managers that the facade knows by name.
class Manager : public Base {
private:
    static const Class<Manager> s_Class;
};
