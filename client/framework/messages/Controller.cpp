/*
 * Finds the receivers of a message under the lock, then calls them after releasing it. A command
 * takes precedence: views that listen for the same name get nothing while it is registered. Views
 * are called in the order in which they first subscribed.
 */
#include "client/framework/messages/Controller.h"

#include <algorithm>

namespace {

bool Contains(const std::vector<std::string>& names, const std::string& name) { return std::ranges::find(names, name) != names.end(); }

}  // namespace

Controller& Controller::Instance() {
    static Controller& instance = *new Controller;  // never destroyed: destructors may send messages until the process ends
    return instance;
}

void Controller::ExecuteCommand(const IMessage& message) {
    CommandType command = nullptr;
    std::vector<Subscription> listening;
    {
        // The mutex isn't recursive: if it were still held below, a command that registers another
        // one would block itself.
        const std::lock_guard lock(m_Lock);
        if (const auto found = m_CommandTypes.find(message.Name()); found != m_CommandTypes.end())
            command = found->second;
        else
            std::ranges::copy_if(m_Subscriptions, std::back_inserter(listening), [&](const Subscription& subscription) {
                return Contains(subscription.Names, message.Name());
            });
    }
    if (command)
        command()->Execute(message);
    // This is a copy, so a view that an earlier one unsubscribes still gets this message.
    for (const Subscription& subscription : listening)
        if (!subscription.IsOver())  // an earlier view may have destroyed this one
            subscription.View->OnMessage(message);
}

void Controller::RegisterCommand(std::string_view name, CommandType type) {
    const std::lock_guard lock(m_Lock);
    // A second command of the same name replaces the first.
    m_CommandTypes.insert_or_assign(std::string(name), type);
}

void Controller::RemoveCommand(std::string_view name) {
    const std::lock_guard lock(m_Lock);
    if (const auto found = m_CommandTypes.find(name); found != m_CommandTypes.end())
        m_CommandTypes.erase(found);
}

bool Controller::HasCommand(std::string_view name) {
    const std::lock_guard lock(m_Lock);
    return m_CommandTypes.contains(name);
}

void Controller::RegisterViewCommand(IView& view, const std::vector<std::string>& names) {
    const std::lock_guard lock(m_Lock);
    // This must precede the search: a new view may have the address of a destroyed one, and would
    // otherwise join its ended subscription and get nothing.
    std::erase_if(m_Subscriptions, [](const Subscription& subscription) { return subscription.IsOver(); });
    if (Subscription* const subscription = FindSubscription(view)) {
        for (const std::string& name : names)
            if (!Contains(subscription->Names, name))
                subscription->Names.push_back(name);
        return;
    }
    auto* const object = dynamic_cast<Object*>(&view);
    // A view that isn't an Object never counts as over, so it must unsubscribe before it is
    // destroyed.
    m_Subscriptions.push_back({&view, object, object != nullptr, names});
}

void Controller::RemoveViewCommand(IView& view, const std::vector<std::string>& names) {
    const std::lock_guard lock(m_Lock);
    // A subscription that loses its last name stays in the list, but matches no message.
    if (Subscription* const subscription = FindSubscription(view))
        for (const std::string& name : names)
            if (const auto first = std::ranges::find(subscription->Names, name); first != subscription->Names.end())
                subscription->Names.erase(first);
}

// Call it with m_Lock held. The pointer is valid until m_Subscriptions changes.
Controller::Subscription* Controller::FindSubscription(const IView& view) {
    const auto found = std::ranges::find(m_Subscriptions, &view, &Subscription::View);
    return found == m_Subscriptions.end() ? nullptr : &*found;
}
