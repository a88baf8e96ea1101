#pragma once

class Behaviour;

// Runs the hooks that components get from the main loop, with one function for each phase. Whether a component is
// enabled is checked when its turn comes, as an earlier hook of the same phase may have changed that. An error in a
// hook is logged and ends that call only.
class Passes {
public:
    // Runs OnStarted of all enabled components that haven't started yet, oldest first. Components that these hooks make
    // or enable start in the next call.
    static void Start();

    // Run OnFrame, sorted by the FrameOrder of the component's class, then oldest first: FirstUpdates for a negative
    // FrameOrder, Updates for all others.
    static void FirstUpdates();
    static void Updates();
    // Runs OnLateFrame, sorted by the LateOrder of the component's class, then oldest first.
    static void LateUpdates();
    static void PhysicsStep();

    // Destroys everything that Destroy was called for, also by the hooks that run meanwhile. Then frees the memory of
    // destroyed objects that no `Keep` holds.
    static void RemoveDestroyed();

    // Run OnAppPaused and OnAppQuit of all components that are active and enabled, oldest first.
    static void TellPaused(bool paused);
    static void TellQuit();
    // For the end of the program: unloads all scenes and destroys the objects that are kept across loads, with all hooks.
    static void DestroyEverything();

private:
    friend class Lifecycle;
    class HookList;
    struct Lists;
    static Lists s_Lists;

    // Called when a component was enabled, and after its OnStarted: adds it to the lists of the hooks that it gets next.
    static void Add(Behaviour& behaviour);
    // Called when a component was destroyed: RemoveDestroyed then removes it from all lists.
    static void Forget(const Behaviour& behaviour);
};
