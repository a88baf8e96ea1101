#include "client/ui/controls/TabNavigator.h"

#include "client/ui/controls/TabItem.h"
#include "engine/controls/Selectable.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

// Null also when the tab was destroyed, together with its panel.
TabItem* ItemOf(const Ref<SceneObject>& tab) { return tab ? tab->GetComponent<TabItem>() : nullptr; }

// The tabs that were selected when further groups were created, the latest last.
std::vector<Ref<SceneObject>> s_Earlier;

// If the selected tab was destroyed with its group, the one that was selected before that group came counts again.
void ForgetClosed() {
    std::erase_if(s_Earlier, [](const Ref<SceneObject>& tab) { return !tab; });
    if (TabNavigator::CurrentSelect || s_Earlier.empty())
        return;
    TabNavigator::CurrentSelect = s_Earlier.back();
    s_Earlier.pop_back();
}

}  // namespace

void TabNavigator::OnCreated() {
    ForgetClosed();
    if (CurrentSelect)
        s_Earlier.push_back(CurrentSelect);
    CurrentSelect = FirstSelect;
    if (TabItem* const first = ItemOf(FirstSelect))
        first->BeSelect();
    for (std::size_t i = 0; i < _Selectable.size(); ++i)
        if (TabItem* const item = _Selectable[i] ? ItemOf(&_Selectable[i]->GetSceneObject()) : nullptr)
            item->index = static_cast<int>(i);
}

void TabNavigator::SetSelect(SceneObject* tab) {
    ForgetClosed();
    if (CurrentSelect.Get() == tab)
        return;
    const Ref<SceneObject> next = tab;  // a Ref: hooks that run as the former page is hidden may destroy the tab
    DeSelectObject(CurrentSelect.Get());
    CurrentSelect = next;
    if (TabItem* const item = ItemOf(next))
        item->BeSelect();
}

void TabNavigator::DeSelectObject(SceneObject* tab) {
    if (TabItem* const item = ItemOf(tab))
        item->DeSelect();
}

int TabNavigator::GetSelectIndex() const {
    ForgetClosed();
    const TabItem* const item = ItemOf(CurrentSelect);
    return item ? item->index : -1;
}

const Class<TabNavigator> TabNavigator::s_Class("TabNavigator", [](Builder<TabNavigator>& c) {
    c.Base<Behaviour>();
    c.Saved("_Selectable", &TabNavigator::_Selectable);  // controls of the tabs
    c.Saved("FirstSelect", &TabNavigator::FirstSelect);  // the tab that is selected at first
});
