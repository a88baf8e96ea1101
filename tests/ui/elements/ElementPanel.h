#pragma once

#include "engine/object/FieldJson.h"
#include "tests/ui/panels/ScriptPanel.h"

// Base of tests that add components to elements. As in a layout, a component has its fields before its first hook runs.
class ElementPanel : public ScriptPanel {
protected:
    // Adds the component to an element of its own. Scripts know it by that element's name.
    template <class T> T* Place(const std::string& name, const std::string& fields = "{}") { return PlaceOn<T>(AddRect(name), fields); }
    template <class T> T* PlaceOn(RectTransform& element, const std::string& fields = "{}") {
        SceneObject& object = element.GetSceneObject();
        object.SetActive(false);
        T* const component = object.AddComponent<T>();
        FieldJson::Read(Json::Parse(fields), *component);
        Set(object.Name(), component);
        object.SetActive(true);
        return component;
    }
    // How fields refer to an object or component.
    static std::string To(const Object& object) { return ToText(object.Id()); }
    // Creates a template, which is an inactive element, and returns how fields refer to it.
    std::string Template(const std::string& name) {
        SceneObject& object = AddRect(name).GetSceneObject();
        object.SetActive(false);
        return To(object);
    }
    // The indices of the active children.
    static std::string Active(const SceneObject& parent) {
        std::string names;
        for (int i = 0; i < parent.ChildCount(); ++i)
            if (parent.Child(i)->IsActive())
                names += (names.empty() ? "" : " ") + ToText(i);
        return names;
    }
};
