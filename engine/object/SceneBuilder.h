#pragma once

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <string>
#include <vector>

// Makes a template, or the objects of a scene, from stored data. Its objects aren't active before the scene is, so no
// hook runs: they can be named, placed, set inactive and given components with their usual functions.
//
//     SceneBuilder builder(scene);
//     SceneObject* door = builder.AddObject("Door", nullptr);
//     Component* lock = builder.AddComponent(*door, *ClassInfo::Find("DoorLock"));
//     const StoredField* field = lock->GetClass().FindField("m_Keys");
//     *static_cast<int*>(field->In(*lock)) = 3;  // field->Type says what it is
//     builder.Finish();
//
// A builder that is deleted before Finish was called destroys its objects again.
class SceneBuilder {
public:
    // Makes roots of this scene; with null, a template.
    explicit SceneBuilder(Scene* scene = nullptr) : m_Scene(scene) {}
    ~SceneBuilder();
    SceneBuilder(const SceneBuilder&) = delete;
    SceneBuilder& operator=(const SceneBuilder&) = delete;

    // Adds an object as the last child of its parent, or as the last root. Throws when objects are nested too deeply.
    SceneObject* AddObject(std::string name, SceneObject* parent = nullptr);
    // Adds a component as the object's last one; but a RectTransform takes the place of the object's Transform. Throws
    // when the class can't be attached, for instance because it is no component.
    Component* AddComponent(SceneObject& object, const ClassInfo& type);

    // To be called when all fields are filled: runs the AfterRead hooks of all components. Returns the first root, or null when
    // there are no objects. The other hooks of a scene's objects run when Scenes adds the scene; those of a template never do.
    SceneObject* Finish();

private:
    static void RunAfterRead(SceneObject& object);

    Scene* m_Scene;
    std::vector<SceneObject*> m_Roots;
    bool m_Finished = false;
};
