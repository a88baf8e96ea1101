/*
 * Starts and ends dialogue stages, and reads their rows from a table that is parsed once and kept
 * until Clear. PlayStage ends what is playing, then lets a new stage load itself. When the stage
 * is over, it calls back ClearStage, or PlayStage for the one that follows. Scripts can call in
 * during all this, so m_kCurStage is looked at again after calls that may reach them.
 */
#include "client/story/DialogueMgr.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/MyComponentCtrl.h"
#include "client/story/DialogueStage.h"
#include "engine/base/Restore.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"

DialogueMgr* DialogueMgr::GetInst() {
    if (!m_kInstance)
        m_kInstance = MyComponentCtrl::Attach<DialogueMgr>("_DialogueMgr", true, nullptr, false, true);
    return m_kInstance.Get();
}

// Scripts are called when a stage ends or begins, and may play another one there: see DialogueStage::OnExit. A stage becomes the
// current one only once its first step has begun.
void DialogueMgr::PlayStage(std::int32_t id) {
    if (id == 0)
        return;
    if (const auto beginning = m_NewStage; beginning && beginning->IsRunning())
        beginning->OnExit(0, true);
    else
        EndStage(true);
    if (m_kCurStage)
        return;  // a script that was told of the end has played another stage

    // Raised before loading, so a stage that ends while it loads already finds at least 1. In
    // m_StagesBeforeEnd, 0 can therefore mean that the end hasn't begun.
    ++m_StageCount;
    const auto stage = std::make_shared<DialogueStage>();
    {
        const Restore beginning(m_NewStage, stage);
        stage->Load(id);
    }
    // If a script played stage 8 while stage 7 was beginning, 7 has ended and 8 is the current one
    // by now. It must not be replaced by 7.
    if (!m_kCurStage)
        m_kCurStage = stage;
}

void DialogueMgr::EndStage(bool endCallback) {
    // OnExit may clear m_kCurStage. The copy keeps the stage alive, and tells below whether a
    // script has put another stage there, which has to stay.
    const auto stage = m_kCurStage;
    if (!stage)
        return;
    stage->OnExit(0, endCallback);
    if (m_kCurStage == stage)
        m_kCurStage = nullptr;
}

void DialogueMgr::FireEvent(eConditionType condition, std::int32_t) const {
    if (m_kCurStage && (condition <= CT_NONE || condition >= CT_COUNT))
        Log::Error("[Dialogue]Stage event out of range!");
}

int DialogueMgr::GetCurStepActionCount() const {
    const auto stage = m_kCurStage;
    return stage ? stage->GetCurStepActionCount() : -1;
}

std::int32_t DialogueMgr::StageId() const {
    if (!m_kCurStage || !m_kCurStage->GetStageInfo())
        throw MissingReference("no dialogue is playing");
    return m_kCurStage->GetStageInfo()->StageID;
}

std::optional<DStageInfo> DialogueMgr::LoadDialogueCofig(std::int32_t stageId) try {
    // A failed read leaves the table empty, so the next call tries again. Exceptions end in the
    // handler below, and look like a missing row to the caller.
    if (!m_kConfigTable) {
        const auto text = ResourceManager::LoadMultiVersionConfigBytes("normal/DialogueBase");
        if (text && !text->empty())
            m_kConfigTable = JsonManager::Parse2Table(*text);
    }
    const ConfigRow* const row = m_kConfigTable ? m_kConfigTable->UseRow(stageId) : nullptr;
    if (!row)
        return std::nullopt;
    return DStageInfo{.StageID = row->GetInt("id"), .DStepInfoObjList = row->GetList("step_index")};
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return std::nullopt;
}

static const Class<DialogueMgr::eEventType> s_EventType("DialogueMgr.eEventType");
static const Class<eConditionType> s_ConditionType("eConditionType");
static const Class<eDSActionType> s_ActionType("eDSActionType");

const Class<DialogueMgr> DialogueMgr::s_Class("DialogueMgr", [](Builder<DialogueMgr>& c) {
    c.Base<Component>();
    c.Function("PlayStage", &DialogueMgr::PlayStage);
    c.Function("OnReset", &DialogueMgr::OnReset);
    c.Function("ClearStage", &DialogueMgr::ClearStage);
    c.Function("Clear", &DialogueMgr::Clear);
    c.Function("FireEvent", &DialogueMgr::FireEvent);
    c.Function("GetCurStepActionCount", &DialogueMgr::GetCurStepActionCount);
    c.Property("StageId", &DialogueMgr::StageId);
});
