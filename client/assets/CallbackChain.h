#pragma once

#include "engine/log/FirstError.h"
#include "engine/script/Callback.h"

#include <utility>
#include <vector>

// The callbacks of several requests for the same thing. Calling the chain calls all of them, in the order in which they were added,
// even if one throws. The first exception is then thrown to the caller; further ones are logged.
template <class... A>
class CallbackChain {
public:
    CallbackChain() = default;
    CallbackChain(std::nullptr_t) {}
    CallbackChain(Callback<void(A...)> callback) : m_Calls{std::move(callback)} {}
    template <class T, class F> CallbackChain(T owner, F function) : CallbackChain(Callback<void(A...)>(owner, std::move(function))) {}

    CallbackChain& operator+=(const CallbackChain& other) {
        m_Calls.insert(m_Calls.end(), other.m_Calls.begin(), other.m_Calls.end());
        return *this;
    }
    explicit operator bool() const { return !m_Calls.empty(); }
    void operator()(A... arguments) const {
        const auto calls = m_Calls;  // a copy: a callback may change or destroy the chain
        FirstError error;
        for (const auto& call : calls)
            error.Hold([&] { call(arguments...); });
        error.LetOut();
    }

private:
    std::vector<Callback<void(A...)>> m_Calls;
};
