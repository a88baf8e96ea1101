/*
 * At the start, connects the ScreenSwitchBase from OnCreated with the cameras: that of the user
 * interface is watched and drawn, and the main one is only drawn.
 */
#include "client/ui/elements/ScreenSwitchModule.h"

#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"

void ScreenSwitchModule::OnStarted() {
    const UIManager* const root = UIManager::GetInst();
    Camera* const eye = root ? root->UICamera() : nullptr;
    // Without a camera to watch, nothing is set up, and CreateSprite can't be used, as it needs
    // one.
    if (!m_ScreenSwitchBase || !eye)
        return;
    m_ScreenSwitchBase->SetWatchCamera(eye);
    m_ScreenSwitchBase->AddCamera(eye);
    if (Camera* const scene = Camera::Main())
        m_ScreenSwitchBase->AddCamera(scene);
}

const Class<ScreenSwitchModule> ScreenSwitchModule::s_Class("ScreenSwitchModule", [](Builder<ScreenSwitchModule>& c) {
    c.Base<Behaviour>();
    c.Saved("m_TestRect", &ScreenSwitchModule::m_TestRect);
    c.Saved("m_Width", &ScreenSwitchModule::m_Width);    // has no effect
    c.Saved("m_Height", &ScreenSwitchModule::m_Height);  // has no effect
});
