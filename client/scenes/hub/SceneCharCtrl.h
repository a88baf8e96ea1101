#pragma once

#include "client/scenes/hub/SceneDollBase.h"
#include "engine/math/Vector.h"

class BubbleInfo;

// A scene with characters, over each of whom one bubble can hang: a name, a title, or what the character says.
class SceneCharCtrl : public SceneDollBase {
public:
    Vector3 BubbleUIOffset{0, 2, 0};  // where new bubbles hang, seen from the character's feet

    // Returns the character's bubble, and creates it if there is none. Returns nothing if there is no such character.
    BubbleInfo* GetBubbleInfo(const std::string& dollId);
    void RemoveBubbleInfo(const std::string& dollId);
    // Shows the text in the character's bubble for so many seconds. With 0, the bubble stays until the time of an
    // earlier call is over, or for good. Throws if there is no such character.
    void ShowPlayerQuickChat(const std::string& dollId, const std::string& text, float showSeconds);
    virtual void Clear();  // removes all characters with their bubbles, and all timers

protected:
    void CancelQuickChatTimer(const std::string& dollId);

private:
    static const Class<SceneCharCtrl> s_Class;

    std::map<std::string, Ref<BubbleInfo>> m_BubbleDict;
    std::map<std::string, TimerMgr::Handle> m_QuickChatTimerDict;
};
