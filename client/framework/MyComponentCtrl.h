#pragma once

#include "engine/object/SceneObject.h"

#include "engine/object/Class.h"

#include <string_view>

// Gives singletons a scene object to live on, and remembers it by name.
class MyComponentCtrl {
public:
    // The component on the object, added when it has none. Which object: the one of that name in the scene or a new one
    // (findByName), else the parent itself, else a new one.
    template <class T>
    static T* Attach(std::string_view objectName, bool findByName, SceneObject* parent = nullptr, bool setParent = true,
                     bool keepAcrossLoads = false) {
        return static_cast<T*>(Attach(Class<T>::Info(), objectName, findByName, parent, setParent, keepAcrossLoads));
    }
    static Component* Attach(const ClassInfo& type, std::string_view objectName, bool findByName, SceneObject* parent, bool setParent,
                             bool keepAcrossLoads);

    static void DestoryObj(std::string_view objectName);
    static void DestoryAllObj();
};
