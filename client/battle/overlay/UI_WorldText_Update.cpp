/*
 * Projects the target's position through the main camera to a point on the screen, then through
 * uiCamera back into world space, and puts the label there plus offset, once in each late frame.
 */
#include "client/battle/overlay/UI_WorldText_Update.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UI_WorldText_Update::OnStarted() {
    // Looked up just once: if no object has this name at the start, uiCamera stays null and
    // OnLateFrame leaves the label where it is.
    if (const SceneObject* const eye = SceneObject::Find("UICamera"))
        uiCamera = eye->GetComponent<Camera>();
}

void UI_WorldText_Update::OnLateFrame() {
    const Camera* const camera = Camera::Main();
    if (target && camera && uiCamera)
        GetTransform().SetPosition(uiCamera->ScreenToWorldPoint(camera->WorldToScreenPoint(target->GetTransform().Position())) + offset);
}

const Class<UI_WorldText_Update> UI_WorldText_Update::s_Class("UI_WorldText_Update", [](Builder<UI_WorldText_Update>& c) {
    c.Base<Behaviour>();
    c.LateOrder(100);  // after characters and cameras
    c.Saved("target", &UI_WorldText_Update::target);
    c.Saved("offset", &UI_WorldText_Update::offset);  // from the target's place on the screen to the label, in world space
});
