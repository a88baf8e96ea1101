#pragma once

class Behaviour;

// The hooks of all components, as the main loop calls them: one function for each phase. Which components take part is
// looked at afresh at every step: one that is switched on before its turn gets its call, one that is switched off does
// not. An error in a hook is logged and ends that call only.
class Passes {
public:
    // Start hooks of all that were made and enabled before this call, in the order of making.
    static void Start();

    // OnFrame by rising FrameOrder, then in the order of making: FirstUpdates for a negative FrameOrder, Updates for all others.
    static void FirstUpdates();
    static void Updates();
    // OnLateFrame, by rising LateOrder.
    static void LateUpdates();
    static void PhysicsStep();

    // Removes all that was destroyed, with its hooks, until nothing is left, and frees memory that nobody keeps.
    static void RemoveDestroyed();

    // Notices to all active components, in the order of making.
    static void TellPaused(bool paused);
    static void TellQuit();
    // At the end of the run: destroys every object, with its hooks.
    static void DestroyEverything();

private:
    friend class Lifecycle;
    class HookList;
    struct Lists;
    static Lists s_Lists;

    // A component was switched on: from now on it gets the hooks that its class has.
    static void Add(Behaviour& behaviour);
    // A component was destroyed.
    static void Forget(const Behaviour& behaviour);
};
