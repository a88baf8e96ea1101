#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class SceneObject;
class Selectable;
class TabItem;
template <class T> class Class;

// A group of tabs, one of which is selected at first. In the whole program, only one tab counts as selected, and only this one is
// deselected when another is selected. So while two groups are on the screen, one may show two selected tabs, and the other one none.
class TabNavigator final : public Behaviour {
public:
    static inline Ref<SceneObject> CurrentSelect;

    static void SetSelect(SceneObject* tab);
    static void DeSelectObject(SceneObject* tab);
    int GetSelectIndex() const;  // the selected tab's index in its own group, whichever that is; -1: no tab is selected

    void OnCreated() override;

private:
    static const Class<TabNavigator> s_Class;

    std::vector<Ref<Selectable>> _Selectable;
    Ref<SceneObject> FirstSelect;
};
