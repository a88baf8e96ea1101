#pragma once

#include "engine/object/SceneObject.h"

#include "engine/object/Class.h"

#include <string_view>

// Gives singletons a scene object to live on, and remembers it by name.
class MyComponentCtrl {
public:
    // Returns the component of an object, and adds it if there is none. With findByName, the object is the active one of this name, or
    // a new one, which setParent puts below `parent`. Else it is `parent` itself, or a new one when `parent` is null.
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
