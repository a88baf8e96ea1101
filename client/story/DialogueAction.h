#pragma once

#include "client/anim/TimerMgr.h"
#include "client/story/DialogueMgr.h"
#include "client/story/DStepInfo.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <memory>
#include <string>

class DialogueStep;
class ScriptFunction;

// One action of a dialogue: a character speaks, comes or goes. Scripts show the action: their function GL_DialogueCtrl.OnStartCallBack
// gets this component when the action begins. By DialogueFireEvent, they tell the dialogue when to go on.
class DialogueAction final : public Behaviour {
public:
    std::string LuaScriptName;  // the script whose functions are called

    void Init(std::shared_ptr<DialogueStep> step, std::shared_ptr<DStepInfo> info);
    void OnStart();
    void OnEnd();  // tells the scripts once, however often it is called
    void OnRelease();

    void DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param = 0);
    // Passes an event on after a delay, unless the action is over by then.
    void DialogueFireEventLater(float delaySeconds, DialogueMgr::eEventType kind, std::int32_t param);
    // Calls a function after a delay, unless the action is over by then.
    void DelayCallLuaFunction(float delaySeconds, const ScriptFunction& function);

    std::shared_ptr<DStepInfo> GetStepInfo() const;  // returns nothing for an action that doesn't belong to a step
    std::int32_t DStageID() const;                   // 0 for an action that doesn't belong to a step
    std::int32_t DStepID() const;                    // the last two digits of step_index; 0 for an action that doesn't belong to a step
    std::int32_t DoNotOperating() const;             // always 0: the table of dialogues has no column for it

    void OnFrame() override;

private:
    static const Class<DialogueAction> s_Class;

    std::shared_ptr<DialogueStep> m_kStep;
    std::shared_ptr<DStepInfo> m_kStepInfo;
    TimerMgr m_kTimerMgr;
    bool m_HasEnded = false;
};
