#pragma once

class AudioManager;
template <class T> class Class;

// What scripts and native code ask of the running client.
class LuaHelper {
public:
    static AudioManager* GetAudioManager();  // none before the start

    // The build that a store's reviewers see.
    static bool IsReviewMode();

private:
    static const Class<LuaHelper> s_Class;
};
