#pragma once

#include "client/framework/Base.h"
#include "client/framework/Controller.h"

// A component that listens for messages.
class View : public Base, public IView {
public:
    void OnMessage(const IMessage& message) override {}

private:
    static const Class<View> s_Class;
};
