#include "engine/object/SceneObject.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Fields.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Scenes.h"

#include <algorithm>

SceneObject::SceneObject(std::string name) : m_Name(std::move(name)) {
    ObjectTable::Own(*this);
}

SceneObject* SceneObject::Create(std::string name) {
    auto* object = new SceneObject(std::move(name));
    object->Attach(::Class<Transform>::Info());
    object->EnterPlace(nullptr, Scenes::Active());
    Lifecycle::UpdateActive(*object);
    return object;
}

void SceneObject::SetActive(bool active) {
    if (active == m_Active)
        return;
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
    const ClassInfo* type = ClassInfo::Find(registeredName);
    return type ? AddComponent(*type) : nullptr;
}

Component* SceneObject::Attach(const ClassInfo& type) {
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
        Fields::Copy(old->GetClass(), static_cast<Object*>(old), static_cast<Object*>(component));
        Lifecycle::Replace(*old, *component);
    } else {
        m_Components.push_back(component);
    }
    if (type.IsA(::Class<Transform>::Info())) {
        m_Transform = static_cast<Transform*>(component);
        m_Transform->m_Above = m_Parent ? m_Parent->m_Transform : nullptr;
        for (SceneObject* child : m_Children)
            child->m_Transform->m_Above = m_Transform;
    }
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

std::vector<Component*> SceneObject::GetComponents(const ClassInfo& type) const {
    std::vector<Component*> found;
    for (Component* component : m_Components)
        if (component->GetClass().IsA(type))
            found.push_back(component);
    return found;
}

void SceneObject::SetLayer(int layer) {
    m_Layer = layer;
}

void SceneObject::SetLayerOfTree(int layer) {
    SetLayer(layer);
    for (SceneObject* child : m_Children)
        child->SetLayerOfTree(layer);
}

void SceneObject::SendMessage(std::string_view method, const std::any& argument) {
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
    c.Base<Object>();
});
