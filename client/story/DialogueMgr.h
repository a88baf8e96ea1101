#pragma once

#include "client/config/json/ConfigTable.h"
#include "client/story/DStageInfo.h"
#include "engine/object/Component.h"

#include <cstdint>
#include <memory>
#include <optional>

class DialogueStage;
template <class T> class Class;

// Events that scripts can report to the current stage. Stages don't react to them.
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

// Plays dialogues: one stage at a time, which is a row of the table normal/DialogueBase. Scripts show them, by functions of their global
// table GL_DialogueCtrl: OnStartCallBack(action) is called with each DialogueAction that begins, OnEndCallBack(stageId, stepIndex) when an
// action ends together with its step (stepIndex is the step_index in the action's DStepInfo), and OnCloseUICallBack() when a stage ends,
// even if another one follows at once. Scripts may call all functions of the DialogueMgr there, too.
class DialogueMgr final : public Component {
public:
    // Events that an action reports to its step, with a number.
    enum eEventType : std::int32_t {
        ET_DESTROY,        // the action is over, and the step, too, if this was its last one
        ET_GO_NEXT_STEP,   // the step is over. The number is the step to go to; 0: the next one; below 0: none, but the stage goes on
        ET_CLOSE_STAGE,    // the stage is over. The number is the stage to play next, or 0
        ET_GO_NEXT_STAGE,  // like ET_CLOSE_STAGE, but the next step begins and ends first
        ET_NUM,
    };

    static DialogueMgr* GetInst();

    // Ends the stage that is playing or just beginning, and plays the stage with this id. Does nothing for 0.
    void PlayStage(std::int32_t id);
    // Ends the current stage. A stage whose first step is still beginning isn't the current one yet, and goes on. Without the callback, the
    // scripts aren't told that the stage's actions end.
    void EndStage(bool endCallback);
    void EndStep() { EndStage(true); }
    void OnReset() { EndStage(true); }  // ends the current stage; does nothing while a stage's first step begins
    // Forgets the stage, whose actions stay until something ends them.
    void ClearStage() { m_kCurStage = nullptr; }
    void Clear() { m_kConfigTable.reset(); }  // the table is read anew for the next stage

    void FireEvent(eConditionType condition, std::int32_t param) const;  // has no effect
    int GetCurStepActionCount() const;  // -1: there is no current stage
    // The id of the stage that is playing. Throws MissingReference when there is none, and while a stage's first step begins.
    std::int32_t StageId() const;

    // Returns nullopt when there is no such row. Errors in the table are logged.
    static std::optional<DStageInfo> LoadDialogueCofig(std::int32_t stageId);

    // StageCount returns how many stages have begun so far. IsPlayingSince returns whether a stage plays, and one has begun since
    // StageCount was `count`.
    int StageCount() const { return m_StageCount; }
    bool IsPlayingSince(int count) const { return m_kCurStage && m_StageCount > count; }

private:
    static const Class<DialogueMgr> s_Class;

    static inline Ref<DialogueMgr> m_kInstance;
    static inline std::optional<ConfigTable> m_kConfigTable;

    std::shared_ptr<DialogueStage> m_kCurStage;
    std::shared_ptr<DialogueStage> m_NewStage;  // the stage whose first step is beginning; not m_kCurStage yet
    int m_StageCount = 0;
};
