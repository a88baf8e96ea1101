#pragma once

#include "engine/object/Behaviour.h"

#include <algorithm>
#include <limits>

template <class T> class Class;

// Shows a countdown in the text on its object: one less with each full second of game time, down to 0, at which nothing else happens.
// It goes on in a paused battle unless it is disabled.
class BattleCountDown final : public Behaviour {
public:
    int m_currentTime = 0;  // game time at the countdown's last update, in seconds, rounded up
    int m_countNumber = 0;  // the number in the text; below 0, the text isn't changed any more

    // Begins a countdown from one more than this number.
    void SetStartTime(int seconds) { m_countNumber = std::min(seconds, std::numeric_limits<int>::max() - 1) + 1; }

    void OnFrame() override;

private:
    static const Class<BattleCountDown> s_Class;
};
