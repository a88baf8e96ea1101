#pragma once

#include "client/story/DialogueMgr.h"
#include "client/story/DialogueStep.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>

// One stage of a dialogue: its steps by their numbers, from 1 on. Actions keep it until they go, whoever else has forgotten it; so
// it is there as long as anybody is in one of its functions.
class DialogueStage final : public std::enable_shared_from_this<DialogueStage> {
public:
    // Reads it from the table, and begins its first step. Throws when the table has something that is no number.
    void Load(std::int32_t id);

    // Ends it, and plays another one; 0: the scripts close what is open. Unless a script has played one since this one's end began:
    // that one goes on, with its screen.
    void OnExit(std::int32_t nextStage, bool endCallback);
    void DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param);

    bool IsRunning() const { return m_iCurStepID != 0; }
    int GetCurStepActionCount();  // throws when it doesn't run
    const std::optional<DStageInfo>& GetStageInfo() const { return m_kStageInfo; }

private:
    void OnEnter();
    void GoNextStep(std::int32_t step);
    DialogueStep* CurStep();  // none: there is no step of this number

    std::optional<DStageInfo> m_kStageInfo;
    std::int32_t m_iCurStepID = 0;  // 0: not yet, or no more
    std::map<std::int32_t, DialogueStep> StepMap;
    int m_StagesBeforeEnd = 0;  // how many had begun, itself included, when it first began to end
};
