/*
 * Connects one action of a dialogue step with the script that shows it. The step calls Init, then
 * OnStart, and at last OnRelease, with OnEnd before it when the whole step ends. In between, the
 * script reports events, which go to the step at once or after a timer. OnFrame drives these
 * timers, and OnRelease clears them before it destroys the object.
 */
#include "client/story/DialogueAction.h"

#include "client/scripting/Util.h"
#include "client/story/DialogueStage.h"
#include "client/story/DialogueStep.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"

#include <utility>

void DialogueAction::Init(std::shared_ptr<DialogueStep> step, std::shared_ptr<DStepInfo> info) {
    m_kStep = std::move(step);
    m_kStepInfo = std::move(info);
}

void DialogueAction::OnStart() { Util::CallMethod(LuaScriptName, "OnStartCallBack", this); }

void DialogueAction::OnEnd() {
    // The flag is set before the script is called. If the script ends the stage from there, the
    // step reaches this action again, and nothing is reported twice.
    if (!std::exchange(m_HasEnded, true))
        Util::CallMethod(LuaScriptName, "OnEndCallBack", DStageID(), m_kStepInfo->step_index);
}

void DialogueAction::OnRelease() {
    m_kTimerMgr.Clear();
    Destroy(&GetSceneObject());
}

void DialogueAction::DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param) {
    // The copy keeps the step and its stage alive while they handle the event, although this
    // action, with its own m_kStep, may be destroyed meanwhile.
    const auto step = m_kStep;
    if (!step)
        return;
    if (kind == DialogueMgr::ET_DESTROY)
        step->OnRemove(*this);
    else
        step->DialogueFireEvent(kind, param);
}

void DialogueAction::DialogueFireEventLater(float delaySeconds, DialogueMgr::eEventType kind, std::int32_t param) {
    m_kTimerMgr.Wait(delaySeconds, {this, [this, kind, param] { DialogueFireEvent(kind, param); }});
}

void DialogueAction::DelayCallLuaFunction(float delaySeconds, const ScriptFunction& function) {
    if (function)
        Tween::CallLater(delaySeconds, {this, [function] { function(); }});
}

std::shared_ptr<DStepInfo> DialogueAction::GetStepInfo() const {
    if (!m_kStepInfo)
        Log::Error("True");
    return m_kStepInfo;
}

// An action with a step has a stage info, too: Load makes steps only from a row that it has found.
std::int32_t DialogueAction::DStageID() const { return m_kStep ? m_kStep->GetStage().GetStageInfo()->StageID : 0; }
std::int32_t DialogueAction::DStepID() const { return m_kStepInfo ? m_kStepInfo->step_id : 0; }
std::int32_t DialogueAction::DoNotOperating() const { return m_kStep ? m_kStep->GetStage().GetStageInfo()->DoNotOperating : 0; }

void DialogueAction::OnFrame() { m_kTimerMgr.OnUpdate(Clock::DeltaTime()); }

const Class<DialogueAction> DialogueAction::s_Class("DialogueAction", [](Builder<DialogueAction>& c) {
    c.Base<Behaviour>();
    c.Function("GetStepInfo", &DialogueAction::GetStepInfo);
    c.Function("DialogueFireEvent", &DialogueAction::DialogueFireEvent, Defaults(0));
    c.Function("DialogueFireEvent", &DialogueAction::DialogueFireEventLater);
    c.OneErrorText("DialogueFireEvent");
    c.Function("DelayCallLuaFunction", &DialogueAction::DelayCallLuaFunction);
    c.Property("DStageID", &DialogueAction::DStageID);
    c.Property("DStepID", &DialogueAction::DStepID);
    c.Property("DoNotOperating", &DialogueAction::DoNotOperating);
});
