#pragma once

#include "client/story/DialogueMgr.h"
#include "client/story/DialogueStep.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>

// One stage of a dialogue: its steps by their numbers, from 1 on. Each action holds a reference to the stage. So it isn't destroyed
// while one of its functions runs, even if scripts end it there.
class DialogueStage final : public std::enable_shared_from_this<DialogueStage> {
public:
    // Reads the stage with this id from the table, and begins its first step. If there is no such stage, this is only logged. Throws
    // when the stage's list of actions contains something that is no number.
    void Load(std::int32_t id);

    // Ends this stage, upon which the scripts close the screen, and then plays the stage `nextStage` if that isn't 0. If it is 0, and
    // a script has played another stage since this one began to end, the other stage goes on, with its screen.
    void OnExit(std::int32_t nextStage, bool endCallback);
    void DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param);

    bool IsRunning() const { return m_iCurStepID != 0; }
    int GetCurStepActionCount();  // throws when the stage isn't running
    const std::optional<DStageInfo>& GetStageInfo() const { return m_kStageInfo; }

private:
    void OnEnter();
    void GoNextStep(std::int32_t step);
    DialogueStep* CurStep();  // null when there is no step with the current number

    std::optional<DStageInfo> m_kStageInfo;
    std::int32_t m_iCurStepID = 0;  // 0 before the first step and after the end
    std::map<std::int32_t, DialogueStep> StepMap;
    int m_StagesBeforeEnd = 0;  // the manager's StageCount when this stage first began to end; 0 before
};
