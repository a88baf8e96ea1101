/*
 * Stores the number of the chosen group, read from the name of the toggle's object, and plays a
 * sound.
 */
#include "client/login/screens/UILoginServerOption.h"

#include "client/audio/AudioManager.h"
#include "engine/base/Text.h"
#include "engine/controls/Toggle.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void UILoginServerOption::OnServerOptionToggleClick() {
    constexpr int ClickSound = 201;
    // A toggle that goes off must not overwrite the choice.
    if (!GetSceneObject().Need<Toggle>().IsOn())
        return;
    AudioManager::PlayEffect(ClickSound);
    // A name that isn't a number keeps the former choice.
    serverOptionId = ParseInt32(GetSceneObject().Name()).value_or(serverOptionId);
}

const Class<UILoginServerOption> UILoginServerOption::s_Class("UILoginServerOption", [](Builder<UILoginServerOption>& c) {
    c.Base<Behaviour>();
    c.Function("OnServerOptionToggleClick", &UILoginServerOption::OnServerOptionToggleClick);
});
