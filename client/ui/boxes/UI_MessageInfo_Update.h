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
    void SetMessageInfoText(const std::string& text);  // shows this message, and plays the clip from its beginning
    // Sets the icon's picture. The kind is a UIConfigTypeEnum; an id below 1 hides the icon.
    void SetMessageInfoIcon(int kind, int id) { SetIcon(m_ImageIcon, kind, id); }
    // Sets the picture of m_ImageTask. The kind is a UIConfigTypeEnum; an id below 1 hides the image.
    void SetMessageTaskIcon(int kind, int id) { SetIcon(m_ImageTask, kind, id); }
    // Sets the picture of m_ImageHead, out of UIConfigTypeEnum.Icon; an id below 1 hides the image.
    void SetMessageHeadIcon(int id);
    void SetMessageButton(int, const ScriptFunction&) {}  // has no effect; kept for scripts that call it
    // Sets the function that is called when the message is over.
    void SetCompleteFunc(const ScriptFunction& function) { m_CompleteFunc = function; }
    void FinishEvent();  // ends the message now

    void OnCreated() override;
    void OnFrame() override;

private:
    static const Class<UI_MessageInfo_Update> s_Class;

    static void SetIcon(const Ref<Image>& icon, int kind, int id);

    Ref<Image> m_Image_BG;  // gets the local position 0 for each message
    Ref<Text> m_Text;
    Ref<Animation> m_ani;  // the message stays as long as its clip plays
    Ref<Image> m_ImageIcon, m_ImageTask, m_ImageHead;
    Ref<Button> m_Button;  // has no effect
    CompleteEventTypeEnum m_CompleteType = CompleteEventTypeEnum::None;
    ScriptFunction m_CompleteFunc;
};
