/*
 * Runs the panel of one message box: it shows the texts, sends the clicks of all four buttons
 * through OnButtonClick to the matching callback, and holds the key selection while the box is
 * open. The manager fills in everything first and calls TakeKeys last. OnLateFrame takes the
 * selection back if it moves to a control under the box, and CloseUI returns it before the panel
 * goes.
 */
#include "client/ui/boxes/UI_MessageBox_Update.h"

#include "client/ui/UITools.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/controls/Button.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/device/App.h"
#include "engine/events/EventSystem.h"
#include "engine/events/RayCaster.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

#include <algorithm>

void UI_MessageBox_Update::OnCreated() {
    // SetBtnShowState doesn't touch btn_close, so it stays hidden; likewise, SetTitleText fills a
    // title whose object is hidden here.
    btn_close->GetSceneObject().SetActive(false);
    text_title_obj->SetActive(false);
    for (const Ref<Button>& button : {btn_ok, btn_cancel, btn_close, btn_bg}) {
        SceneObject& object = button->GetSceneObject();
        // The listener gets the button's own object, by which OnButtonClick tells the four apart.
        object.AddComponent<LuaBehaviour>()->AddClick(&object, {this, &UI_MessageBox_Update::OnButtonClick});
    }
}

void UI_MessageBox_Update::OnEnabled() { UITools::BeginQuestion(); }

// Ends the question begun in OnEnabled. The two calls have to stay paired.
void UI_MessageBox_Update::OnDisabled() {
    if (!App::IsQuitting())
        UITools::EndQuestion();
}

void UI_MessageBox_Update::OnButtonClick(SceneObject* object) {
    const auto* const button = object->GetComponent<Button>();
    // Chosen by identity, not by name: whatever isn't one of the first three buttons counts as
    // btn_bg.
    const auto& answer =
        button == btn_ok.Get()       ? okFunc
        : button == btn_cancel.Get() ? cancelFunc
        : button == btn_close.Get()  ? closeFunc
                                     : bgFunc;
    if (answer.IsOver())  // the callback's owner was destroyed, and nobody else would close the box
        UI_MessageBox_Manager::GetInst()->CloseUI();
    else
        answer();
}

void UI_MessageBox_Update::SetTitleText(std::string text) { text_title->SetText(std::move(text)); }

void UI_MessageBox_Update::SetContentText(std::string text) {
    text_content->SetText(std::move(text));
    // The text is set first, since PreferredHeight depends on it. In a view 300 high, a text that
    // needs 120 gets 300 and fills the view, while one that needs 520 gets 520 and can be
    // scrolled.
    if (const auto* const view = text_content->GetSceneObject().GetComponentInParent<ScrollRect>())
        text_content->GetRectTransform().SetSize(
            RectAxis::Vertical, std::max(view->GetSceneObject().Need<RectTransform>().Size().y, text_content->PreferredHeight()));
}

void UI_MessageBox_Update::SetOkButtonText(std::string text) { text_btn_ok->SetText(std::move(text)); }
void UI_MessageBox_Update::SetCancelButtonText(std::string text) { text_btn_cancel->SetText(std::move(text)); }

void UI_MessageBox_Update::SetBtnShowState(bool ok, bool cancel, bool background) {
    btn_ok->GetSceneObject().SetActive(ok);
    btn_cancel->GetSceneObject().SetActive(cancel);
    btn_bg->GetSceneObject().SetActive(background);
}

void UI_MessageBox_Update::SetOkBtnIconShowState(bool shown) { image_btn_icon_obj->SetActive(shown); }

void UI_MessageBox_Update::TakeKeys() {
    EventSystem* const events = EventSystem::Current();
    if (!events)
        return;
    // Overwritten by each call, also by those from OnLateFrame, so closing goes back to the
    // control that was selected last outside the box.
    m_SelectedBefore = events->Selected();
    SceneObject& ok = btn_ok->GetSceneObject();
    events->Select(ok.IsActive() ? &ok : &btn_bg->GetSceneObject());
}

void UI_MessageBox_Update::OnLateFrame() {
    const EventSystem* const events = EventSystem::Current();
    const SceneObject* const selected = events ? events->Selected() : nullptr;
    // All three conditions matter: no selection is left as it is, the box's own buttons may be
    // selected freely, and a control that isn't covered, such as one in a newer panel on top,
    // keeps the keys.
    if (selected && !HasPart(*selected) && RayCaster::IsCovered(*selected))
        TakeKeys();
}

// Compares with this, so a part of another message box doesn't count.
bool UI_MessageBox_Update::HasPart(const SceneObject& object) const { return object.GetComponentInParent<UI_MessageBox_Update>() == this; }

void UI_MessageBox_Update::CloseUI() {
    // Gives the selection back only if this box still has it; a control elsewhere that has been
    // selected meanwhile keeps it.
    EventSystem* const events = EventSystem::Current();
    if (events && events->Selected() && HasPart(*events->Selected()))
        events->Select(m_SelectedBefore.Get());
    GetSceneObject().SetActive(false);  // a second finger in this frame would answer once more
    PanelManager::ClosePanelUI(&GetSceneObject(), true);
}

const Class<UI_MessageBox_Update> UI_MessageBox_Update::s_Class("UI_MessageBox_Update", [](Builder<UI_MessageBox_Update>& c) {
    c.Base<Behaviour>();
    c.Saved("node_dialog", &UI_MessageBox_Update::node_dialog);  // has no effect
    // The parts registered with Needed are used above without a null check. Those registered with
    // Saved aren't used.
    c.Needed("btn_bg", &UI_MessageBox_Update::btn_bg);
    c.Needed("btn_close", &UI_MessageBox_Update::btn_close);
    c.Needed("btn_ok", &UI_MessageBox_Update::btn_ok);
    c.Needed("text_btn_ok", &UI_MessageBox_Update::text_btn_ok);
    c.Needed("image_btn_icon_obj", &UI_MessageBox_Update::image_btn_icon_obj);
    c.Saved("image_btn_icon", &UI_MessageBox_Update::image_btn_icon);
    c.Needed("btn_cancel", &UI_MessageBox_Update::btn_cancel);
    c.Needed("text_btn_cancel", &UI_MessageBox_Update::text_btn_cancel);
    c.Needed("text_title_obj", &UI_MessageBox_Update::text_title_obj);
    c.Needed("text_title", &UI_MessageBox_Update::text_title);
    c.Needed("text_content", &UI_MessageBox_Update::text_content);
});
