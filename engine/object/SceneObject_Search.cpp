/*
 * Finds objects and components by name, path, tag or class, by walking the tree on each call. The
 * static functions go through VisitScenes, which runs Visit on the roots and stops once the given
 * lambda returns true; a lambda that returns false throughout gathers all matches. The member
 * functions walk down or up from their own object. Paths are taken apart by NextName and followed
 * by FindBelow. Without inactiveToo, a walk downwards leaves out an inactive object with all that
 * is below it.
 */
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

namespace {

// Removes the first name from a path, and returns it.
std::string_view NextName(std::string_view& path) {
    const std::size_t end = path.find('/');
    const std::string_view name = path.substr(0, end);
    // "a/b/c" gives "a" and leaves "b/c"; "a" leaves an empty path, which tells the callers that
    // this was the last name.
    path = end == std::string_view::npos ? std::string_view() : path.substr(end + 1);
    return name;
}

// Calls `visit` for the object and its descendants, depth first; without `inactiveToo`, only for those that are active
// in the hierarchy. Ends, and returns true, as soon as `visit` returns true.
template <class F> bool Visit(SceneObject& object, bool inactiveToo, F& visit) {
    // Skipping the whole subtree loses nothing: below an inactive object, no other is active in
    // the hierarchy.
    if (!inactiveToo && !object.IsActiveInHierarchy())
        return false;
    if (visit(object))
        return true;
    for (int i = 0; i < object.ChildCount(); ++i)
        if (Visit(*object.Child(i), inactiveToo, visit))
            return true;
    return false;
}
// Calls `visit` like Visit, for the objects that are kept across scene loads and then for those of all scenes, in the
// order of loading.
template <class F> void VisitScenes(bool inactiveToo, F visit) {
    for (SceneObject* root : Scenes::Kept().Roots())
        if (Visit(*root, inactiveToo, visit))
            return;
    for (const auto& scene : Scenes::Loaded())
        for (SceneObject* root : scene->Roots())
            if (Visit(*root, inactiveToo, visit))
                return;
}
template <class F> void VisitActive(F visit) { VisitScenes(false, visit); }

SceneObject* FindBelow(const SceneObject& object, std::string_view path, bool inactiveToo) {
    const std::string_view name = NextName(path);
    for (int i = 0; i < object.ChildCount(); ++i) {
        SceneObject* const child = object.Child(i);
        if (child->Name() != name || !(inactiveToo || child->IsActiveInHierarchy()))
            continue;
        // Of several children of this name, the first that has the rest of the path.
        if (SceneObject* found = path.empty() ? child : FindBelow(*child, path, inactiveToo))
            return found;
    }
    return nullptr;
}

}  // namespace

// The path starts at the children, so this object's own name isn't part of it.
SceneObject* SceneObject::FindChild(std::string_view path) const { return FindBelow(*this, path, true); }

SceneObject* SceneObject::Find(std::string_view nameOrPath, bool inactiveToo) {
    std::string_view rest = nameOrPath;
    const bool onlyRoots = rest.starts_with('/');
    if (onlyRoots)
        rest.remove_prefix(1);
    const std::string_view first = NextName(rest);

    // Looks for an active object in a pass of its own, so that an inactive one that comes earlier
    // in the tree doesn't win. The inner call has inactiveToo false and so doesn't recurse again.
    SceneObject* found = inactiveToo ? Find(nameOrPath) : nullptr;
    if (found)
        return found;
    VisitScenes(inactiveToo, [&](SceneObject& object) {
        // For "/a/b", first is "a" and rest is "b": a root named a counts only if it has a child
        // b. Otherwise found stays null and the walk goes on to the next object.
        if (object.Name() == first && !(onlyRoots && object.Parent()))
            found = rest.empty() ? &object : FindBelow(object, rest, inactiveToo);
        return found != nullptr;
    });
    return found;
}

SceneObject* SceneObject::FindWithTag(std::string_view tag) {
    SceneObject* found = nullptr;
    VisitActive([&](SceneObject& object) {
        if (object.Tag() == tag)
            found = &object;
        return found != nullptr;
    });
    return found;
}

std::vector<SceneObject*> SceneObject::FindAllWithTag(std::string_view tag) {
    std::vector<SceneObject*> found;
    VisitActive([&](SceneObject& object) {
        if (object.Tag() == tag)
            found.push_back(&object);
        return false;
    });
    return found;
}

Component* SceneObject::FindComponent(const ClassInfo& type) {
    Component* found = nullptr;
    VisitActive([&](SceneObject& object) { return (found = object.GetComponent(type)) != nullptr; });
    return found;
}

std::vector<Component*> SceneObject::FindComponents(const ClassInfo& type, bool inactiveToo) {
    std::vector<Component*> found;
    VisitScenes(inactiveToo, [&](SceneObject& object) {
        // Tests each component, as GetComponent would give only the first match on an object.
        for (Component* component : object.Components())
            if (component->GetClass().IsA(type))
                found.push_back(component);
        return false;
    });
    return found;
}

Component* SceneObject::GetComponentInChildren(const ClassInfo& type, bool inactiveToo) const {
    if (!inactiveToo && !m_ActiveInHierarchy)
        return nullptr;
    if (Component* found = GetComponent(type))
        return found;
    // A match deep below the first child comes before one on the second child itself.
    for (const SceneObject* child : m_Children)
        if (Component* found = child->GetComponentInChildren(type, inactiveToo))
            return found;
    return nullptr;
}

std::vector<Component*> SceneObject::GetComponentsInChildren(const ClassInfo& type, bool inactiveToo) const {
    std::vector<Component*> found;
    AddComponentsInChildren(type, inactiveToo, found);
    return found;
}

void SceneObject::AddComponentsInChildren(const ClassInfo& type, bool inactiveToo, std::vector<Component*>& found) const {
    if (!inactiveToo && !m_ActiveInHierarchy)
        return;
    for (Component* component : m_Components)
        if (component->GetClass().IsA(type))
            found.push_back(component);
    for (const SceneObject* child : m_Children)
        child->AddComponentsInChildren(type, inactiveToo, found);
}

Component* SceneObject::GetComponentInParent(const ClassInfo& type, bool inactiveToo) const {
    // Unlike in the searches downwards, an inactive object is passed over but doesn't end the
    // search. For an inactive Door below an active House, the Door's own components are skipped
    // and the House's are still looked at.
    for (const SceneObject* object = this; object; object = object->m_Parent)
        if (inactiveToo || object->m_ActiveInHierarchy)
            if (Component* found = object->GetComponent(type))
                return found;
    return nullptr;
}
