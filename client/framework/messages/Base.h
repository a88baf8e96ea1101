#pragma once

#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class AppFacade;
class IView;

// Base of managers and views: finds the facade, and subscribes views to messages.
class Base : public Behaviour {
public:
    AppFacade& CachedFacade();

    void SubscribeView(IView& view, const std::vector<std::string>& names);
    void UnsubscribeView(IView& view, const std::vector<std::string>& names);

private:
    static const Class<Base> s_Class;

    AppFacade* m_Facade = nullptr;
};
