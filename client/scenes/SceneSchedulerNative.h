#pragma once

// Changes of scene.
class SceneSchedulerNative {
public:
    // Whether the present one gives back the memory that nobody uses any more.
    static bool IsGCInThisLoading() { return GCFlag; }

    static inline bool GCFlag = false;
};
