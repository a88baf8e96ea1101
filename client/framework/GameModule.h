#pragma once

#include <cstdint>

template <class T> class Class;

// A part of the running game that GameManager drives, without a scene object of its own. Scripts can't add any:
// GameManager never calls a module that they create. The two fixed updates are steps of GameManager.ExecuteFrameTime;
// `count` says how many there were since the start, this one included.
class GameModule {
public:
    virtual ~GameModule() = default;

    virtual void OnStart() {}                                  // once, in the game manager's first frame
    virtual void OnUnscaledFixedUpdate(std::uint64_t count) {} // in real time
    virtual void OnScaledFixedUpdate(std::uint64_t count) {}   // in game time
    virtual void OnUpdate() {}                                 // once a frame, after the steps
    virtual void OnLateUpdate() {}                             // once a frame, after all updates
    virtual void Close() {}                                    // when the program ends

private:
    static const Class<GameModule> s_Class;
};
