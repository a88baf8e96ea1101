#include "client/ui/boxes/UI_FadeInOut_Manager.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/ui/boxes/UI_FadeInOut_Update.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

std::shared_ptr<UI_FadeInOut_Manager> UI_FadeInOut_Manager::GetInst() {
    if (s_Instance)
        return s_Instance;
    const auto made = std::make_shared<UI_FadeInOut_Manager>();  // scripts of the panel may call CloseUI, which resets s_Instance
    s_Instance = made;
    const auto created = [asked = std::weak_ptr(made)](SceneObject* panel) {
        // Closes the panel if CloseUI was called while it loaded: it would stay over the game for ever, and no new one could be created.
        if (const auto self = asked.lock(); self && self == s_Instance)
            self->OnPanelCreated(panel);
        else
            PanelManager::ClosePanelUI(panel);
    };
    PanelManager::CreatePanel(made->PrefabName(), {nullptr, created}, false);
    return made;
}

const std::string& UI_FadeInOut_Manager::PrefabName() {
    if (m_PrefabName.empty())
        m_PrefabName = Client::IsIOSSPMode ? "UI_Review_FadeInOut_Panel_" + Client::Client_Config().ReviewUI : "UI_FadeInOut_Panel";
    return m_PrefabName;
}

void UI_FadeInOut_Manager::OnPanelCreated(SceneObject* panel) {
    m_Panel = &panel->Need<UI_FadeInOut_Update>();
    if (m_PendingFadeIn >= 0)
        FadeIn(m_PendingFadeIn, m_PendingScript, m_PendingCallback);
    else if (m_PendingFadeOut >= 0)
        FadeOut(m_PendingFadeOut, m_PendingScript, m_PendingCallback);
}

void UI_FadeInOut_Manager::FadeIn(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone) {
    m_PendingFadeIn = m_Panel ? None : duration;
    if (m_Panel)
        m_Panel->FadeIn(duration, onDoneScript, onDone);
    else
        Remember(onDoneScript, onDone);
}

void UI_FadeInOut_Manager::FadeOut(float duration, const ScriptFunction& onDoneScript, const Callback<void()>& onDone) {
    m_PendingFadeOut = m_Panel ? None : duration;
    if (m_Panel)
        m_Panel->FadeOut(duration, onDoneScript, onDone);
    else
        Remember(onDoneScript, onDone);
}

void UI_FadeInOut_Manager::Remember(const ScriptFunction& onDoneScript, const Callback<void()>& onDone) {
    m_PendingScript = onDoneScript;
    m_PendingCallback = onDone;
}

void UI_FadeInOut_Manager::CloseUI() {
    Remember({}, {});
    if (m_Panel)
        m_Panel->CloseUI();
    m_Panel = nullptr;
    if (s_Instance.get() == this)
        s_Instance = nullptr;
}

const Class<UI_FadeInOut_Manager> UI_FadeInOut_Manager::s_Class("UI_FadeInOut_Manager", [](Builder<UI_FadeInOut_Manager>& c) {
    c.New<>();
    c.Function("GetInst", &UI_FadeInOut_Manager::GetInst);
    c.Function("IsExist", &UI_FadeInOut_Manager::IsExist);
    c.Function("FadeIn", &UI_FadeInOut_Manager::FadeIn);
    c.Function("FadeOut", &UI_FadeInOut_Manager::FadeOut);
    c.Function("CloseUI", &UI_FadeInOut_Manager::CloseUI);
    c.Property("PrefabName", &UI_FadeInOut_Manager::PrefabName);
});
