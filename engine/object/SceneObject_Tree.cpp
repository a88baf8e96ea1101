/*
 * Keeps the tree of objects and the rows they stand in. An object has either a parent or, as a
 * root, a scene, so what scene it is in is found by climbing to the root; a root with neither is a
 * template or is being destroyed. SetParent makes all its checks first, then calls LeavePlace and
 * EnterPlace in that order, and then brings transform and active state up to date.
 */
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <algorithm>
#include <stdexcept>

namespace {

// Far more than any scene needs, and few enough that recursive functions don't overflow the stack.
constexpr int MaxDepth = 1000;

}  // namespace

SceneObject* SceneObject::Root() const {
    const SceneObject* object = this;
    while (object->m_Parent)
        object = object->m_Parent;
    return const_cast<SceneObject*>(object);
}

SceneObject* SceneObject::Child(int index) const { return index >= 0 && index < ChildCount() ? m_Children[index] : nullptr; }

// Null has two meanings: the root has no scene, or it stands in the scene for objects that are
// kept across loads.
Scene* SceneObject::GetScene() const {
    Scene* const scene = Root()->m_Scene;
    return scene == &Scenes::Kept() ? nullptr : scene;
}

SiblingRow* SceneObject::Siblings() const { return m_Parent ? &m_Parent->m_Children : m_Scene ? &m_Scene->m_Roots : nullptr; }

bool SceneObject::IsInActivePlace() const { return m_Parent ? m_Parent->m_ActiveInHierarchy : m_Scene && m_Scene->m_IsLive; }

// The object must have left its old row before, as its old parent and scene are overwritten here.
// It becomes the last in the new row.
void SceneObject::EnterPlace(SceneObject* parent, Scene* scene) {
    m_Parent = parent;
    m_Scene = parent ? nullptr : scene;
    m_Transform->m_Above = parent ? parent->m_Transform : nullptr;
    if (auto* siblings = Siblings())
        siblings->Add(*this);
    // Raises the heights above, up to the first that is large enough. An object of height 2 below
    // a parent of height 1 makes the parent 3 and a grandparent at least 4.
    int height = m_Height + 1;
    for (SceneObject* above = parent; above && above->m_Height < height; above = above->m_Parent)
        above->m_Height = height++;
}

void SceneObject::CheckDepth(const SceneObject& top, const SceneObject* parent) {
    int depth = 0;
    for (const SceneObject* above = parent; above; above = above->m_Parent)
        ++depth;
    // A stored height is never too low, so the costly measuring is only needed when it seems to
    // break the limit. 600 levels above and a height of 400 pass; a height of 401 throws.
    if (depth + top.m_Height > MaxDepth && depth + top.MeasureHeight() > MaxDepth)
        throw std::length_error("Objects stand too deep in one another: " + top.m_Name);
}

// m_Height isn't lowered when children leave, so it is measured again where it matters.
int SceneObject::MeasureHeight() const {
    m_Height = 1;
    for (const SceneObject* child : m_Children)
        m_Height = std::max(m_Height, child->MeasureHeight() + 1);
    return m_Height;
}

// The row is found through m_Parent or m_Scene, so these are cleared only after the object has
// been removed.
void SceneObject::LeavePlace() {
    if (auto* siblings = Siblings())
        siblings->Remove(*this);
    m_Parent = nullptr;
    m_Scene = nullptr;
    m_Transform->m_Above = nullptr;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlacement) {
    if (parent == m_Parent)
        return;
    if (m_IsEnding) {
        Log::Warning(m_Name + " is being destroyed and can't get another parent.");
        return;
    }
    // A loop of parents would keep Root from ever ending.
    for (SceneObject* above = parent; above; above = above->m_Parent)
        if (above == this) {
            Log::Error(m_Name + " can't be put below itself.");
            return;
        }
    // The new parent is being destroyed and has run its last hooks: this object would be destroyed without running its own.
    if (const SceneObject* const root = parent ? parent->Root() : nullptr; root && root->m_IsEnding && !root->m_Scene) {
        Log::Warning(m_Name + " can't be put below something that has been destroyed.");
        return;
    }
    // A template can be destroyed at any time, for example when its pack is closed. In a scene, it would then run hooks of
    // scripts in the middle of other work.
    for (const SceneObject* const object : {static_cast<const SceneObject*>(this), static_cast<const SceneObject*>(parent)})
        if (const SceneObject* const top = object ? object->Root() : nullptr; top && !top->m_Scene && !top->m_IsEnding) {
            Log::Error(top->m_Name + " is a template. Only copies of it can stand in a scene.");
            return;
        }
    // Can throw, so it comes before the first change to the tree.
    CheckDepth(*this, parent);

    Transform& transform = *m_Transform;
    // Has to be read while the old parent is still linked.
    const Transform::WorldPlacement placement = transform.GetWorldPlacement();
    transform.OnCameOrWent();
    LeavePlace();
    EnterPlace(parent, parent ? nullptr : Scenes::Active());
    transform.OnMovedInTree();
    if (keepWorldPlacement)
        transform.SetWorldPlacement(placement);
    else
        transform.PlacementChanged();
    // Comes last because it can run hooks, which then find the object fully in its new place.
    Lifecycle::UpdateActive(*this);
}

int SceneObject::SiblingIndex() const {
    const auto* siblings = Siblings();
    return siblings ? siblings->IndexOf(*this) : 0;
}

void SceneObject::SetSiblingIndex(int index) {
    auto* siblings = Siblings();
    if (!siblings)
        return;
    const int from = SiblingIndex();
    // With 5 siblings, 9 becomes 4 and -3 becomes 0.
    const int to = std::clamp(index, 0, siblings->Count() - 1);
    if (from == to)
        return;
    siblings->Move(from, to);
    m_Transform->OnMovedInTree();
}

void SceneObject::SetAsLastSibling() {
    if (const auto* siblings = Siblings())
        SetSiblingIndex(siblings->Count());
}

void SceneObject::KeepAcrossLoads() {
    SceneObject& root = *Root();
    if (!root.m_Scene || root.m_Scene == &Scenes::Kept() || root.m_IsEnding)
        return;
    root.LeavePlace();
    root.EnterPlace(nullptr, &Scenes::Kept());
}
