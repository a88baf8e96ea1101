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

// One action of a dialogue: somebody speaks, comes or goes. Scripts do all that; this tells them when, and takes what they have to say
// to its step.
class DialogueAction final : public Behaviour {
public:
    std::string LuaScriptName;  // whose functions it calls

    void Init(std::shared_ptr<DialogueStep> step, std::shared_ptr<DStepInfo> info);
    void OnStart();
    void OnEnd();  // tells them once, however often it is called
    void OnRelease();

    void DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param = 0);
    // In a later frame. If the action is over by then, nothing happens.
    void DialogueFireEventLater(float delaySeconds, DialogueMgr::eEventType kind, std::int32_t param);
    // The same for any function of the scripts.
    void DelayCallLuaFunction(float delaySeconds, const ScriptFunction& function);

    std::shared_ptr<DStepInfo> GetStepInfo() const;
    std::int32_t DStageID() const;  // 0, as the next ones, for an action that no step has made
    std::int32_t DStepID() const;
    std::int32_t DoNotOperating() const;  // for scripts

    void OnFrame() override;

private:
    static const Class<DialogueAction> s_Class;

    std::shared_ptr<DialogueStep> m_kStep;
    std::shared_ptr<DStepInfo> m_kStepInfo;
    TimerMgr m_kTimerMgr;
    bool m_HasEnded = false;
};
