/*
 * Lets a component stand in for the scene object it sits on: transform, name and component
 * searches are all passed on to that object. Most of this goes through GetSceneObject, which deals
 * with a component that has none. The description at the end offers the same to scripts.
 */
#include "engine/object/Component.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ErrorHints.h"

SceneObject& Component::GetSceneObject() const {
    // ThrowMissingReference must not return, as the pointer is dereferenced right after.
    if (!m_SceneObject)
        ThrowMissingReference();
    return *m_SceneObject;
}

Transform& Component::GetTransform() const { return GetSceneObject().GetTransform(); }

const std::string& Component::Name() const {
    // Gives the returned reference something lasting to refer to. Unlike SetName, reading the name
    // works without a scene object.
    static const std::string none;
    return m_SceneObject ? m_SceneObject->Name() : none;
}

void Component::SetName(std::string name) { GetSceneObject().SetName(std::move(name)); }

const Class<Component> Component::s_Class("Component", [](Builder<Component>& c) {
    c.Base<Object>();
    c.Property("SceneObject", &Component::GetSceneObject);
    c.Property("Transform", &Component::GetTransform);
    c.Function(
        "GetComponent", [](Component& self, const ClassInfo& type) { return ErrorHints::FindComponent(self.GetSceneObject(), type); });
    c.Function("GetComponents", [](Component& self, const ClassInfo& type) { return self.GetSceneObject().GetComponents(type); });
    c.Function(
        "GetComponentInChildren",
        [](Component& self, const ClassInfo& type, bool inactiveToo) {
            return self.GetSceneObject().GetComponentInChildren(type, inactiveToo);
        },
        Defaults(false));
    c.Function(
        "GetComponentsInChildren",
        [](Component& self, const ClassInfo& type, bool inactiveToo) {
            return self.GetSceneObject().GetComponentsInChildren(type, inactiveToo);
        },
        Defaults(false));
    c.Function(
        "GetComponentInParent",
        [](Component& self, const ClassInfo& type, bool inactiveToo) {
            return self.GetSceneObject().GetComponentInParent(type, inactiveToo);
        },
        Defaults(false));
});
