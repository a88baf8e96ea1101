/*
 * Links components to the facade and the message controller. The facade is looked up once per
 * component, then kept.
 */
#include "client/framework/messages/Base.h"

#include "client/framework/AppFacade.h"
#include "engine/object/Class.h"

AppFacade& Base::CachedFacade() {
    if (!m_Facade)
        m_Facade = &AppFacade::Instance();
    return *m_Facade;
}

void Base::SubscribeView(IView& view, const std::vector<std::string>& names) {
    // Without this test, an empty list would still add a subscription, one that listens for
    // nothing.
    if (!names.empty())
        Controller::Instance().RegisterViewCommand(view, names);
}

void Base::UnsubscribeView(IView& view, const std::vector<std::string>& names) {
    if (!names.empty())
        Controller::Instance().RemoveViewCommand(view, names);
}

const Class<Base> Base::s_Class("Base", [](Builder<Base>& c) { c.Base<Behaviour>(); });
