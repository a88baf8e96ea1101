#pragma once

#include "engine/events/EventHandlers.h"

#include <functional>
#include <type_traits>

class Component;
class SceneObject;

namespace detail {
using HandlerTest = bool (*)(const Component&);
template <class H> bool IsHandler(const Component& component) { return dynamic_cast<const H*>(&component) != nullptr; }

bool SendEvent(SceneObject* object, HandlerTest isHandler, const char* hook, const std::function<void(Component&)>& call);
SceneObject* FindHandler(SceneObject* object, HandlerTest isHandler);
}  // namespace detail

// Hands an event of one kind to all enabled handlers on this object, in component order:
//
//     SendEvent(target, &PointerClickHandler::OnPointerClick, event);
//
// An error in one is logged, and the next one gets its turn. False when there was no handler.
template <class H, class E>
bool SendEvent(SceneObject* object, void (H::*kind)(E&), std::type_identity_t<E>& event) {
    return detail::SendEvent(
        object, detail::IsHandler<H>, H::Hook, [kind, &event](Component& component) { (dynamic_cast<H&>(component).*kind)(event); });
}

// Returns the object itself or its nearest ancestor that has an enabled handler of this kind; null when there is none.
template <class H> SceneObject* FindHandler(SceneObject* object) { return detail::FindHandler(object, detail::IsHandler<H>); }

// Sends an event to the object that FindHandler returns. Returns that object.
template <class H, class E>
SceneObject* SendEventUpwards(SceneObject* object, void (H::*kind)(E&), std::type_identity_t<E>& event) {
    SceneObject* const taker = FindHandler<H>(object);
    SendEvent(taker, kind, event);
    return taker;
}
