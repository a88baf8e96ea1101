/*
 * Looks once for the list component, hooks up its callbacks and gives it fifty items; without one
 * it does nothing.
 */
#include "client/ui/scrollers/UILevelScrollView.h"

#include "client/ui/lists/UIWarpContent.h"
#include "engine/controls/Scrollbar.h"
#include "engine/object/Class.h"

void UILevelScrollView::OnStarted() {
    constexpr int Levels = 50;
    static const Callback<void()> DoNothing = [] {};
    warpContent = GetSceneObject().GetComponentInChildren<UIWarpContent>();
    if (!warpContent)
        return;
    // Set before Init, so that any item which Init itself fills already reaches FillItem.
    warpContent->onInitializeItem = {this, &UILevelScrollView::FillItem};
    warpContent->Init(Levels);
    warpContent->onStop = DoNothing;
}

const Class<UILevelScrollView> UILevelScrollView::s_Class("UILevelScrollView", [](Builder<UILevelScrollView>& c) { c.Base<Behaviour>(); });
