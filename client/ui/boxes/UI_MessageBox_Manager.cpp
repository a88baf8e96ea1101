/*
 * Turns requests for message boxes into one open panel and a stack of covered boxes. Requests end
 * in Show, which drops duplicates, puts the present box on PendingStack if it is to return, and
 * opens a new panel; OnPanelCreated then fills that panel from CurInfo. CloseUI goes the other
 * way: it reopens the latest covered box from its saved info, or lets go of Inst when none is
 * left.
 */
#include "client/ui/boxes/UI_MessageBox_Manager.h"

#include "client/config/StringConst.h"
#include "client/ui/boxes/UI_MessageBox_Update.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace {

std::string LabelOr(const std::string& label, int builtIn) { return label.empty() ? StringConst::GetText(builtIn).value_or("") : label; }

// Closes before it answers, because the answer may open a box of its own. In the reverse order,
// CloseUI would close that new box instead of the old one.
UI_MessageBox_Manager::Action Closing(UI_MessageBox_Manager::Action answer) {
    return {nullptr, [answer = std::move(answer)] {
                UI_MessageBox_Manager::GetInst()->CloseUI();
                answer();
            }};
}

}  // namespace

// CloseUI and ClearAll drop Inst, so a later call may return another object: fetch it anew rather
// than keep it. The argument isn't used.
std::shared_ptr<UI_MessageBox_Manager> UI_MessageBox_Manager::GetInst(SceneObject*) {
    if (!Inst)
        Inst = std::make_shared<UI_MessageBox_Manager>();
    return Inst;
}

void UI_MessageBox_Manager::Tell(std::string text, Action ok) {
    GetInst()->ShowMessageBox_OK("", std::move(text), Closing(std::move(ok)), "", "", true, true, true);
}

void UI_MessageBox_Manager::Ask(std::string text, Action ok, Action cancel) {
    GetInst()->ShowMessageBox_OKCancel(
        "", std::move(text), Closing(std::move(ok)), Closing(std::move(cancel)), {}, {}, true, "", "", true, true, true);
}

void UI_MessageBox_Manager::ShowMessageBox_OKCancel(std::string title, std::string content, Action ok, Action cancel, Action close,
                                                    Action background, bool cancelShown, std::string okLabel, std::string cancelLabel,
                                                    bool okIconShown, bool needUnique, bool keepPrevious) {
    // IsTips isn't listed and so stays false.
    Show({std::move(title), std::move(content), std::move(ok), std::move(cancel), std::move(close), std::move(background), cancelShown,
          std::move(okLabel), std::move(cancelLabel), okIconShown, needUnique},
         keepPrevious);
}

void UI_MessageBox_Manager::ShowMessageBox_OK(std::string title, std::string content, Action ok, std::string okLabel,
                                              std::string cancelLabel, bool okIconShown, bool needUnique, bool keepPrevious) {
    ShowMessageBox_OKCancel(std::move(title), std::move(content), std::move(ok), {}, {}, {}, false, std::move(okLabel),
                            std::move(cancelLabel), okIconShown, needUnique, keepPrevious);
}

void UI_MessageBox_Manager::ShowMessageBox_Tips(std::string content, Action background) {
    Show({.ContentText = std::move(content), .BGFunc = std::move(background), .NeedUnique = true, .IsTips = true}, true);
}

void UI_MessageBox_Manager::Show(UI_MessageBox_Info info, bool keepPrevious) {
    // A box that replaces the present one is also stored without NeedUnique, so it doesn't block
    // later boxes with the same text.
    info.NeedUnique = info.NeedUnique && keepPrevious;
    if (info.NeedUnique && IsKnown(info.ContentText))
        return;
    // Has to come before CloseCurrent, which clears Panel. If B covers A and C covers B, the stack
    // is A, B, and closing C brings back B. If C replaces B instead, only A is on the stack and
    // comes back.
    if (Panel && keepPrevious)
        PendingStack.push_back(CurInfo);
    CloseCurrent();
    OpenPanel(std::move(info));
}

bool UI_MessageBox_Manager::IsKnown(const std::string& content) const {
    const auto hasIt = [&](const UI_MessageBox_Info& info) { return info.NeedUnique && info.ContentText == content; };
    // CurInfo keeps its contents after its box has closed, so it counts only while Panel is set.
    return (Panel && hasIt(CurInfo)) || std::ranges::any_of(PendingStack, hasIt);
}

void UI_MessageBox_Manager::OpenPanel(UI_MessageBox_Info info) {
    // Set before the panel is requested, because OnPanelCreated reads it.
    CurInfo = std::move(info);
    PanelManager::CreatePanel("UIPrefab/UI_MessageBox_Local", {this, &UI_MessageBox_Manager::OnPanelCreated}, true);
}

void UI_MessageBox_Manager::OnPanelCreated(SceneObject* panel) {
    Panel = &panel->Need<UI_MessageBox_Update>();
    Panel->SetTitleText(CurInfo.TitleText);
    Panel->SetContentText(CurInfo.ContentText);
    Panel->SetButtonOkFunc(CurInfo.OkFunc);
    Panel->SetButtonCancelFunc(CurInfo.CancelFunc);
    Panel->SetButtonCloseFunc(CurInfo.CloseFunc);
    Panel->SetButtonBGFunc(CurInfo.BGFunc);
    Panel->SetBtnShowState(!CurInfo.IsTips, !CurInfo.IsTips && CurInfo.CancelBtnShow, CurInfo.IsTips);
    Panel->SetOkButtonText(LabelOr(CurInfo.OkBtnText, BootTextId::Confirm));
    Panel->SetCancelButtonText(LabelOr(CurInfo.CancelBtnText, BootTextId::Cancel));
    Panel->SetOkBtnIconShowState(CurInfo.IsShowOkBtnIcon);
    // After SetBtnShowState, because TakeKeys chooses the button by whether OK is active.
    Panel->TakeKeys();
}

void UI_MessageBox_Manager::CloseCurrent() {
    if (Panel)
        Panel->CloseUI();
    Panel = nullptr;
}

void UI_MessageBox_Manager::CloseUI() {
    CloseCurrent();
    if (PendingStack.empty()) {
        Inst = nullptr;
        return;
    }
    // Taken off the stack first, then opened without Show: the box was accepted once already, and
    // there is no present box left to cover.
    UI_MessageBox_Info covered = std::move(PendingStack.back());
    PendingStack.pop_back();
    OpenPanel(std::move(covered));
}

void UI_MessageBox_Manager::ClearAll() {
    CloseCurrent();
    // The stack is static and would outlive Inst, so covered boxes would come back under the next
    // manager.
    PendingStack.clear();
    Inst = nullptr;
}
