#pragma once

#include "client/framework/messages/Base.h"

// Base of most of the long-lived managers, such as the LoginManager.
class Manager : public Base {
private:
    static const Class<Manager> s_Class;
};
