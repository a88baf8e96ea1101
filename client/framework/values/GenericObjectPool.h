/*
 * Lends shared objects from a stack, and makes a new one only when the stack is empty. Get runs
 * its hook on an object just before handing it out, and Release runs the other hook before the
 * object goes back.
 */
#pragma once

#include "engine/log/Log.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Objects that are used again and again: the one that came back last goes out first.
template <class T>
class GenericObjectPool {
public:
    using Hook = std::function<void(T&)>;

    explicit GenericObjectPool(Hook onGet = {}, Hook onRelease = {}) : m_OnGet(std::move(onGet)), m_OnRelease(std::move(onRelease)) {}

    std::shared_ptr<T> Get() {
        std::shared_ptr<T> element;
        if (m_Free.empty()) {
            element = std::make_shared<T>();
            ++m_CountAll;
        } else {
            element = std::move(m_Free.back());
            m_Free.pop_back();
        }
        if (m_OnGet)
            m_OnGet(*element);
        return element;
    }

    void Release(std::shared_ptr<T> element) {
        if (!m_Free.empty() && m_Free.back() == element) {  // taking it again would give it to two owners
            Log::Error("Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        // The hook runs before the object is stored: if it throws, the object doesn't enter the
        // stack.
        if (m_OnRelease)
            m_OnRelease(*element);
        m_Free.push_back(std::move(element));
    }

    int countAll() const { return m_CountAll; }
    // After three calls of Get on a new pool and one Release, this is 3 - 1 = 2.
    int countActive() const { return m_CountAll - countInactive(); }
    int countInactive() const { return static_cast<int>(m_Free.size()); }

private:
    std::vector<std::shared_ptr<T>> m_Free;
    Hook m_OnGet, m_OnRelease;
    // Objects made by Get so far; releasing or dropping one doesn't lower it.
    int m_CountAll = 0;
};
