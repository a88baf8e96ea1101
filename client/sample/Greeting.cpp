/*
 * Runs as a chain of callbacks. AskIn waits for the asset bundles and shows the greeting, whose
 * buttons lead to Enter or AskToLeave. Enter closes the box and starts a fade, and Begin follows
 * when the fade is over. The game object should be inactive until then, since Begin is what
 * switches it on.
 */
#include "client/sample/Greeting.h"

#include "client/assets/packs/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/scripting/UIManager.h"
#include "client/ui/LanguageService.h"
#include "client/ui/UI_FadeInOut_Manager.h"
#include "client/ui/UI_MessageBox_Manager.h"
#include "client/ui/UpdateMatchWidthOrHeight.h"
#include "engine/device/App.h"
#include "engine/object/SceneObject.h"

namespace {

const std::string& Hint(int id) { return LanguageService::Instance()->GetFromFile(TextType::HINT, id); }

}  // namespace

void Greeting::OnStarted() { StartRoutine(AskIn()); }

Routine Greeting::AskIn() {
    // The routine is suspended here, so OnStarted returns without waiting and the box appears only
    // once the bundles are ready.
    co_await Until([] { return BundleLoadManager::IsBundleInitOk(); });
    ResourceUpdateModule::GetInst()->SetUIText("", "", "");  // its pictures stay behind the question
    // Players may pull the window into any shape.
    UIManager::GetInst();
    UIManager::UICanvasObj()->GetOrAddComponent<UpdateMatchWidthOrHeight>();
    UI_MessageBox_Manager::GetInst()->ShowMessageBox_OKCancel(
        "", Hint(m_Text), {this, &Greeting::Enter}, {this, &Greeting::AskToLeave}, {}, {}, true, Hint(m_EnterLabel), Hint(m_LeaveLabel), true, true,
        true);
}

void Greeting::Enter() {
    UI_MessageBox_Manager::GetInst()->CloseUI();
    UI_FadeInOut_Manager::GetInst()->FadeIn(0.3f, {}, {this, &Greeting::Begin});
}

void Greeting::Begin() {
    // Released only now, because the pictures of the update screen are the backdrop until the fade
    // has covered them.
    ResourceUpdateModule::GetInst()->ReleaseModule();
    m_Game->SetActive(true);
}

// The greeting isn't closed first, so a player who stays needs no second run of AskIn.
void Greeting::AskToLeave() {
    const auto stay = [] { UI_MessageBox_Manager::GetInst()->CloseUI(); };  // the greeting comes back
    UI_MessageBox_Manager::GetInst()->ShowMessageBox_OKCancel("", Hint(m_Question), App::AskToQuit, stay, {}, {}, true, Hint(m_QuitLabel),
                                                              Hint(m_StayLabel), false, true, true);
}

const Class<Greeting> Greeting::s_Class("Greeting", [](Builder<Greeting>& c) {
    c.Base<Behaviour>();
    c.Needed("Game", &Greeting::m_Game);
    c.Saved("Text", &Greeting::m_Text);
    c.Saved("Enter", &Greeting::m_EnterLabel);
    c.Saved("Leave", &Greeting::m_LeaveLabel);
    c.Saved("Question", &Greeting::m_Question);
    c.Saved("Stay", &Greeting::m_StayLabel);
    c.Saved("Quit", &Greeting::m_QuitLabel);
});
