#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

class SceneObject;
template <class T> class Class;

// A tab. Its object also has an image and a control: selecting the control, by a touch or by keys, selects the tab.
class TabItem final : public Behaviour, public SelectHandler {
public:
    int index = 0;  // in its TabNavigator

    void BeSelect() { Show(SelectedColor, true); }
    void DeSelect() { Show(NormalColor, false); }

    void OnCreated() override;
    void OnSelect(UiEvent& event) override;

private:
    static const Class<TabItem> s_Class;

    void Tint(const Color& color);
    void Show(const Color& color, bool isPageSeen);

    Color NormalColor = Color::Clear, SelectedColor = Color::Clear;
    Ref<SceneObject> TabPage;
};
