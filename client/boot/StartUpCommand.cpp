/*
 * Creates the managers from one table when the start command is executed: each row's name and type
 * go to AppFacade, from top to bottom. The name is the key for later lookups and needn't match the
 * class: "TimeManager" is a TimerManager.
 */
#include "client/boot/StartUpCommand.h"

#include "client/anim/TimerManager.h"
#include "client/assets/ResourceManager.h"
#include "client/audio/AudioManager.h"
#include "client/boot/DownloadManager.h"
#include "client/boot/GameManager.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/framework/AppFacade.h"
#include "client/framework/ThreadManager.h"
#include "client/framework/messages/AppView.h"
#include "client/login/LoginManager.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/scripting/LuaManager.h"
#include "client/sdk/SDKPushVexo.h"
#include "client/ui/gestures/InputManager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/object/Class.h"

namespace {

// Type is a function, not a reference to the finished ClassInfo. The table can thus be constexpr,
// and the class data is fetched when Execute runs.
struct Row {
    const char* Name;
    const ClassInfo& (*Type)();
};

// In the order of creation: a manager's OnCreated may look for the managers above it.
constexpr Row Managers[] = {
    {"LoginManager", Class<LoginManager>::Info},
    {"LuaManager", Class<LuaManager>::Info},
    {"SceneScheduler", Class<SceneSchedulerNative>::Info},
    {"BundleManager", Class<BundleLoadManager>::Info},
    {"PanelManager", Class<PanelManager>::Info},
    {"TimeManager", Class<TimerManager>::Info},
    {"ResourceManager", Class<ResourceManager>::Info},
    {"ThreadManager", Class<ThreadManager>::Info},
    {"GameManager", Class<GameManager>::Info},
    {"UserInput", Class<InputManager>::Info},
    {"AudioMgr", Class<AudioManager>::Info},
    {"PushMgr", Class<SDKPushVexo>::Info},
    {"DownloadManager", Class<DownloadManager>::Info},
};

}  // namespace

void StartUpCommand::Execute(const IMessage&) {
    // Without a "GlobalGenerator" in the scene only the AppView is left out; the managers are
    // still created.
    if (SceneObject* const generator = SceneObject::Find("GlobalGenerator"))
        generator->AddComponent<AppView>();
    for (const Row& row : Managers)
        AppFacade::Instance().AddManager(row.Name, row.Type());
}
