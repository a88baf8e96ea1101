#pragma once

#include "client/framework/messages/Controller.h"

// Creates the long-lived managers, in a fixed order.
class StartUpCommand final : public ControllerCommand {
public:
    void Execute(const IMessage& message) override;
};
