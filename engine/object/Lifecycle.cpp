#include "engine/object/Lifecycle.h"

#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <algorithm>
#include <exception>
#include <utility>
#include <vector>

namespace {

// Objects are destroyed in rounds: another round follows when hooks have added components or children to a tree that is
// being destroyed, or have made new objects and called Destroy for them. Without these limits, that could go on forever.
// MaxAdded is for hooks that double what they add to the tree in each round.
constexpr int MaxRounds = 1000;
constexpr std::size_t MaxAdded = 10'000;

std::vector<Ref<Object>> s_Removals;

}  // namespace

// The components whose hooks one call runs. Calls nest, since hooks cause further ones: all their lists share one
// vector, used as a stack, so that a call seldom allocates memory.
class Lifecycle::List {
public:
    List() : m_First(s_All.size()) {}
    ~List() { s_All.resize(m_First); }
    List(const List&) = delete;

    void Add(Component& component) {
        s_All.push_back(&component);
        ++m_Count;
    }
    std::size_t Count() const { return m_Count; }
    Component& operator[](std::size_t index) const { return *s_All[m_First + index]; }

private:
    static inline std::vector<Component*> s_All;
    std::size_t m_First;
    std::size_t m_Count = 0;
};

void Lifecycle::UpdateActive(SceneObject& object) {
    SceneObject* const root = &object;
    UpdateActive(&root, 1);
}

void Lifecycle::UpdateActive(SceneObject* const* roots, std::size_t count) {
    List changed;
    for (std::size_t i = 0; i < count; ++i) {
        SceneObject& object = *roots[i];
        const bool active = object.m_Active && object.IsInActivePlace();
        if (active != object.m_ActiveInHierarchy) {
            Spread(object, active, changed);
            object.m_Transform->OnCameOrWent();
        }
    }
    RunDueHooks(changed);
}

// The flags of the whole tree are set before the first hook runs.
void Lifecycle::Spread(SceneObject& object, bool active, List& changed) {
    object.m_ActiveInHierarchy = active;
    for (Component* component : object.m_Components) {
        if (active)
            component->m_AwaitsEnabled = true;
        else if (component->m_IsBehaviour && static_cast<Behaviour*>(component)->m_Routines)
            static_cast<Behaviour*>(component)->StopAllRoutines();
        changed.Add(*component);
    }
    for (SceneObject* child : object.m_Children)
        if (child->m_Active)
            Spread(*child, active, changed);
}

// Hooks may enable, disable, destroy and move any object, so the state is checked again before each hook.
void Lifecycle::RunDueHooks(const List& components) {
    for (std::size_t i = 0; i < components.Count(); ++i) {
        Component& component = components[i];
        if (component.m_Created || component.m_IsEnding || !component.m_SceneObject->m_ActiveInHierarchy)
            continue;
        component.m_Created = true;
        try {
            component.OnCreated();
        } catch (...) {
            ReportError(component, "OnCreated");
        }
    }
    for (std::size_t i = 0; i < components.Count(); ++i) {
        components[i].m_AwaitsEnabled = false;
        if (components[i].m_IsBehaviour)
            UpdateEnabled(static_cast<Behaviour&>(components[i]));
    }
}

void Lifecycle::Attached(Component& component) {
    if (!component.m_SceneObject->m_ActiveInHierarchy)
        return;
    component.m_AwaitsEnabled = true;
    List one;
    one.Add(component);
    RunDueHooks(one);
}

void Lifecycle::UpdateEnabled(Behaviour& behaviour) {
    if (!behaviour.m_Created || behaviour.m_AwaitsEnabled || behaviour.m_IsEnding)
        return;
    const bool enabled = behaviour.m_Enabled && behaviour.m_SceneObject->m_ActiveInHierarchy;
    if (enabled == behaviour.m_IsRunning)
        return;
    behaviour.m_IsRunning = enabled;
    try {
        if (enabled) {
            Passes::Add(behaviour);
            behaviour.OnEnabled();
        } else {
            behaviour.OnDisabled();
        }
    } catch (...) {
        ReportError(behaviour, enabled ? "OnEnabled" : "OnDisabled");
    }
}

void Lifecycle::EndLater(Object& object) {
    if (object.IsDestroyed())
        return;
    if (auto* component = dynamic_cast<Component*>(&object)) {
        if (component->m_DestroyAsked || component->m_IsEnding || !CanEndAlone(*component))
            return;
        component->m_DestroyAsked = true;
        StopWork(*component);
    } else if (auto* sceneObject = dynamic_cast<SceneObject*>(&object)) {
        if (sceneObject->m_DestroyAsked || sceneObject->m_IsEnding)
            return;
        sceneObject->m_DestroyAsked = true;
        StopWork(*sceneObject);
    }
    s_Removals.emplace_back(&object);
}

void Lifecycle::RunRemovals() {
    for (int round = 0; !s_Removals.empty(); ++round) {
        if (round == MaxRounds) {
            Log::Error("Destroying objects makes new ones to destroy without end; the rest is left for later.");
            return;
        }
        const std::vector<Ref<Object>> removals = std::exchange(s_Removals, {});
        for (const Ref<Object>& object : removals)
            if (object)
                End(*object);
    }
}

bool Lifecycle::AwaitsRemoval(const Component& component) {
    if (component.m_DestroyAsked)
        return true;
    for (const SceneObject* object = component.m_SceneObject; object; object = object->m_Parent)
        if (object->m_DestroyAsked)
            return true;
    return false;
}

void Lifecycle::End(Object& object) {
    if (object.IsDestroyed())
        return;
    if (auto* component = dynamic_cast<Component*>(&object))
        EndComponent(*component);
    else if (auto* sceneObject = dynamic_cast<SceneObject*>(&object))
        EndTree(*sceneObject);
    else
        object.MarkDestroyed();
}

void Lifecycle::EndTree(SceneObject& top) {
    // The object is being destroyed already, and one of the last hooks destroys it again: the first call finishes the work.
    if (top.m_IsEnding)
        return;
    std::size_t added = 0;
    for (int round = 0;; ++round) {
        // Hooks may add to the tree: what they add gets its last hooks too.
        List due;
        AddDue(top, due);
        if (due.Count() == 0)
            break;
        added += round > 0 ? due.Count() : 0;
        if (round == MaxRounds || added > MaxAdded) {
            Log::Error("Destroying " + top.Name() + " makes new components in it without end.");
            // Outside of any scene the tree is inactive. Components that are still added never run OnCreated, so they
            // need no last hooks: this round is the last.
            top.LeavePlace();
            UpdateActive(top);
        }
        RunLastHooks(due);
    }
    if (top.IsDestroyed())  // by a hook that has destroyed an object above it
        return;
    top.m_Transform->OnCameOrWent();
    top.LeavePlace();
    Forget(top);
}

// Collects the components that have run OnCreated and not yet OnDestroyed, also those for which another call is about to
// run it.
void Lifecycle::AddDue(SceneObject& object, List& due) {
    object.m_IsEnding = true;
    for (Component* component : object.m_Components)
        if (component->m_Created && !component->m_DestroyHookRan)
            due.Add(*component);
    for (SceneObject* child : object.m_Children)
        AddDue(*child, due);
}

void Lifecycle::RunLastHooks(const List& components) {
    for (std::size_t i = 0; i < components.Count(); ++i) {
        components[i].m_IsEnding = true;
        StopWork(components[i]);
    }
    for (std::size_t i = 0; i < components.Count(); ++i) {
        if (!components[i].m_IsBehaviour)
            continue;
        auto& behaviour = static_cast<Behaviour&>(components[i]);
        if (!behaviour.m_IsRunning)
            continue;
        behaviour.m_IsRunning = false;
        try {
            behaviour.OnDisabled();
        } catch (...) {
            ReportError(behaviour, "OnDisabled");
        }
    }
    for (std::size_t i = 0; i < components.Count(); ++i) {
        Component& component = components[i];
        if (!component.m_Created || component.m_DestroyHookRan)
            continue;
        component.m_DestroyHookRan = true;
        try {
            component.OnDestroyed();
        } catch (...) {
            ReportError(component, "OnDestroyed");
        }
    }
}

void Lifecycle::Forget(SceneObject& object) {
    for (Component* component : object.m_Components) {
        StopWork(*component);  // the last hooks may have started new routines
        component->m_IsEnding = true;
        component->m_SceneObject = nullptr;
        MarkDestroyed(*component);
    }
    for (SceneObject* child : object.m_Children)
        Forget(*child);
    object.m_Components.clear();
    object.m_Children.Clear();
    object.m_Transform->m_Above = nullptr;  // a Keep may hold this transform in memory, but not its parent
    object.m_Transform = nullptr;
    object.m_Parent = nullptr;
    object.m_ActiveInHierarchy = false;
    object.m_IsEnding = true;
    object.MarkDestroyed();
}

// Components of a class with OnlyOne, such as Transform, can only be destroyed together with their object.
bool Lifecycle::CanEndAlone(const Component& component) {
    if (!component.m_SceneObject || !component.GetClass().OnlyOne)
        return true;
    Log::Error("The " + component.GetClass().Name + " of " + component.Name() + " can't be destroyed without its object.");
    return false;
}

void Lifecycle::EndComponent(Component& component) {
    if (component.m_IsEnding)
        return;
    if (component.m_SceneObject) {
        if (!CanEndAlone(component))
            return;
        List one;
        one.Add(component);
        RunLastHooks(one);
        if (component.IsDestroyed())
            return;
        Detach(component);
    }
    component.m_IsEnding = true;
    MarkDestroyed(component);
}

void Lifecycle::MarkDestroyed(Component& component) {
    StopWork(component);  // destructors in routines that were stopped before may have started new ones
    if (component.m_IsBehaviour)
        Passes::Forget(static_cast<Behaviour&>(component));
    component.MarkDestroyed();
}

void Lifecycle::Replace(Component& old, Component& successor) {
    List one;
    one.Add(old);
    RunLastHooks(one);
    auto& components = old.m_SceneObject->m_Components;
    std::replace(components.begin(), components.end(), &old, &successor);
    old.m_SceneObject = nullptr;
    ObjectTable::TakeOver(old, successor);
}

void Lifecycle::Detach(Component& component) {
    StopWork(component);
    std::erase(component.m_SceneObject->m_Components, &component);
    component.m_SceneObject = nullptr;
}

void Lifecycle::StopWork(Component& component) {
    if (!component.m_IsBehaviour)
        return;
    auto& behaviour = static_cast<Behaviour&>(component);
    if (behaviour.m_Routines)
        behaviour.StopAllRoutines();
    if (behaviour.m_Calls)
        behaviour.CancelCalls();
}

void Lifecycle::StopWork(SceneObject& object) {
    for (Component* component : object.m_Components)
        StopWork(*component);
    for (SceneObject* child : object.m_Children)
        StopWork(*child);
}

void Lifecycle::ReportError(const Component& component, const char* hook) {
    const std::string where = "in " + component.GetClass().Name + "." + hook + " of " + component.Name();
    try {
        throw;
    } catch (const UnnamedReference& error) {
        LogException(error.NamedFor(component), where);
    } catch (const std::exception& error) {
        LogException(error, where);
    } catch (...) {
        Log::Exception("An unknown error.", where);
    }
}
