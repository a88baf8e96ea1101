#pragma once

#include <cstddef>

class Behaviour;
class Component;
class Object;
class SceneObject;

// When which hook of a component runs, written once for all that causes it: attaching, copying, loading, switching,
// moving in the tree and destroying.
//
// Memory of destroyed objects is freed between hooks only, so pointers taken here stay good while hooks run.
class Lifecycle {
public:
    // After anything that decides whether an object is active in the hierarchy: carries it into the tree, with the hooks.
    static void UpdateActive(SceneObject& object);
    // The same for all roots of a scene: every creation hook comes before the first enabled hook.
    static void UpdateActive(SceneObject* const* roots, std::size_t count);
    // After a component was attached.
    static void Attached(Component& component);
    // After its own switch was turned.
    static void UpdateEnabled(Behaviour& behaviour);

    // Destroys with all hooks, and returns when it is gone.
    static void End(Object& object);
    // Leaves it to the next removal, but stops its routines and delayed calls now.
    static void EndLater(Object& object);
    static void RunRemovals();
    // It, its object or one above was left to the next removal.
    static bool AwaitsRemoval(const Component& component);

    // The successor takes the component's place in its object and its identity.
    static void Replace(Component& old, Component& successor);

    // To be called while an exception that came out of a hook is handled.
    static void ReportError(const Component& component, const char* hook);

private:
    class List;

    static void Spread(SceneObject& object, bool active, List& changed);
    static void RunDueHooks(const List& components);
    static void AddDue(SceneObject& object, List& due);
    static void EndTree(SceneObject& top);
    static bool CanEndAlone(const Component& component);
    static void EndComponent(Component& component);
    static void RunLastHooks(const List& components);
    static void Detach(Component& component);
    static void MarkDestroyed(Component& component);
    static void Forget(SceneObject& object);
    static void StopWork(Component& component);
    static void StopWork(SceneObject& object);
};
