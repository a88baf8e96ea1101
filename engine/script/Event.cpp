#include "engine/script/Event.h"

#include "engine/base/Errors.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptError.h"

#include <lua.hpp>

namespace Bind {

void PushEvent(lua_State* state, std::shared_ptr<EventLink> event) {
    PushRecord(state, Class<EventLink>::Info(), std::move(event));
}

void AssignEvent(EventLink& event, const Argument& argument) {
    if (lua_isfunction(argument.State, argument.Index) || lua_isnoneornil(argument.State, argument.Index))
        return event.Assign(Convert<ScriptFunction>::Take(
            {.State = argument.State, .Index = argument.Index, .IsMissing = lua_isnoneornil(argument.State, argument.Index) != 0}));
    // `x.OnClick = x.OnClick + f` assigns the event to itself.
    const ScriptBox* const box = ScriptBox::At(argument.State, argument.Index);
    if (!box || box->Record != &event)
        throw TypeError("an event takes a function or nil, not " + Received(argument.State, argument.Index));
}

void CallStored(const StoredListener& listener, const ScriptValue& eventArgument) {
    Object* const target = listener.Target.Get();
    if (!target)
        return;
    using Passes = StoredListener::Passes;
    ScriptValue argument;
    switch (listener.What) {
    case Passes::EventArgument: argument = eventArgument; break;
    case Passes::Nothing: break;
    case Passes::Bool: argument = listener.Number != 0; break;
    case Passes::Int:
    case Passes::Float: argument = listener.Number; break;
    case Passes::Text: argument = listener.Text; break;
    case Passes::Object: argument = listener.Other; break;
    }
    if (CallByName(*target, listener.Method, argument))
        return;
    // Layouts name objects; one of its components has the method.
    if (const auto* const object = dynamic_cast<SceneObject*>(target))
        for (Component* component : object->Components())
            if (CallByName(*component, listener.Method, argument))
                return;
    throw KeyError(target->GetClass().Name + " has no method " + listener.Method + " for a stored listener.");
}

namespace {

void Invoke(EventLink& event, OpenArguments values) {
    const CallbackType& type = event.Type();
    std::vector<Argument> arguments;
    std::vector<std::unique_ptr<ScriptArgument>> held;
    for (int i = 0; i < type.ParameterCount; ++i) {
        held.push_back(std::make_unique<ScriptArgument>(
            i < static_cast<int>(values.size()) ? values[i] : ScriptValue(), *type.Parameters[i]));
        arguments.push_back(held.back()->Get());
    }
    event.Raise(arguments.data());
}

const Class<EventLink> s_EventClass("EventList", [](Builder<EventLink>& c) {
    c.Function("AddListener", &EventLink::Add, Defaults(nullptr));
    c.Function("RemoveListener", &EventLink::Remove, Defaults(nullptr));
    c.Function("RemoveAllListeners", &EventLink::RemoveAll);
    c.Function("Invoke", &Invoke);
    c.Function("__call", &Invoke);
    c.Function("__add", [](std::shared_ptr<EventLink> event, ScriptFunction function) {
        event->Add(function, nullptr);
        return event;
    });
    c.Function("__sub", [](std::shared_ptr<EventLink> event, ScriptFunction function) {
        event->Remove(function, nullptr);
        return event;
    });
    c.Property("Count", &EventLink::Count);
});

}  // namespace

}  // namespace Bind

const Class<StoredListener> StoredListener::s_Class("StoredListener", [](Builder<StoredListener>& c) {
    c.Saved("Target", &StoredListener::Target);
    c.Saved("Method", &StoredListener::Method);
    c.Saved("What", &StoredListener::What);
    c.Saved("Number", &StoredListener::Number);
    c.Saved("Text", &StoredListener::Text);
    c.Saved("Other", &StoredListener::Other);
});

namespace {
const Class<StoredListener::Passes> s_PassesClass("StoredListener.Passes", [](Builder<StoredListener::Passes>& c) {
    using Passes = StoredListener::Passes;
    c.Value("EventArgument", Passes::EventArgument);
    c.Value("Nothing", Passes::Nothing);
    c.Value("Bool", Passes::Bool);
    c.Value("Int", Passes::Int);
    c.Value("Float", Passes::Float);
    c.Value("Text", Passes::Text);
    c.Value("Object", Passes::Object);
});
}  // namespace
