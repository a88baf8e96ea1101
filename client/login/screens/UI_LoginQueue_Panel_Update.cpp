/*
 * Fills the queue panel and decides what its button does. ShowContent sets both the text and the
 * click handler, while UpdateContent changes just the text, so the place in the queue can be
 * refreshed without binding the button again.
 */
#include "client/login/screens/UI_LoginQueue_Panel_Update.h"

#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/controls/Button.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void UI_LoginQueue_Panel_Update::ShowContent(const std::string& text, const Callback<void(SceneObject*)>& onClick) {
    UpdateContent(text);
    SceneObject& button = m_Btn->GetSceneObject();
    // A LuaBehaviour on the panel's own object is preferred; otherwise the button gets one.
    // AddClick is told the button in both cases.
    LuaBehaviour* clicks = GetSceneObject().GetComponent<LuaBehaviour>();
    if (!clicks)
        clicks = button.AddComponent<LuaBehaviour>();
    // An empty onClick is replaced by a handler that closes the panel, so the button has an effect
    // either way.
    clicks->AddClick(&button, onClick ? onClick : Callback<void(SceneObject*)>{this, [this](SceneObject*) { CloseUI(); }});
}

void UI_LoginQueue_Panel_Update::UpdateContent(const std::string& text) { m_TextContent->SetText(text); }

void UI_LoginQueue_Panel_Update::CloseUI() { PanelManager::ClosePanelUI(&GetSceneObject(), true); }

const Class<UI_LoginQueue_Panel_Update> UI_LoginQueue_Panel_Update::s_Class(
    "UI_LoginQueue_Panel_Update", [](Builder<UI_LoginQueue_Panel_Update>& c) {
        c.Base<Behaviour>();
        c.Needed("m_TextContent", &UI_LoginQueue_Panel_Update::m_TextContent);  // shows the place in the queue
        c.Saved("m_TextBtn", &UI_LoginQueue_Panel_Update::m_TextBtn);           // has no effect
        c.Needed("m_Btn", &UI_LoginQueue_Panel_Update::m_Btn);
        c.Function("ButtonClick", &UI_LoginQueue_Panel_Update::ButtonClick);
    });
