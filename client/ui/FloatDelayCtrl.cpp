#include "client/ui/FloatDelayCtrl.h"

#include "client/scripting/Util.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Routine FloatDelayCtrl::TimeDelay(float delayTime, bool isHideText) {
    co_await Seconds(delayTime);
    Util::CallMethod("EventManager", "OnGlobalEvent", "OnWaittingPanelVisible", true);
    if (!IsActiveAndEnabled())
        co_return;  // the scripts have just ended the wait
    GetSceneObject().NeedChild("Image_BG").SetActive(true);
    GetSceneObject().NeedChild("Button_Recover").SetActive(true);
    GetSceneObject().NeedChild("Image_BG/Image/Text").SetActive(!isHideText);
}

const Class<FloatDelayCtrl> FloatDelayCtrl::s_Class("FloatDelayCtrl", [](Builder<FloatDelayCtrl>& c) { c.Base<Behaviour>(); });
