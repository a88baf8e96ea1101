/*
 * Finds or creates scene objects, puts components on them, and keeps a list of these objects by
 * name so that they can be destroyed singly or together.
 */
#include "client/framework/MyComponentCtrl.h"

#include "engine/base/OrderedMap.h"

namespace {

OrderedMap<std::string, Ref<SceneObject>> s_NamedObjects;

SceneObject* FindOrCreate(std::string_view name, SceneObject* parent) {
    SceneObject* object = SceneObject::Find(name);
    if (!object) {
        // The parent applies to new objects only: one that was found stays where it is.
        object = SceneObject::Create(std::string(name));
        if (parent)
            object->SetParent(parent);
    }
    return object;
}

}  // namespace

Component* MyComponentCtrl::Attach(const ClassInfo& type, std::string_view objectName, bool findByName, SceneObject* parent, bool setParent,
                                   bool keepAcrossLoads) {
    SceneObject* const object =
        findByName ? FindOrCreate(objectName, setParent ? parent : nullptr)
        : parent   ? parent
                   : SceneObject::Create(std::string(objectName));
    Component* const component = object->GetOrAddComponent(type);
    if (keepAcrossLoads)
        object->KeepAcrossLoads();
    // If the name is already listed, the first object stays listed. When `parent` itself was used,
    // it is listed under objectName, whatever its own name, and DestoryObj with that name destroys
    // it.
    s_NamedObjects.try_emplace(objectName, object);
    return component;
}

void MyComponentCtrl::DestoryObj(std::string_view objectName) {
    if (const auto found = s_NamedObjects.find(objectName); found != s_NamedObjects.end()) {
        Destroy(found->second.Get());
        s_NamedObjects.erase(found);
    }
}

void MyComponentCtrl::DestoryAllObj() {
    for (const auto& [name, object] : s_NamedObjects)
        Destroy(object.Get());
    s_NamedObjects.clear();
}
