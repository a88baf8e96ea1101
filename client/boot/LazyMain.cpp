/*
 * Starts a routine that sleeps for two seconds, then activates skillObj before gameManager. A
 * reference that isn't set is passed over, and the other one is still handled.
 */
#include "client/boot/LazyMain.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void LazyMain::OnStarted() { StartRoutine(ActivateLater()); }

Routine LazyMain::ActivateLater() {
    co_await Seconds(2);
    for (const Ref<SceneObject>& object : {skillObj, gameManager})
        if (object)
            object->SetActive(true);
}

const Class<LazyMain> LazyMain::s_Class("VantorFramework.LazyMain", [](Builder<LazyMain>& c) {
    c.Base<Behaviour>();
    c.Saved("gameManager", &LazyMain::gameManager);
    c.Saved("skillObj", &LazyMain::skillObj);
});
