#include "client/tools/UI_TestFull_Panel.h"

#include "client/ui/panels/PanelManager.h"
#include "engine/base/Format.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/controls/Button.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

void UI_TestFull_Panel::OnFrame() {
    const SceneObject& button = Button_Close->GetSceneObject();
    const Ref<RectTransform> place = RectTransform::Of(&button.GetTransform());
    const Vector3 world = place->Position(), local = place->LocalPosition();
    const Vector2 anchored = place->AnchoredPosition();
    Text_Desc->SetText(Format(
        "name[{0}]\np[{1},{2},{3}]\nlp[{4},{5},{6}]\nap[{7},{8}]\nsize[{9}]", button.Name(), world.x, world.y, world.z, local.x, local.y,
        local.z, anchored.x, anchored.y, Ref(PanelManager::UICamera())->OrthographicSize()));
}

const Class<UI_TestFull_Panel> UI_TestFull_Panel::s_Class("UI_TestFull_Panel", [](Builder<UI_TestFull_Panel>& c) {
    c.Base<Behaviour>();
    c.Saved("Text_Desc", &UI_TestFull_Panel::Text_Desc);        // the text that shows the position
    c.Saved("Button_Close", &UI_TestFull_Panel::Button_Close);  // the button whose place is shown
    c.Saved("Text_Close", &UI_TestFull_Panel::Text_Close);      // not used
    c.Saved("UI_Camera", &UI_TestFull_Panel::UI_Camera);        // not used
    c.Saved("Text_Change", &UI_TestFull_Panel::Text_Change);    // not used
});
