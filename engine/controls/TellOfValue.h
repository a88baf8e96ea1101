#pragma once

#include "engine/script/Event.h"

#include <type_traits>

// Calls a control's listeners with its new value, and stops as soon as isStill returns false: then a listener has
// changed the value again, which has already called all of them with the newer one.
template <class T, class F>
void TellOfValue(const Event<T>& event, const std::type_identity_t<T>& value, F&& isStill) {
    const auto listeners = event.Listeners();
    Event<T> stored = event;
    stored.RemoveAll();
    stored(value);
    for (const auto& listener : listeners) {
        if (!isStill())
            return;
        listener(value);
    }
}
