/*
 * Keeps two lists of objects in opposite active states, following the Toggle on the same object.
 * Creation subscribes to its changes; the start then applies the present value once, so the lists
 * match the toggle before anyone touches it.
 */
#include "client/ui/controls/ToggleActiveObjects.h"

#include "engine/controls/Toggle.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void ToggleActiveObjects::OnCreated() {
    cachedToggle = GetSceneObject().GetComponent<Toggle>();
    if (cachedToggle)
        cachedToggle->OnValueChanged.Add(this, &ToggleActiveObjects::OnClick);
}

void ToggleActiveObjects::OnStarted() {
    if (cachedToggle)
        OnClick(cachedToggle->IsOn());
}

void ToggleActiveObjects::OnClick(bool isOn) {
    for (const Ref<SceneObject>& object : actives)
        if (object)
            object->SetActive(isOn);
    // This loop runs second, so an object in both lists is inactive while the toggle is on.
    for (const Ref<SceneObject>& object : inactives)
        if (object)
            object->SetActive(!isOn);
}

const Class<ToggleActiveObjects> ToggleActiveObjects::s_Class("Motiva.ToggleActiveObjects", [](Builder<ToggleActiveObjects>& c) {
    c.Base<Behaviour>();
    c.Saved("actives", &ToggleActiveObjects::actives);      // active while the toggle is on
    c.Saved("inactives", &ToggleActiveObjects::inactives);  // active while the toggle is off
});
