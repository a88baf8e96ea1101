#pragma once

#include "client/framework/messages/Message.h"
#include "engine/object/Ref.h"

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

// Handles one message: each message gets a new instance.
class ICommand {
public:
    virtual ~ICommand() = default;
    virtual void Execute(const IMessage& message) = 0;
};

// Base of commands.
class ControllerCommand : public ICommand {
public:
    void Execute(const IMessage& message) override {}
};

// Gets the messages that it has subscribed to.
class IView {
public:
    virtual ~IView() = default;
    virtual void OnMessage(const IMessage& message) = 0;
};

using CommandType = std::unique_ptr<ICommand> (*)();
template <class T> std::unique_ptr<ICommand> CommandOf() { return std::make_unique<T>(); }

class IController {
public:
    virtual ~IController() = default;

    virtual void RegisterCommand(std::string_view name, CommandType type) = 0;
    virtual void RegisterViewCommand(IView& view, const std::vector<std::string>& names) = 0;
    virtual void ExecuteCommand(const IMessage& message) = 0;
    virtual void RemoveCommand(std::string_view name) = 0;
    virtual void RemoveViewCommand(IView& view, const std::vector<std::string>& names) = 0;
    virtual bool HasCommand(std::string_view name) = 0;
};

// Brings each message to the one command of its name or, when there is none, to all views that listen for it. Any
// thread may send; commands and views run on the thread of the sender.
class Controller final : public IController {
public:
    static Controller& Instance();

    void RegisterCommand(std::string_view name, CommandType type) override;
    void RegisterViewCommand(IView& view, const std::vector<std::string>& names) override;
    void ExecuteCommand(const IMessage& message) override;
    void RemoveCommand(std::string_view name) override;
    void RemoveViewCommand(IView& view, const std::vector<std::string>& names) override;
    bool HasCommand(std::string_view name) override;

private:
    struct Subscription {
        IView* View;
        Ref<Object> Owner;  // the view itself if it is an Object, so that a destroyed one gets no messages
        bool IsObject;
        std::vector<std::string> Names;

        bool IsOver() const { return IsObject && !Owner; }
    };

    Subscription* FindSubscription(const IView& view);

    std::mutex m_Lock;  // guards the fields below; not held while commands and views run, so that they may change these
    std::map<std::string, CommandType, std::less<>> m_CommandTypes;
    std::vector<Subscription> m_Subscriptions;
};
