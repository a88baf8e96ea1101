#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Button;
class Text;
template <class T> class Class;

// The panel of LoginQueueMgr: a text, and the button that gives the place in the queue up.
class UI_LoginQueue_Panel_Update final : public Behaviour {
public:
    // The button does this from now on, and nothing else. Without a function it closes the panel.
    void ShowContent(const std::string& text, const Callback<void(SceneObject* button)>& onClick);
    void UpdateContent(const std::string& text);
    void CloseUI();

    void ButtonClick() {}  // for layouts that bind it; the button does what ShowContent got

private:
    static const Class<UI_LoginQueue_Panel_Update> s_Class;

    Ref<Text> m_TextContent, m_TextBtn;
    Ref<Button> m_Btn;
};
