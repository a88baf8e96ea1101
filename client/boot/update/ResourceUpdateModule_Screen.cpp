// The functions through which other code uses the update screen.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/config/DebugConfig.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"

// Brings up the login scene and the update panel, and passes calls from other code on to that
// panel. The panel's component reaches m_UpdatePanel through the creation callback, so ShowUpdate
// has to run first. While m_UpdatePanel is empty, the forwarding functions do nothing, and callers
// needn't check for the panel.
Routine ResourceUpdateModule::ShowUpdate() {
    constexpr std::string_view LoginScene = "Scenes_Login";
    if (!Scenes::IsLoaded(LoginScene)) {
        // The first replacement is awaited, so the panel is created after it. Later ones go
        // through Replace, without a wait.
        if (std::exchange(m_IsFirstSceneLoad, false))
            co_await Scenes::ReplaceLater(LoginScene);
        else
            Scenes::Replace(LoginScene);
    }
    if (!m_UpdatePanel)
        PanelManager::CreatePanel("UIPrefab/UI_ResUpdate_Panel", {this, &ResourceUpdateModule::OnUpdatePanelCreated}, true);
}

// If the component is missing, m_UpdatePanel stays empty, so a later ShowUpdate creates a panel
// again.
void ResourceUpdateModule::OnUpdatePanelCreated(SceneObject* panel) {
    m_UpdatePanel = panel->GetComponent<UI_ResUpdate_Panel_Update>();
    if (!m_UpdatePanel)
        Log::Warning("\"" + panel->Name() + "\" has no UI_ResUpdate_Panel_Update: the game gets no further");
}

UI_ResUpdate_Panel_Update* ResourceUpdateModule::UpdatePanel() const { return m_UpdatePanel.Get(); }

void ResourceUpdateModule::ShowLoadingPictures() {
    if (!m_UpdatePanel || !DebugConfig::Ask(&DebugConfig::IsResLoadingShow))
        return;
    const auto [isFound, type, link1, link2] = DebugConfig::Ask(&DebugConfig::GetResLoadingShowBtnState);
    // The pictures, links and interval are set before playing starts, which begins afresh rather
    // than resuming.
    m_UpdatePanel->SetLoadingImageState(type, link1, link2, DebugConfig::Ask(&DebugConfig::GetResLoadingShowNextImgTime));
    m_UpdatePanel->StartPlayLoadingImage(false);
}

void ResourceUpdateModule::StartPlayLoadingImage(bool resume) {
    if (m_UpdatePanel)
        m_UpdatePanel->StartPlayLoadingImage(resume);
}

void ResourceUpdateModule::PausePlayLoadingImage() {
    if (m_UpdatePanel)
        m_UpdatePanel->PausePlayLoadingImage();
}

void ResourceUpdateModule::SetUIText(std::string_view describe, std::string_view detail, std::string_view extra) {
    if (m_UpdatePanel)
        m_UpdatePanel->SetText(describe, detail, extra);
}

void ResourceUpdateModule::ChangeUIState(UIResUpdateStateEnum state) {
    if (m_UpdatePanel)
        m_UpdatePanel->ChangeState(state);
}
