#pragma once

#include "engine/script/Event.h"

#include <type_traits>

// Tells a control's listeners of its new value for as long as it is that. A listener that changes it has told everybody of the newer
// one when it returns; the others would hear the old one last.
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
