#pragma once

#include "client/framework/messages/Base.h"
#include "client/framework/messages/Controller.h"

// A component that listens for the client's own messages, which scripts can't send.
class View : public Base, public IView {
public:
    void OnMessage(const IMessage& message) override {}

private:
    static const Class<View> s_Class;
};
