/*
 * Connects events with Lua in both directions. An assignment from a script is spread into single
 * functions on the Lua stack, from which the event takes its new listeners; a raise from a script
 * is fitted to the event's parameter types first. Listeners stored in content are called by method
 * name, on their target or one of its components.
 */
#include "engine/script/Event.h"

#include "engine/base/Errors.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/CallableNames.h"
#include "engine/script/FunctionSum.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"

#include <lua.hpp>

#include <algorithm>

namespace Bind {

void PushEvent(lua_State* state, std::shared_ptr<EventLink> event) { PushRecord(state, Class<EventLink>::Info(), std::move(event)); }

// PushListeners runs first and its count tells MakeOne how many functions to combine, so the
// script gets a value made from the present listeners, not the event itself.
void PushCallbacks(lua_State* state, const EventLink& event) { FunctionSum::MakeOne(state, event.PushListeners(state)); }

void MakeRoom(lua_State* state, std::size_t values) {
    // The limit is tested first, so the cast to int can't overflow. 5000 values ask for 5008
    // slots.
    if (values > 5000 || !lua_checkstack(state, static_cast<int>(values) + 8))
        throw ScriptError("an event has more listeners than scripts can take at once");
}

EventLink* EventAt(lua_State* state, int index) {
    const ScriptBox* const box = state ? ScriptBox::At(state, index) : nullptr;
    return box && box->Type == &Class<EventLink>::Info() ? static_cast<EventLink*>(box->Record) : nullptr;
}

void AssignEvent(EventLink& event, const Argument& argument) {
    lua_State* const state = argument.State;
    if (EventAt(state, argument.Index) == &event)
        return;
    const int top = lua_gettop(state);
    const int count = FunctionSum::PushParts(state, argument.Index);
    // Thrown before the event is touched, so it keeps its listeners when the value is of a wrong
    // type.
    if (count < 0)
        throw TypeError("an event takes a function or nil, not " + Received(state, argument.Index));
    // The parts lie above the old top: with top 3 and count 2 they are at 4 and 5. A count of 0
    // just empties the added listeners.
    event.Assign(state, top + 1, count);
    lua_settop(state, top);
}

namespace {

// The objects that may have the listener's method: the target and, if it is a scene object, its components. Found for
// all listeners before the first call, which may destroy some.
std::vector<Object*> WhoListens(const StoredListener& listener) {
    std::vector<Object*> found;
    if (Object* const target = listener.Target.Get())
        found.push_back(target);
    if (const auto* const object = found.empty() ? nullptr : dynamic_cast<SceneObject*>(found[0]))
        found.insert(found.end(), object->Components().begin(), object->Components().end());
    return found;
}

ScriptValue ArgumentOf(const StoredListener& listener, const ScriptValue& eventArgument) {
    using Passes = StoredListener::Passes;
    switch (listener.What) {
    case Passes::EventArgument: return eventArgument;
    case Passes::Nothing: break;
    // Number stands for the bool, too: 0 is false, anything else is true.
    case Passes::Bool: return listener.Number != 0;
    case Passes::Int:
    case Passes::Float: return listener.Number;
    case Passes::Text: return listener.Text;
    case Passes::Object: return listener.Other;
    }
    return {};
}

}  // namespace

void CallStored(const std::vector<StoredListener>& stored, const ScriptValue& eventArgument) {
    // A copy, as a called method may change the event's stored list or end the event, which clears
    // it.
    const std::vector<StoredListener> listeners = stored;
    std::vector<std::vector<Object*>> targets;
    for (const StoredListener& listener : listeners)
        targets.push_back(WhoListens(listener));
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        const ScriptValue argument = ArgumentOf(listeners[i], eventArgument);
        const auto isTaken = [&](Object* target) { return CallByName(*target, listeners[i].Method, argument); };
        // The search stops at the first object that takes the call, the target before its
        // components, so one listener runs one method at most. A listener whose target is gone is
        // skipped without an error.
        if (!targets[i].empty() && std::ranges::none_of(targets[i], isTaken))
            throw KeyError(targets[i][0]->GetClass().Name + " has no method " + listeners[i].Method + " for a stored listener.");
    }
}

namespace {

void Raise(EventLink& event, OpenArguments values) {
    const CallbackType& type = event.Type();
    // Fits the values to the event: with two parameters, one value gets an empty second, and a
    // third is dropped.
    values.resize(type.ParameterCount);
    std::vector<Argument> arguments;
    // Keeps the converted arguments alive until the event's Raise has returned.
    std::vector<std::unique_ptr<ScriptArgument>> held;
    for (int i = 0; i < type.ParameterCount; ++i) {
        held.push_back(std::make_unique<ScriptArgument>(values[i], *type.Parameters[i]));
        arguments.push_back(held.back()->Get());
    }
    event.Raise(arguments.data());
}

const Class<EventLink> s_EventClass("EventLink", [](Builder<EventLink>& c) {
    c.Function("Add", &EventLink::Add, Defaults(nullptr));
    c.Function("Remove", &EventLink::Remove, Defaults(nullptr));
    c.Function("RemoveAll", &EventLink::RemoveAll);
    c.Function("Raise", &Raise);
    // Lets scripts raise an event by calling it like a function.
    c.Function("__call", &Raise);
    c.Property("Count", &EventLink::Count);
});

}  // namespace

}  // namespace Bind

const Class<StoredListener> StoredListener::s_Class("StoredListener", [](Builder<StoredListener>& c) {
    c.Saved("Target", &StoredListener::Target);
    c.OneOf("Method", &StoredListener::Method, &CallableNames);  // a function that scripts can call, too, with one argument at most
    c.Saved("What", &StoredListener::What);
    c.Saved("Number", &StoredListener::Number);
    c.Saved("Text", &StoredListener::Text);
    c.Saved("Other", &StoredListener::Other);
});

namespace {
const Class<StoredListener::Passes> s_PassesClass("StoredListener.Passes");
}  // namespace
