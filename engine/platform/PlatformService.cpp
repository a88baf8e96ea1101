/*
 * Gives out the services behind PlatformService's static functions and brings their answers back
 * to scene objects. Until ReachAccountsAt is called, Activity is a plain recorder; afterwards it
 * is an AccountService that wraps this same recorder, so both check calls against one list of
 * methods. A reference taken from Activity earlier still leads to the recorder alone.
 */
#include "engine/platform/PlatformService.h"

#include "engine/device/MainThread.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/AccountService.h"
#include "engine/platform/RecordingService.h"
#include "engine/script/ScriptValue.h"

namespace {

// Never destroyed: a call may be under way when the program ends.
AccountService* s_Accounts = nullptr;

RecordingService& RecordedActivity() {
    using enum Json::Kind;
    // A call must match a name here and the kinds of its arguments, else RecordingService::Call
    // throws: PayItem with one text passes, PayItem without arguments doesn't.
    static RecordingService service({
        {"InitSDK", {}},
        {"Login", {}},
        {"Logout", {}},
        {"SwitchAccount", {}},
        {"PayItem", {Text}},
        {"SubmitGameData", {Text}},
        {"ExitGame", {}},
        {"QuitGame", {}},
        {"OnExitGame", {Text}},
        {"ShowToolBar", {Bool}},
        {"CallAnyFunction", {Text, Text}},
        {"GetChannel", {}},
        {"GetVersion", {}},
    });
    return service;
}

}  // namespace

PlatformService& PlatformService::Activity() {
    if (s_Accounts)
        return *s_Accounts;
    return RecordedActivity();
}

void PlatformService::ReachAccountsAt(std::string address) { s_Accounts = new AccountService(RecordedActivity(), std::move(address)); }

bool PlatformService::HasAccounts() { return s_Accounts != nullptr; }

PlatformService& PlatformService::CrashAgent() {
    static RecordingService service;
    return service;
}

PlatformService& PlatformService::Analytics() {
    // The lambda runs once, on first use, so FindAccount has its result before a caller gets the
    // service.
    static RecordingService& service = *[] {
        auto* const made = new RecordingService;
        made->SetResult("FindAccount", "account");  // every player has one
        return made;
    }();
    return service;
}

PlatformService& PlatformService::Push() {
    static RecordingService service;
    return service;
}

void PlatformService::Answer(std::string object, std::string method, std::string text) {
    // The lambda owns its texts, as it runs after Answer has returned. The receiver is looked up
    // only then.
    MainThread::Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
        // The text may hold a login: it stays out of the log.
        if (SceneObject* receiver = SceneObject::Find(object))
            receiver->SendMessage(method, text);
        else
            Log::Warning("No object \"" + object + "\" for the platform's message " + method);
    });
}
