/*
 * Publishes the panel through a static reference and keeps its two nodes and its text hidden.
 * OnStarted copies the logo's type and text from Client, logs them, sets s_Instance and then hides
 * the objects.
 */
#include "client/login/screens/UI_Logo_Panel.h"

#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void UI_Logo_Panel::OnStarted() {
    DebugLog::SetEnableState(true, false);
    FileLogDebug::SetIsEditorState(false, true);
    m_LogoType = Client::LogoType();
    m_LogoText = Client::LogoText();
    DebugLog::LogFormat("UI_Logo_Panel,LogoType:{0},LogoText:{1}", m_LogoType, m_LogoText);
    s_Instance = this;
    ShowBlackBG();
}

void UI_Logo_Panel::ShowBlackBG() {
    m_NodeType1->SetActive(false);
    m_NodeType2->SetActive(false);
    // This field refers to a component, so its scene object is switched off; the two nodes are
    // scene objects themselves.
    m_TextInfoB->GetSceneObject().SetActive(false);
}

// Leaves s_Instance alone: OnDestroyed clears it.
void UI_Logo_Panel::CloseUI() { PanelManager::ClosePanelUI(&GetSceneObject(), true); }

void UI_Logo_Panel::OnDestroyed() { s_Instance = nullptr; }

const Class<UI_Logo_Panel> UI_Logo_Panel::s_Class("UI_Logo_Panel", [](Builder<UI_Logo_Panel>& c) {
    c.Base<Behaviour>();
    c.Needed("m_NodeType1", &UI_Logo_Panel::m_NodeType1);
    c.Needed("m_NodeType2", &UI_Logo_Panel::m_NodeType2);
    c.Needed("m_TextInfoB", &UI_Logo_Panel::m_TextInfoB);
});
