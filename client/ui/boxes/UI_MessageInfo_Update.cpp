/*
 * Runs a notification bar from its message to its end. SetMessageInfoText shows the text and
 * starts the clip, OnFrame watches for the clip to stop, and FinishEvent then hides, destroys or
 * leaves the bar and calls the script's function. Scripts reach these steps through the names
 * registered at the end. The parts may be missing, so each is checked before use.
 */
#include "client/ui/boxes/UI_MessageInfo_Update.h"

#include "client/assets/packs/UIABConfigClass.h"
#include "client/ui/UITools.h"
#include "engine/controls/Button.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

void UI_MessageInfo_Update::OnCreated() {
    GetTransform().SetLocalScale({1, 1, 1});
    // Hidden until SetMessageInfoIcon gets an id of at least 1. The task and head images start as
    // the template has them.
    if (m_ImageIcon)
        m_ImageIcon->GetSceneObject().SetActive(false);
}

// A message that arrives while another is playing replaces it: the clip starts over, and the
// function isn't called for the earlier one.
void UI_MessageInfo_Update::SetMessageInfoText(const std::string& text) {
    if (m_ani)
        m_ani->Rewind();
    // An earlier FinishEvent may have hidden the bar, and OnFrame looks only at an active one.
    GetSceneObject().SetActive(true);
    if (m_Text)
        m_Text->SetText(text);
    if (m_Image_BG)
        m_Image_BG->GetTransform().SetLocalPosition({});
    if (m_ani)
        m_ani->Play();
}

void UI_MessageInfo_Update::SetIcon(const Ref<Image>& icon, int kind, int id) {
    if (!icon)
        return;
    // With id 0, the image is hidden and keeps its old picture; with id 7, it is shown and gets
    // picture 7 of this kind.
    icon->GetSceneObject().SetActive(id >= 1);
    if (id >= 1)
        UITools::SetImageSprite(icon.Get(), kind, id);
}

void UI_MessageInfo_Update::SetMessageHeadIcon(int id) { SetIcon(m_ImageHead, static_cast<int>(UIConfigTypeEnum::Icon), id); }

void UI_MessageInfo_Update::OnFrame() {
    // The check for an active object ends the matter after Hide: without it, a hidden bar with a
    // stopped clip would call the function again in each frame.
    if (m_ani && GetSceneObject().IsActive() && !m_ani->IsPlaying())
        FinishEvent();
}

void UI_MessageInfo_Update::FinishEvent() {
    // Done before the function is called, so that the function can show the next message at once;
    // hiding afterwards would take that message away.
    switch (m_CompleteType) {
    case CompleteEventTypeEnum::None: break;
    case CompleteEventTypeEnum::Hide: GetSceneObject().SetActive(false); break;
    case CompleteEventTypeEnum::Destory: Destroy(&GetSceneObject()); break;
    }
    const ScriptFunction function = m_CompleteFunc;  // copied: it may call SetCompleteFunc
    function();
}

const Class<UI_MessageInfo_Update> UI_MessageInfo_Update::s_Class("UI_MessageInfo_Update", [](Builder<UI_MessageInfo_Update>& c) {
    c.Base<Behaviour>();
    c.Saved("m_Image_BG", &UI_MessageInfo_Update::m_Image_BG);
    c.Saved("m_Text", &UI_MessageInfo_Update::m_Text);
    c.Saved("m_ani", &UI_MessageInfo_Update::m_ani);
    c.Saved("m_ImageIcon", &UI_MessageInfo_Update::m_ImageIcon);  // for SetMessageInfoIcon
    c.Saved("m_ImageTask", &UI_MessageInfo_Update::m_ImageTask);  // for SetMessageTaskIcon
    c.Saved("m_ImageHead", &UI_MessageInfo_Update::m_ImageHead);  // for SetMessageHeadIcon
    c.Saved("m_Button", &UI_MessageInfo_Update::m_Button);
    // Nothing in this class assigns it, so the value has to come from outside through this
    // registration.
    c.Field("m_CompleteType", &UI_MessageInfo_Update::m_CompleteType);
    c.Function("SetMessageInfoText", &UI_MessageInfo_Update::SetMessageInfoText);
    c.Function("SetMessageInfoIcon", &UI_MessageInfo_Update::SetMessageInfoIcon);
    c.Function("SetMessageTaskIcon", &UI_MessageInfo_Update::SetMessageTaskIcon);
    c.Function("SetMessageHeadIcon", &UI_MessageInfo_Update::SetMessageHeadIcon);
    c.Function("SetMessageButton", &UI_MessageInfo_Update::SetMessageButton);
    c.Function("SetCompleteFunc", &UI_MessageInfo_Update::SetCompleteFunc);
    c.Function("Update", &UI_MessageInfo_Update::OnFrame);  // called by the client in each frame
    c.Function("FinishEvent", &UI_MessageInfo_Update::FinishEvent);
});
static const Class<CompleteEventTypeEnum> s_CompleteEventTypes("CompleteEventTypeEnum");
