#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class SceneObject;
template <class T> class Class;

// A ticker: every three seconds the next of its texts slides in, and the one before slides away. After the last one they begin
// anew.
class UIAutoScrollText final : public Behaviour {
public:
    void AddText(const std::string& text);

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<UIAutoScrollText> s_Class;

    void ShowNextText();
    void StartItemMoves(SceneObject& item);
    void OnArrived(const Ref<SceneObject>& item);
    void SendAwayCurrent();

    Ref<SceneObject> chatText, content, bornPoint, gonePoint;
    std::size_t textIndex = 0;
    TimerMgr tickTimers;
    Ref<SceneObject> currentItem;  // the text in view, from its arrival until it is sent away
    std::vector<std::string> tempText;
};
