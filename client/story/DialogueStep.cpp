/*
 * Makes the actions of a step as scene objects under a common root, starts them and ends them. An
 * action's events arrive in DialogueFireEvent or OnRemove. The step ends its actions as needed,
 * and the stage then chooses what comes next. m_kActionList holds the actions that are still going
 * on, and OnEnter and OnExit take an empty list to mean that the step isn't running.
 */
#include "client/story/DialogueStep.h"

#include "client/story/DialogueAction.h"
#include "client/story/DialogueStage.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

SceneObject& DialogueStep::GetRoot() {
    static constexpr const char* Name = "DialogueActionRoot";
    static Ref<SceneObject> root;
    if (!root)
        root = SceneObject::Find(Name);
    if (!root) {
        root = SceneObject::Create(Name);
        root->KeepAcrossLoads();
    }
    return *root;
}

void DialogueStep::AddAction(const std::shared_ptr<DStepInfo>& info) {
    SceneObject* const object = SceneObject::Create(std::string(LuaActionBaseName));
    object->SetParent(&GetRoot());
    auto* const action = object->AddComponent<DialogueAction>();
    // A pointer to the step that keeps the whole stage alive.
    action->Init({m_Stage.shared_from_this(), this}, info);
    action->LuaScriptName = LuaActionBaseName;
    m_kActionList.emplace_back(action);
}

void DialogueStep::OnEnter() {
    if (!m_kActionList.empty())
        return;  // a script that was told of the previous step's end has begun this step already
    for (const auto& info : m_kStepInfoList)
        AddAction(info);
    // Some actions end at once, or end others.
    for (const auto actions = m_kActionList; const Ref<DialogueAction>& action : actions)
        if (action && std::ranges::find(m_kActionList, action) != m_kActionList.end())
            action->OnStart();
}

void DialogueStep::OnExit(std::int32_t nextStep, bool endCallback) {
    if (m_kActionList.empty())
        return;
    // A stage that goes on calls this function again with -1 before it begins the next step. One
    // that is about to end ignores the event, and the loop below ends the actions.
    if (nextStep >= 0)
        m_Stage.DialogueFireEvent(DialogueMgr::ET_GO_NEXT_STEP, nextStep);
    // Scripts called by OnEnd may end this step themselves, which shrinks the list and destroys
    // the action. So the loop takes the first entry anew each time, and checks the action again
    // before the release.
    while (!m_kActionList.empty()) {
        const Ref<DialogueAction> action = m_kActionList.front();
        if (action && endCallback)
            action->OnEnd();
        if (action)
            action->OnRelease();
        std::erase(m_kActionList, action);
    }
}

void DialogueStep::OnRemove(DialogueAction& action) {
    if (std::erase(m_kActionList, Ref(&action)) == 0)
        Log::Error("[Dialogue]Remove failed!");
    action.OnRelease();
    if (m_kActionList.empty())
        m_Stage.DialogueFireEvent(DialogueMgr::ET_GO_NEXT_STEP, 0);
}

void DialogueStep::DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param) {
    switch (kind) {
    // OnExit has told the stage already. Sending the event again below would move the stage on
    // twice.
    case DialogueMgr::ET_GO_NEXT_STEP: return OnExit(param, true);
    case DialogueMgr::ET_CLOSE_STAGE: OnExit(-1, true); break;
    case DialogueMgr::ET_GO_NEXT_STAGE: OnExit(0, true); break;
    default: return;
    }
    m_Stage.DialogueFireEvent(kind, param);
}
