#pragma once

#include "engine/frame/Clock.h"

#include <vector>

// A list of what was added in this frame. It is empty again in the next frame.
template <class T> class FrameList {
public:
    void Add(const T& one) {
        Forget();
        m_All.push_back(one);
    }
    const std::vector<T>& All() {
        Forget();
        return m_All;
    }

private:
    void Forget() {
        if (m_Frame != Clock::FrameCount())
            m_All.clear();
        m_Frame = Clock::FrameCount();
    }

    std::vector<T> m_All;
    int m_Frame = 0;
};
