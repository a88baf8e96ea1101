#pragma once

#include <cstddef>

class Behaviour;
class Component;
class Object;
class SceneObject;

// Runs OnCreated, OnEnabled, OnDisabled and OnDestroyed of components at the right moments, whatever causes them:
// attaching, copying, loading, SetActive, SetEnabled, moving in the tree or destroying.
//
// Destroyed objects are only freed in Passes::RemoveDestroyed, never while a hook runs. So pointers in this class stay valid even if
// hooks destroy each other's objects.
class Lifecycle {
public:
    // Call after any change that decides whether an object is active in the hierarchy: updates its whole tree and runs the hooks.
    static void UpdateActive(SceneObject& object);
    // The same for all roots of a scene at once: every OnCreated runs before the first OnEnabled.
    static void UpdateActive(SceneObject* const* roots, std::size_t count);
    // Call after a component was attached to an object: runs its first hooks if the object is active.
    static void Attached(Component& component);
    // Call after Behaviour::SetEnabled has changed the component's own flag.
    static void UpdateEnabled(Behaviour& behaviour);

    // Runs the last hooks and destroys the object before it returns.
    static void End(Object& object);
    // Destroys the object in the next RunRemovals; its routines and delayed calls stop now.
    static void EndLater(Object& object);
    static void RunRemovals();
    // Whether EndLater was called for the component, its object or an object above.
    static bool AwaitsRemoval(const Component& component);

    // Destroys the old component. The successor takes over its place in the object and its Id.
    static void Replace(Component& old, Component& successor);

    // Logs the exception that a hook has thrown. Call it inside the catch block.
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
