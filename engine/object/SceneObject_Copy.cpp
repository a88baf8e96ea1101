#include "engine/object/Class.h"
#include "engine/object/CopyMap.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

#include <stdexcept>

namespace {

// Limits copies that are made by the hooks of other copies. A component that copies its own template does so without
// end, and each copy may be larger than the one before. Once a limit is reached, all further nested copies fail.
class Nesting {
public:
    explicit Nesting(const SceneObject& original) {
        constexpr int Deepest = 100, MostObjects = 100'000;
        s_IsOver |= s_Depth == Deepest || s_Objects > MostObjects;
        if (s_IsOver)
            throw std::length_error("Copies of " + original.Name().substr(0, 100) + " make copies of it without end.");
        ++s_Depth;
    }
    ~Nesting() {
        if (--s_Depth == 0) {
            s_Objects = 0;
            s_IsOver = false;
        }
    }
    Nesting(const Nesting&) = delete;

    static void Count() { s_Objects += s_Depth > 1; }

private:
    static inline int s_Depth = 0, s_Objects = 0;
    static inline bool s_IsOver = false;
};

// An object doubles in size whenever a script puts a copy of it into the object itself. Controls that copy a template
// many times, such as lists, would never be done with a huge one.
constexpr int MostObjects = 50'000;

int CountObjects(const SceneObject& top) {
    int count = 1;
    for (int i = 0; i < top.ChildCount(); ++i)
        count += CountObjects(*top.Child(i));
    return count;
}

}  // namespace

// First all objects and components are made, then their fields are copied, since those may refer to any of them.
SceneObject* SceneObject::CopyTree(const SceneObject& original) {
    if (original.IsDestroyed())
        ThrowMissingReference();
    if (CountObjects(original) > MostObjects)
        throw std::length_error("There are too many objects in " + original.m_Name + " for a copy.");
    Fields::CopyMap copies;
    SceneObject* const copy = CopyObjects(original, copies);
    copy->m_Name += "(Clone)";
    try {
        CopyFields(original, *copy, copies);
    } catch (...) {
        DestroyNow(copy);
        throw;
    }
    return copy;
}

SceneObject* SceneObject::CopyObjects(const SceneObject& original, Fields::CopyMap& copies) {
    Nesting::Count();
    auto* copy = new SceneObject(original.m_Name);
    copy->m_Tag = original.m_Tag;
    copy->m_Layer = original.m_Layer;
    copy->m_Active = original.m_Active;
    copy->HideFlags = original.HideFlags;
    copies.Add(original, *copy);

    copy->m_Components.reserve(original.m_Components.size());
    for (const Component* component : original.m_Components) {
        const ClassInfo& type = component->GetClass();
        auto* twin = static_cast<Component*>(type.ConstructObject());
        ObjectTable::Own(*twin);
        twin->m_SceneObject = copy;
        copy->m_Components.push_back(twin);
        copies.Add(*component, *twin);
        if (component == original.m_Transform) {
            copy->m_Transform = static_cast<Transform*>(twin);
            copy->m_Transform->m_IsDerived = original.m_Transform->m_IsDerived;
        }
    }

    copy->m_Children.Reserve(original.ChildCount());
    for (const SceneObject* child : original.m_Children)
        CopyObjects(*child, copies)->EnterPlace(copy, nullptr);
    return copy;
}

void SceneObject::CopyFields(const SceneObject& original, SceneObject& copy, const Fields::CopyMap& copies) {
    for (std::size_t i = 0; i < original.m_Components.size(); ++i) {
        Object* const from = original.m_Components[i];
        Object* const to = copy.m_Components[i];
        const ClassInfo& type = from->GetClass();
        Fields::RunBeforeWrite(type, from);
        Fields::Copy(type, from, to, &copies);
        Fields::RunAfterRead(type, to);
    }
    for (int i = 0; i < original.ChildCount(); ++i)
        CopyFields(*original.m_Children[i], *copy.m_Children[i], copies);
}

SceneObject* SceneObject::Copy(const SceneObject* original) { return Copy(original, nullptr); }

SceneObject* SceneObject::Copy(const SceneObject* original, Transform* parent) {
    if (!original)
        return nullptr;
    CheckDepth(*original, parent ? &parent->GetSceneObject() : nullptr);
    const Nesting nesting(*original);
    SceneObject* const copy = CopyTree(*original);
    copy->EnterPlace(parent ? &parent->GetSceneObject() : nullptr, parent ? nullptr : Scenes::Active());
    copy->m_Transform->OnCameOrWent();
    Lifecycle::UpdateActive(*copy);
    return copy;
}

SceneObject* SceneObject::Copy(const SceneObject* original, const Vector3& position, const Quaternion& rotation, Transform* parent) {
    if (!original)
        return nullptr;
    CheckDepth(*original, parent ? &parent->GetSceneObject() : nullptr);
    const Nesting nesting(*original);
    SceneObject* const copy = CopyTree(*original);
    copy->EnterPlace(parent ? &parent->GetSceneObject() : nullptr, parent ? nullptr : Scenes::Active());
    copy->m_Transform->OnCameOrWent();
    copy->m_Transform->SetPosition(position);
    copy->m_Transform->SetRotation(rotation);
    Lifecycle::UpdateActive(*copy);
    return copy;
}
