#pragma once

// The game's normal time scale: the last value of GameManager::SetTimeScale. Skills change the time scale of Clock for
// a moment, and then restore this one.
class GameSpeed {
public:
    static inline float timeScale = 1;
};
