#pragma once

#include "client/config/json/ConfigTable.h"
#include "client/story/DStageInfo.h"
#include "engine/object/Component.h"

#include <cstdint>
#include <memory>
#include <optional>

class DialogueStage;
template <class T> class Class;

// What scripts may tell a stage of.
enum eConditionType : std::int32_t {
    CT_NONE,
    CT_BATTLE_BEGIN,
    CT_BATTLE_END,
    CT_BATTLE_NUM,
    CT_BATTLE_END_RETURN_TOWN,
    CT_COUNT,
};

// What an action may do. Only scripts care.
enum eDSActionType : std::int32_t { AT_NONE, AT_ENTRANCE, AT_DEPARTURE, AT_DIALOGUE, AT_ANIMATION, AT_NUM };

// Tells stories: plays one stage at a time, which is a row of the table normal/DialogueBase. What is seen and heard of it is the
// work of the scripts' GL_DialogueCtrl. All of its functions may be called from within what they call.
class DialogueMgr final : public Component {
public:
    // What an action tells its step, with a number.
    enum eEventType : std::int32_t {
        ET_DESTROY,        // the action alone is over
        ET_GO_NEXT_STEP,   // the step to go to, 0: the next one, below 0: none, though this one is over
        ET_CLOSE_STAGE,    // the stage to play then, or 0
        ET_GO_NEXT_STAGE,  // the same, but first the next step begins and ends
        ET_NUM,
    };

    static DialogueMgr* GetInst();

    // Ends the one that plays. 0: nothing happens.
    void PlayStage(std::int32_t id);
    // Without the callback, its actions go without a word to the scripts.
    void EndStage(bool endCallback);
    void EndStep() { EndStage(true); }
    void OnReset() { EndStage(true); }  // ends the stage
    // Forgets the stage, whose actions stay until something ends them.
    void ClearStage() { m_kCurStage = nullptr; }
    void Clear() { m_kConfigTable.reset(); }  // the table is read anew for the next stage

    void FireEvent(eConditionType condition, std::int32_t param) const;
    int GetCurStepActionCount() const;  // -1: no stage plays
    std::int32_t StageId() const;

    // None, with a line in the log, where there is no such row.
    static std::optional<DStageInfo> LoadDialogueCofig(std::int32_t stageId);

    // How many stages have begun so far, and whether one that came after the first `count` of them plays.
    int StageCount() const { return m_StageCount; }
    bool IsPlayingSince(int count) const { return m_kCurStage && m_StageCount > count; }

private:
    static const Class<DialogueMgr> s_Class;

    static inline Ref<DialogueMgr> m_kInstance;
    static inline std::optional<ConfigTable> m_kConfigTable;

    std::shared_ptr<DialogueStage> m_kCurStage;
    std::shared_ptr<DialogueStage> m_NewStage;  // while its first step begins: nobody sees it yet
    int m_StageCount = 0;
};
