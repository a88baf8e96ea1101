#pragma once

#include "engine/script/Event.h"

#include <type_traits>

// Calls a control's listeners with its new value: first those that are stored in the layout, then the added ones. `isStill`
// returns whether the control still has that value. A listener may set another value, which calls all listeners with the newer
// one: then the rest of the added ones don't get the older one.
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
