#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Button;
class Text;
template <class T> class Class;

// The panel "UI_LoginQueue_Panel": shows a player's place in the queue for a game server, and a button that gives it up.
class UI_LoginQueue_Panel_Update final : public Behaviour {
public:
    // From now on, the button calls only this function; without one, it closes the panel.
    void ShowContent(const std::string& text, const Callback<void(SceneObject* button)>& onClick);
    void UpdateContent(const std::string& text);
    void CloseUI();

    void ButtonClick() {}  // does nothing: it is only there for layouts that bind it

private:
    static const Class<UI_LoginQueue_Panel_Update> s_Class;

    Ref<Text> m_TextContent, m_TextBtn;
    Ref<Button> m_Btn;  // gives up the place in the queue
};
