#include "client/ui/fitting/AdjustRotateUIObj.h"

#include "engine/object/Class.h"

void AdjustRotateUIObj::OnCreated() {
    panelRect = &RectTransform::OfOrMake(GetSceneObject());
    lastPanelSize = panelRect->SizeDelta();
    for (auto* const elements : {&horObjs, &verObjs})
        for (UIRotateObj& element : *elements)
            if (element.uiRt)
                element.initSize = element.uiRt->SizeDelta();
}

void AdjustRotateUIObj::OnFrame() {
    if (!horObjs.empty() && panelRect->SizeDelta().x != lastPanelSize.x)
        FollowWidth();
    if (!verObjs.empty() && panelRect->SizeDelta().y != lastPanelSize.y)
        FollowHeight();
}

// Scales the height that each element had at first, and not the present one: so only the latest change of the panel's width counts.
void AdjustRotateUIObj::FollowWidth() {
    const Vector2 size = panelRect->SizeDelta();
    if (lastPanelSize.x != 0)
        for (const UIRotateObj& element : horObjs)
            if (element.uiRt)
                element.uiRt->SetSizeDelta({element.uiRt->SizeDelta().x, size.x / lastPanelSize.x * element.initSize.y});
    lastPanelSize = size;
}

// Scales the present width of each element: so the changes of the panel's height add up. But if there are horObjs, a change in the same
// frame as one of the panel's width is lost: FollowWidth has updated lastPanelSize already.
void AdjustRotateUIObj::FollowHeight() {
    const Vector2 size = panelRect->SizeDelta();
    if (lastPanelSize.y != 0)
        for (const UIRotateObj& element : verObjs)
            if (element.uiRt)
                element.uiRt->SetSizeDelta({size.y / lastPanelSize.y * element.uiRt->SizeDelta().x, element.initSize.y});
    lastPanelSize = size;
}

const Class<AdjustRotateUIObj> AdjustRotateUIObj::s_Class("AdjustRotateUIObj", [](Builder<AdjustRotateUIObj>& c) {
    c.Base<Behaviour>();
    c.Saved("horObjs", &AdjustRotateUIObj::horObjs);  // their height follows the panel's width
    c.Saved("verObjs", &AdjustRotateUIObj::verObjs);  // their width follows the panel's height
});
const Class<AdjustRotateUIObj::UIRotateObj> AdjustRotateUIObj::UIRotateObj::s_Class(
    "AdjustRotateUIObj.UIRotateObj", [](Builder<UIRotateObj>& c) { c.Needed("uiRt", &UIRotateObj::uiRt); });
