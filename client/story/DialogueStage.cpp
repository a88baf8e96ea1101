/*
 * Runs one stage: Load sorts the actions of a table row into steps, and begins step 1. Events from
 * a step then lead to another step or end the stage. Scripts run inside these functions and may
 * call back into the same stage, so its state is set before such calls or checked after them.
 */
#include "client/story/DialogueStage.h"

#include "client/scripting/Util.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

void DialogueStage::Load(std::int32_t id) {
    m_kStageInfo = DialogueMgr::LoadDialogueCofig(id);
    if (!m_kStageInfo || !m_kStageInfo->DStepInfoObjList)
        return Log::Error(Format("LoadDialogueCofig Error, _iIndex : {0}", id));
    for (const Json& value : *m_kStageInfo->DStepInfoObjList) {
        // 101 and 201 both give step 1, and 102 gives step 2. The actions of a step keep the order
        // of the list, since try_emplace returns a step that exists already.
        const std::int32_t index = ToInt32(value), step = index % 100;
        if (step > 0)  // a stage begins with step 1, and no event can lead to step 0
            StepMap.try_emplace(step, *this).first->second.SetDialogueStepInfo({m_kStageInfo->StageID, index, step});
    }
    OnEnter();
}

void DialogueStage::OnEnter() {
    m_iCurStepID = 1;
    if (DialogueStep* const step = CurStep())
        step->OnEnter();
    else
        OnExit(0, true);
}

// Scripts that are called at the end of a step may have moved this stage on, or ended it.
void DialogueStage::GoNextStep(std::int32_t step) {
    if (m_iCurStepID == 0)
        return OnExit(0, true);
    if (m_StagesBeforeEnd != 0)
        return;  // it is about to end
    const std::int32_t target = step != 0 ? step : m_iCurStepID + 1;
    DialogueStep* const last = CurStep();
    // The number changes before the old step ends, so scripts called then find the new step as the
    // current one. If they move the stage on, the number differs from `target` below, and the step
    // isn't begun here.
    m_iCurStepID = target;
    const bool isEnd = !CurStep();
    if (isEnd && step != 0)
        Log::Warning(Format("[Dialogue]Story {0} ends: it has no step {1}.", m_kStageInfo->StageID, step));
    if (isEnd)
        OnExit(0, true);  // so that scripts close the screen before they hear that the last step's actions end
    if (last)
        last->OnExit(-1, true);
    if (!isEnd && m_iCurStepID == target)
        CurStep()->OnEnter();
}

void DialogueStage::OnExit(std::int32_t nextStage, bool endCallback) {
    DialogueMgr* const manager = DialogueMgr::GetInst();
    // OnExit can be entered again while it runs, so only the first call notes the count. Say it is
    // 3: if a script now plays another stage, it becomes 4, and this stage leaves the screen to
    // the other.
    if (m_StagesBeforeEnd == 0)
        m_StagesBeforeEnd = manager->StageCount();
    if (DialogueStep* const step = CurStep())
        step->OnExit(-1, endCallback);
    m_iCurStepID = 0;
    // PlayStage ends the current stage first. If that is still this one, OnExit runs once more
    // with 0 and closes the screen.
    if (nextStage != 0)
        return manager->PlayStage(nextStage);
    if (manager->IsPlayingSince(m_StagesBeforeEnd))
        return;
    manager->ClearStage();
    Util::CallMethod(DialogueStep::LuaActionBaseName, "OnCloseUICallBack");
}

void DialogueStage::DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param) {
    if (kind == DialogueMgr::ET_GO_NEXT_STEP)
        GoNextStep(param);
    else if (kind == DialogueMgr::ET_CLOSE_STAGE || kind == DialogueMgr::ET_GO_NEXT_STAGE)
        OnExit(param, true);
}

int DialogueStage::GetCurStepActionCount() {
    if (const DialogueStep* const step = CurStep())
        return step->GetCurStepActionCount();
    throw KeyError("the dialogue is in no step");
}

DialogueStep* DialogueStage::CurStep() {
    const auto found = StepMap.find(m_iCurStepID);
    return found != StepMap.end() ? &found->second : nullptr;
}
