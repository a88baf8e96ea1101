#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <string>

class Animation;
class Button;
class Image;
class Text;

// What a notification bar (UI_MessageInfo_Update) does when its clip has ended.
enum class CompleteEventTypeEnum : int { None = 0, Hide = 1, Destory = 2 };

// A notification bar: shows a message while its clip plays. Then it does what m_CompleteType says, and calls the function of
// SetCompleteFunc. With CompleteEventTypeEnum.None, it stays and calls the function in each frame. All of its parts are optional,
// but without m_ani, the message stays until FinishEvent is called.
class UI_MessageInfo_Update final : public Behaviour {
public:
    void SetMessageInfoText(const std::string& text);
    // Sets the icon's picture. The kind is a UIConfigTypeEnum; an id below 1 hides the icon.
    void SetMessageInfoIcon(int kind, int id) { SetIcon(m_ImageIcon, kind, id); }
    void SetMessageTaskIcon(int kind, int id) { SetIcon(m_ImageTask, kind, id); }
    void SetMessageHeadIcon(int id);
    void SetMessageButton(int, const ScriptFunction&) {}  // has no effect; kept for scripts that call it
    void SetCompleteFunc(const ScriptFunction& function) { m_CompleteFunc = function; }
    void FinishEvent();

    void OnCreated() override;
    void OnFrame() override;

private:
    static const Class<UI_MessageInfo_Update> s_Class;

    static void SetIcon(const Ref<Image>& icon, int kind, int id);

    Ref<Image> m_Image_BG;
    Ref<Text> m_Text;
    Ref<Animation> m_ani;
    Ref<Image> m_ImageIcon, m_ImageTask, m_ImageHead;
    Ref<Button> m_Button;
    CompleteEventTypeEnum m_CompleteType = CompleteEventTypeEnum::None;
    ScriptFunction m_CompleteFunc;
};
