#pragma once

#include "client/story/DialogueMgr.h"
#include "client/story/DStepInfo.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class DialogueAction;
class DialogueStage;
class SceneObject;

// One step of a stage. Its actions are made when it begins, and destroyed when it ends. It may begin any number of times.
class DialogueStep {
public:
    // The script that shows the actions. The objects of the actions have this name, too.
    static constexpr std::string_view LuaActionBaseName = "GL_DialogueCtrl";

    explicit DialogueStep(DialogueStage& stage) : m_Stage(stage) {}

    void SetDialogueStepInfo(const DStepInfo& info) { m_kStepInfoList.push_back(std::make_shared<DStepInfo>(info)); }
    void OnEnter();
    // Ends all actions of this step. Then the stage begins the step `nextStep`; 0: the step after this one, below 0: none.
    void OnExit(std::int32_t nextStep, bool endCallback);
    void OnRemove(DialogueAction& action);  // destroys this action. After the last one, the stage goes to the next step
    void DialogueFireEvent(DialogueMgr::eEventType kind, std::int32_t param);

    int GetCurStepActionCount() const { return static_cast<int>(m_kActionList.size()); }
    DialogueStage& GetStage() const { return m_Stage; }

private:
    static SceneObject& GetRoot();
    void AddAction(const std::shared_ptr<DStepInfo>& info);

    DialogueStage& m_Stage;  // owns this step
    std::vector<std::shared_ptr<DStepInfo>> m_kStepInfoList;
    std::vector<Ref<DialogueAction>> m_kActionList;
};
