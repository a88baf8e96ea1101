#pragma once

#include "engine/log/FirstError.h"
#include "engine/script/Callback.h"

#include <utility>
#include <vector>

// Callbacks of several askers for the same thing: each is called once, in the order in which they joined, also when one of them
// fails. The first failure is for whoever runs the chain.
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
        const auto calls = m_Calls;  // one of them may add to the chain or end it
        FirstError error;
        for (const auto& call : calls)
            error.Hold([&] { call(arguments...); });
        error.LetOut();
    }

private:
    std::vector<Callback<void(A...)>> m_Calls;
};
