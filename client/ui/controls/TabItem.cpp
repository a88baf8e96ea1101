#include "client/ui/controls/TabItem.h"

#include "client/ui/controls/TabNavigator.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

// The TabNavigator may have selected this tab before this hook runs.
void TabItem::OnCreated() { Tint(TabNavigator::CurrentSelect == &GetSceneObject() ? SelectedColor : NormalColor); }

void TabItem::OnSelect(UiEvent&) { TabNavigator::SetSelect(&GetSceneObject()); }

void TabItem::Show(const Color& color, bool isPageSeen) {
    Tint(color);
    if (TabPage)
        TabPage->SetActive(isPageSeen);
}

void TabItem::Tint(const Color& color) {
    if (auto* const image = GetSceneObject().GetComponent<Image>())
        image->SetColor(color);
}

const Class<TabItem> TabItem::s_Class("TabItem", [](Builder<TabItem>& c) {
    c.Base<Behaviour>();
    c.Saved("NormalColor", &TabItem::NormalColor);  // of the tab's image
    c.Saved("SelectedColor", &TabItem::SelectedColor);
    c.Saved("index", &TabItem::index);  // from 0; the navigator numbers its tabs by itself
    // Active while the tab is selected. In templates, the pages of all tabs but the TabNavigator's FirstSelect have to be inactive.
    c.Saved("TabPage", &TabItem::TabPage);
});
