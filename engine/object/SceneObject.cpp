/*
 * Creates scene objects, attaches and finds their components, and registers these functions for
 * scripts. Attach does the bare work without hooks; the public AddComponent adds the Lifecycle
 * step, while SceneBuilder calls Attach alone. Classes with OnlyOne set branch off to
 * AttachOnlyOne, which may return or replace what is there and relinks the Transforms around a new
 * one. Changes of the active state and destruction are handed on to Lifecycle. Lookups compare
 * with IsA, so a derived class answers for its base.
 */
#include "engine/object/SceneObject.h"

#include "engine/base/Stack.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/Fields.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Scenes.h"
#include "engine/script/ErrorHints.h"
#include "engine/script/ScriptValue.h"

#include <algorithm>

// ObjectTable takes the object over during construction, so the plain pointers from `new` aren't
// deleted here; objects end through Destroy or DestroyNow.
SceneObject::SceneObject(std::string name) : m_Name(std::move(name)) { ObjectTable::Own(*this); }

SceneObject* SceneObject::Create(std::string name) {
    auto* object = new SceneObject(std::move(name));
    object->Attach(::Class<Transform>::Info());
    object->EnterPlace(nullptr, Scenes::Active());
    // Comes last, once the object has its Transform and its place, because being active in the
    // hierarchy depends on that place.
    Lifecycle::UpdateActive(*object);
    return object;
}

void SceneObject::SetActive(bool active) {
    if (active == m_Active)
        return;
    // Runs before the flag changes, so that if it throws, m_Active keeps its old value.
    RequireStack();
    m_Active = active;
    Lifecycle::UpdateActive(*this);
}

Component* SceneObject::AddComponent(const ClassInfo& type) {
    Component* component = Attach(type);
    if (component)
        Lifecycle::Attached(*component);
    return component;
}

Component* SceneObject::AddComponent(std::string_view registeredName) {
    // An unknown name gives null without a log entry; a known class that can't be attached also
    // gets an error from Attach.
    const ClassInfo* type = ClassInfo::Find(registeredName);
    return type ? AddComponent(*type) : nullptr;
}

Component* SceneObject::Attach(const ClassInfo& type) {
    if (IsDestroyed())
        ThrowMissingReference();
    if (!type.IsA(::Class<Component>::Info()) || !type.ConstructObject) {
        Log::Error("A " + type.Name + " can't be attached to " + m_Name + ".");
        return nullptr;
    }
    if (type.OnlyOne)
        return AttachOnlyOne(type);
    auto* component = static_cast<Component*>(type.ConstructObject());
    component->m_SceneObject = this;
    ObjectTable::Own(*component);
    m_Components.push_back(component);
    return component;
}

// Keeps at most one component of the class that type.OnlyOne points to. Say that is Transform:
// asking for a Transform on an object with a RectTransform returns the RectTransform, and asking
// for a RectTransform on one with a plain Transform replaces it. Two classes of which neither
// derives from the other end in an error and null.
Component* SceneObject::AttachOnlyOne(const ClassInfo& type) {
    Component* const old = GetComponent(*type.OnlyOne);
    if (old && old->GetClass().IsA(type))
        return old;
    if (old && !type.IsA(old->GetClass())) {
        Log::Error("A " + type.Name + " can't take the place of the " + old->GetClass().Name + " of " + m_Name + ".");
        return nullptr;
    }

    auto* component = static_cast<Component*>(type.ConstructObject());
    component->m_SceneObject = this;
    ObjectTable::Own(*component);
    if (old) {
        // Goes by the old class, from which the new one derives; fields that only the new class
        // has keep their values from construction.
        Fields::Copy(old->GetClass(), static_cast<Object*>(old), static_cast<Object*>(component));
        Lifecycle::Replace(*old, *component);
    } else {
        m_Components.push_back(component);
    }
    if (type.IsA(::Class<Transform>::Info())) {
        // m_Transform is still the old Transform here, so its link to the parent is cut before the
        // pointer moves on.
        if (old)
            m_Transform->m_Above = nullptr;
        m_Transform = static_cast<Transform*>(component);
        // Compares addresses: false for Transform itself, true for a class derived from it.
        m_Transform->m_IsDerived = &type != &::Class<Transform>::Info();
        m_Transform->m_Above = m_Parent ? m_Parent->m_Transform : nullptr;
        // After a replacement, the children's Transforms still point to the old one; without this,
        // they would follow a component that has left the object.
        for (SceneObject* child : m_Children)
            child->m_Transform->m_Above = m_Transform;
        if (old)
            m_Transform->OnReplaced();
    }
    // Needed only after a replacement, when fields were copied in, and run once the Transform
    // links are set.
    if (old)
        Fields::RunAfterRead(type, static_cast<Object*>(component));
    return component;
}

Component* SceneObject::GetComponent(const ClassInfo& type) const {
    for (Component* component : m_Components)
        if (component->GetClass().IsA(type))
            return component;
    return nullptr;
}

Component& SceneObject::Need(const ClassInfo& type) const {
    if (Component* const component = GetComponent(type))
        return *component;
    throw MissingReference("\"" + m_Name + "\" has no " + type.Name + ".");
}

SceneObject& SceneObject::NeedChild(std::string_view path) const {
    if (SceneObject* const child = FindChild(path))
        return *child;
    throw MissingReference("\"" + m_Name + "\" has nothing called \"" + std::string(path) + "\".");
}

std::vector<Component*> SceneObject::GetComponents(const ClassInfo& type) const {
    std::vector<Component*> found;
    for (Component* component : m_Components)
        if (component->GetClass().IsA(type))
            found.push_back(component);
    return found;
}

void SceneObject::SetLayer(int layer) {
    if (layer < 0 || layer > 31)
        Log::Error("There is no layer " + std::to_string(layer) + " for " + m_Name + ".");
    else
        m_Layer = layer;
}

void SceneObject::SetLayerOfTree(int layer) {
    SetLayer(layer);
    for (SceneObject* child : m_Children)
        child->SetLayerOfTree(layer);
}

void SceneObject::SendMessage(std::string_view method) { SendMessage(method, ScriptValue()); }

// The list is fixed at the start: a component that a receiver adds doesn't get this message, and
// one that is destroyed before its turn is skipped. An exception from a receiver ends the loop, so
// those after it aren't called.
void SceneObject::SendMessage(std::string_view method, const ScriptValue& argument) {
    // Copies, as receivers may add and destroy components, and free the text that `method` refers to.
    const std::vector<Component*> receivers = m_Components;
    const std::string name(method);
    for (Component* receiver : receivers)
        if (!receiver->IsDestroyed())
            Bind::CallByName(*receiver, name, argument);
}

void Destroy(Object* object) {
    if (object)
        Lifecycle::EndLater(*object);
}

void DestroyNow(Object* object) {
    if (object)
        Lifecycle::End(*object);
}

const Class<SceneObject> SceneObject::s_Class("SceneObject", [](Builder<SceneObject>& c) {
    using Type = const ClassInfo&;
    c.Base<Object>();
    c.Function("New", &SceneObject::Create, Defaults("New object"));
    c.Function("Copy", Overload<const SceneObject*>(&SceneObject::Copy));
    c.Function("Copy", Overload<const SceneObject*, Transform*>(&SceneObject::Copy));
    // C++ default arguments aren't part of a function's type, so the default parent is given again
    // here.
    c.Function("Copy", Overload<const SceneObject*, const Vector3&, const Quaternion&, Transform*>(&SceneObject::Copy), Defaults(nullptr));
    c.Function("Find", &SceneObject::Find, Defaults(false));
    c.Function("FindWithTag", &SceneObject::FindWithTag);
    c.Function("FindAllWithTag", &SceneObject::FindAllWithTag);
    // Wrapped in a lambda because FindComponent is also a template, so its name alone would be
    // ambiguous; FindComponents has one form and is passed directly.
    c.Function("FindComponent", [](Type type) { return FindComponent(type); });
    c.Function("FindComponents", &SceneObject::FindComponents, Defaults(false));

    c.Property("Transform", &SceneObject::GetTransform);
    c.Property("Layer", &SceneObject::Layer, &SceneObject::SetLayer);
    c.Property("Tag", &SceneObject::Tag, &SceneObject::SetTag);
    c.Property("IsActive", &SceneObject::IsActive);
    c.Property("IsActiveInHierarchy", &SceneObject::IsActiveInHierarchy);
    c.Function("SetActive", &SceneObject::SetActive);
    c.Function("SetLayerOfTree", &SceneObject::SetLayerOfTree);
    c.Function("KeepAcrossLoads", &SceneObject::KeepAcrossLoads);

    c.Function("AddComponent", [](SceneObject& object, Type type) { return object.AddComponent(type); });  // returns the new component
    // Takes the name of the component's class. Returns nothing when there is no such component.
    c.Function("AddComponent", [](SceneObject& object, std::string_view name) { return object.AddComponent(name); });
    c.Function("GetComponent", &ErrorHints::FindComponent);  // returns the object's first component of this class, or nothing
    c.Function("GetOrAddComponent", [](SceneObject& object, Type type) { return object.GetOrAddComponent(type); });
    c.Function("GetComponents", &SceneObject::GetComponents);
    c.Function(
        "GetComponentInChildren",
        [](SceneObject& object, Type type, bool inactiveToo) { return object.GetComponentInChildren(type, inactiveToo); }, Defaults(false));
    c.Function("GetComponentsInChildren", &SceneObject::GetComponentsInChildren, Defaults(false));
    c.Function(
        "GetComponentInParent",
        [](SceneObject& object, Type type, bool inactiveToo) { return object.GetComponentInParent(type, inactiveToo); }, Defaults(false));
    // Calls the function of this name on each of the object's components that has one. Does nothing when none has.
    c.Function("SendMessage", Overload<std::string_view, const ScriptValue&>(&SceneObject::SendMessage), Defaults(nullptr));
});
