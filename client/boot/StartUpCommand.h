#pragma once

#include "client/framework/messages/Controller.h"

// Makes the long-lived managers, in their fixed order.
class StartUpCommand final : public ControllerCommand {
public:
    void Execute(const IMessage& message) override;
};
