/*
 * Builds a tree of objects without running their hooks, then runs AfterRead over it in Finish,
 * parents before children. The roots in m_Roots lead both Finish and the destructor to the rest.
 * Until Finish has succeeded, the builder counts as the one to clean up.
 */
#include "engine/object/SceneBuilder.h"

#include "engine/object/Class.h"
#include "engine/object/Fields.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Scenes.h"

#include <stdexcept>

SceneBuilder::~SceneBuilder() {
    if (!m_Finished)
        for (SceneObject* root : m_Roots)
            DestroyNow(root);
}

SceneObject* SceneBuilder::AddObject(std::string name, SceneObject* parent) {
    auto* object = new SceneObject(std::move(name));
    object->Attach(Class<Transform>::Info());
    object->EnterPlace(parent, m_Scene);
    if (!parent)
        m_Roots.push_back(object);
    // Comes after the object is placed, so that if this throws, the object is already in m_Roots
    // or below its parent.
    SceneObject::CheckDepth(*object, parent);
    return object;
}

Component* SceneBuilder::AddComponent(SceneObject& object, const ClassInfo& type) {
    Component* const component = object.Attach(type);
    if (!component)
        throw std::invalid_argument("A " + type.Name + " is no component.");
    return component;
}

SceneObject* SceneBuilder::Finish() {
    for (SceneObject* root : m_Roots)
        RunAfterRead(*root);
    // Set last: when a hook throws, the destructor still destroys the roots.
    m_Finished = true;
    return m_Roots.empty() ? nullptr : m_Roots.front();
}

void SceneBuilder::RunAfterRead(SceneObject& object) {
    for (Component* component : object.Components())
        Fields::RunAfterRead(component->GetClass(), static_cast<Object*>(component));
    for (int i = 0; i < object.ChildCount(); ++i)
        RunAfterRead(*object.Child(i));
}
