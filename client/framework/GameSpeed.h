#pragma once

// The game's normal speed: what scripts gave to the game manager's SetTimeScale last. Skills change the clock for a moment, and come
// back to this.
class GameSpeed {
public:
    static inline float timeScale = 1;
};
