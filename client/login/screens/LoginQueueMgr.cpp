#include "client/login/screens/LoginQueueMgr.h"

#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

LoginQueueMgr& LoginQueueMgr::Instance() {
    static LoginQueueMgr instance;
    return instance;
}

void LoginQueueMgr::ShowLoginQueueUI(const std::string& sContentStr, const Callback<void(SceneObject*)>& kFunc) {
    if (m_panel) {
        m_panel->ShowContent(sContentStr, kFunc);
        return;
    }
    m_Awaited = Content{sContentStr, kFunc};
    PanelManager::CreatePanel("UI_LoginQueue_Panel", {nullptr, [this](SceneObject* panel) { OnPanelCreated(panel); }}, false);
}

void LoginQueueMgr::OnPanelCreated(SceneObject* panel) {
    if (!m_Awaited) {
        // The queue was over before its panel was loaded. If it stayed open over the game, its button would log the player out.
        PanelManager::ClosePanelUI(panel, true);
        return;
    }
    const Content content = *std::exchange(m_Awaited, std::nullopt);
    m_panel = &panel->Need<UI_LoginQueue_Panel_Update>();
    m_panel->ShowContent(content.Text, content.OnClick);
}

void LoginQueueMgr::UpdateContent(const std::string& sContentStr) {
    if (m_panel)
        m_panel->UpdateContent(sContentStr);
}

void LoginQueueMgr::CloseNoticeUI() {
    m_Awaited.reset();
    if (m_panel)
        m_panel->CloseUI();
    m_panel = nullptr;  // it stays until the end of the frame, and the next queue may begin before
}
