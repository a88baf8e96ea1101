#pragma once

// Speech bubbles over actors.
class BubbleInfo {
public:
    // Nothing to show or hide while there are no bubbles.
    static void SetUICanvas3DObjShow(bool show) {}
};
