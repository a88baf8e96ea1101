#pragma once

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <string>
#include <vector>

// Makes a template, or the objects of a scene, from stored data. Nothing of it is active before the scene is, so no hook
// runs: objects can be named, placed, switched off and given components with their usual functions.
//
//     SceneBuilder builder(scene);
//     SceneObject* door = builder.AddObject("Door", nullptr);
//     Component* lock = builder.AddComponent(*door, *ClassInfo::Find("DoorLock"));
//     const StoredField* field = lock->GetClass().FindField("m_Keys");
//     *static_cast<int*>(field->In(*lock)) = 3;  // field->Type says what it is
//     builder.Finish();
//
// What was made is destroyed again when the builder goes without having finished.
class SceneBuilder {
public:
    // Makes roots of this scene; with null, a template.
    explicit SceneBuilder(Scene* scene = nullptr) : m_Scene(scene) {}
    ~SceneBuilder();
    SceneBuilder(const SceneBuilder&) = delete;
    SceneBuilder& operator=(const SceneBuilder&) = delete;

    // Adds an object as the last child of its parent, or as the last root. Throws when objects are nested too deeply.
    SceneObject* AddObject(std::string name, SceneObject* parent = nullptr);
    // Last component of its object. A class that an object has only once replaces the one that is there, so a
    // RectTransform comes first. Throws when the class is no component.
    Component* AddComponent(SceneObject& object, const ClassInfo& type);

    // To be called when all fields are filled: runs the after-read hooks. Gives the first root. A scene gets its other
    // hooks from whoever loads it; a template never gets any.
    SceneObject* Finish();

private:
    static void RunAfterRead(SceneObject& object);

    Scene* m_Scene;
    std::vector<SceneObject*> m_Roots;
    bool m_Finished = false;
};
