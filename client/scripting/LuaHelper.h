#pragma once

// What scripts and native code ask of the running client.
class LuaHelper {
public:
    // The build that a store's reviewers see.
    static bool IsReviewMode();
};
