#pragma once

#include "engine/object/FieldJson.h"
#include "tests/ui/panels/ScriptPanel.h"

// Elements that get their fields before they begin, as those of a layout do.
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
    // A template, which stands switched off among the panels.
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
