/*
 * Stores the clicked server's number, parsed from its object's name; a name that isn't a number
 * leaves the previous one in place.
 */
#include "client/login/screens/UIServerItem.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UIServerItem::OnToggleServerItemClick() { serverItemId = ParseInt32(GetSceneObject().Name()).value_or(serverItemId); }

const Class<UIServerItem> UIServerItem::s_Class("UIServerItem", [](Builder<UIServerItem>& c) {
    c.Base<Behaviour>();
    c.Function("OnToggleServerItemClick", &UIServerItem::OnToggleServerItemClick);
});
