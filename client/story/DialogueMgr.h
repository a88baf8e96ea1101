#pragma once

#include "client/config/json/ConfigTable.h"
#include "client/story/DStageInfo.h"
#include "engine/object/Component.h"

#include <cstdint>
#include <memory>
#include <optional>

class DialogueStage;
template <class T> class Class;

// Events that scripts can report to a stage.
enum eConditionType : std::int32_t {
    CT_NONE,
    CT_BATTLE_BEGIN,
    CT_BATTLE_END,
    CT_BATTLE_NUM,
    CT_BATTLE_END_RETURN_TOWN,
    CT_COUNT,
};

// Kinds of actions, which only scripts use.
enum eDSActionType : std::int32_t { AT_NONE, AT_ENTRANCE, AT_DEPARTURE, AT_DIALOGUE, AT_ANIMATION, AT_NUM };

// Plays dialogues: one stage at a time, which is a row of the table normal/DialogueBase. The scripts' GL_DialogueCtrl shows them.
// Scripts may call all functions from their callbacks, too.
class DialogueMgr final : public Component {
public:
    // Events that an action reports to its step, with a number.
    enum eEventType : std::int32_t {
        ET_DESTROY,        // only the action is over
        ET_GO_NEXT_STEP,   // the step is over. The number is the step to go to; 0: the next one; below 0: none
        ET_CLOSE_STAGE,    // the stage is over. The number is the stage to play next, or 0
        ET_GO_NEXT_STAGE,  // like ET_CLOSE_STAGE, but the next step begins and ends first
        ET_NUM,
    };

    static DialogueMgr* GetInst();

    // Ends the present stage and plays this one. Does nothing for 0.
    void PlayStage(std::int32_t id);
    // Without the callback, the scripts aren't told that its actions end.
    void EndStage(bool endCallback);
    void EndStep() { EndStage(true); }
    void OnReset() { EndStage(true); }  // ends the stage
    // Forgets the stage, whose actions stay until something ends them.
    void ClearStage() { m_kCurStage = nullptr; }
    void Clear() { m_kConfigTable.reset(); }  // the table is read anew for the next stage

    void FireEvent(eConditionType condition, std::int32_t param) const;
    int GetCurStepActionCount() const;  // -1: no stage plays
    std::int32_t StageId() const;

    // Returns nullopt when there is no such row. Errors in the table are logged.
    static std::optional<DStageInfo> LoadDialogueCofig(std::int32_t stageId);

    // How many stages have begun so far, and whether one that came after the first `count` of them plays.
    int StageCount() const { return m_StageCount; }
    bool IsPlayingSince(int count) const { return m_kCurStage && m_StageCount > count; }

private:
    static const Class<DialogueMgr> s_Class;

    static inline Ref<DialogueMgr> m_kInstance;
    static inline std::optional<ConfigTable> m_kConfigTable;

    std::shared_ptr<DialogueStage> m_kCurStage;
    std::shared_ptr<DialogueStage> m_NewStage;  // the stage whose first step is beginning; it becomes m_kCurStage afterwards
    int m_StageCount = 0;
};
