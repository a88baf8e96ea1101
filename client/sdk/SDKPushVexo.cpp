/*
 * Hands the game's notification requests to the platform, after giving it the application's push
 * account from a config table. At start, a routine waits for the resources and then does this
 * set-up; a request that comes earlier triggers it itself. Set-up and requests both go through
 * CallJava, which drops them in the editor, without an account or without a platform class name.
 * In the other direction, the platform's callback passes the device's token to the scripts.
 */
#include "client/sdk/SDKPushVexo.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "client/scripting/Util.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/platform/PlatformService.h"
#include "engine/script/ScriptState.h"

namespace {

std::string LogFile() { return Folders::Persistent() + "/push_log.txt"; }

// Tries a whole number first, because a double has only 53 significant bits: 9007199254740993
// would become 9007199254740992. Only a text that ParseInteger refuses is read as a double.
std::int64_t ParseAppId(std::string_view text) {
    if (const auto id = ParseInteger(text))
        return *id;
    const auto number = ParseNumber(text);
    // The comparison is negated so that NaN is refused too. Casting a double of 2^63 or more to
    // int64 would be undefined. Fractions are cut off: 12.9 becomes 12.
    if (!number || !(std::abs(*number) < 0x1p63))
        throw FormatError("\"" + std::string(text) + "\" is no id of an application.");
    return static_cast<std::int64_t>(*number);
}

// Returns the arguments of WenkPushSetup, or nullopt when there is no table, or no row for this application.
std::optional<std::vector<Json>> ReadPushAccount() {
    const auto table = ResourceManager::LoadMultiVersionConfigBytes("normal/VexoPushChannel");
    if (!table)
        return std::nullopt;
    for (const ConfigRow& row : JsonManager::ParseConfigRows(*table)) {
        // A row without a package_name compares unequal and is skipped. The first row that matches
        // decides.
        if (row.Get<std::string_view>("package_name") != Device::Profile().ApplicationId)
            continue;
        // A missing column becomes JSON's null, so that the arguments after it keep their places.
        const auto textIn = [&row](std::string_view column) {
            const auto text = row.Get<std::string>(column);
            return text ? Json(*text) : Json();
        };
        return std::vector<Json>{ParseAppId(row.Get<std::string_view>("vexo_app_id").value_or("0")), textIn("vexo_app_key"),
                                 textIn("vexo_channel_id"), textIn("vexo_channel_key")};
    }
    return std::nullopt;
}

}  // namespace

// --- Registration ---

void SDKPushVexo::OnStarted() {
    Files::Delete(LogFile());
    StartRoutine(SetUpWhenLoaded());
}

// Waits for the packs, which contain the table with the push account: while the servers are closed, the client starts without packs.
Routine SDKPushVexo::SetUpWhenLoaded() {
    const auto isLoaded = [] { return ResourceManager::GetInst()->ResourceLoadOk(); };
    if (!isLoaded())
        co_await Until(isLoaded);
    EnsureSetup();
}

void SDKPushVexo::EnsureSetup() {
    // Set before the account is read, because CallJava below calls EnsureSetup again: that inner
    // call returns here instead of recursing without end. It also limits the set-up to one
    // attempt.
    if (std::exchange(setupTried, true))
        return;
    if (const auto account = ReadPushAccount())
        return CallJava("WenkPushSetup", *account);
    pushDisabled = true;
    Log::Info("vexo push not register,no config");
}

void SDKPushVexo::CallbackVexo_SUC(const std::string& token) {
    ScriptState* const scripts = ScriptState::Current();
    // The token isn't stored here, so without a script state it is dropped.
    if (Device::Profile().IsEditor || !scripts)
        return;
    Log::Info("The push service has registered this device.");  // without the token: whoever knows it can send to the device
    Util::CallMethod("MessagePush", "RequestSubmitTokenAndPhone", scripts->Find("MessagePush"), token, 1);
}

// --- Requests ---

void SDKPushVexo::CallJava(std::string_view method, const std::vector<Json>& arguments) {
    if (pushDisabled || Device::Profile().IsEditor)
        return;
    // May find that there is no account and set pushDisabled, hence the second check.
    EnsureSetup();
    if (pushDisabled)
        return Log::Info("vexo push not register,no ajo");
    // WenkPushSetup passes through here too and isn't repeated, so PushJavaClassName has to be set
    // before the first set-up.
    if (PushJavaClassName.empty()) {
        Log::Info("vexo push not register,no activity");
        return Log::Info("vexo push not register,no ajo");
    }
    PlatformService::Push().Call(method, arguments);
}

void SDKPushVexo::ShowNotifyDelay(int uid, std::int64_t second, int accept_from, int accept_to, const std::string& title,
                                  const std::string& content) {
    CallJava("ShowNotifyDelay", {uid, second, accept_from, accept_to, title, content});
    // Written even if CallJava has dropped the request, so an entry doesn't prove that the
    // platform got it.
    WriteFileLog(Format("++Add one:uid:{0},second:{1},accept_from:{2}, accept_to{3}, title:{4}, content:{5}", uid, second, accept_from,
                        accept_to, title, content));
}

void SDKPushVexo::ShowNotifyWhenRepeat(int, const std::string& text, std::int64_t valueA, std::int64_t valueB) {
    CallJava("ShowNotifyWhenRepeat", {text, valueA, valueB});
}

void SDKPushVexo::CancelNotify(int uid) {
    CallJava("CancelNotify", {uid});
    WriteFileLog(Format("--Remove one:uid:{0}", uid));
}

void SDKPushVexo::TogglePushSets(int setId, bool enabled) { CallJava("TogglePushSets", {setId, enabled}); }
void SDKPushVexo::ToggleOnBootUpAuto() { CallJava("ToggleOnBootUpAuto", {}); }

// The try block covers the whole body, but only a FileError is caught; other exceptions reach the
// caller.
void SDKPushVexo::WriteFileLog(std::string_view entry) const try {
    if (!fileLogDisabled)
        Files::Append(LogFile(), Format("{0} : ,{1}\n", ToText(WallClock::Local(), "yyyy-MM-dd HH:mm:ss"), entry));
} catch (const FileError& error) {
    Log::Warning(error.what());  // a full disk mustn't prevent a notification
}

// The functions are registered under text names, which don't follow when a C++ function is
// renamed. As the initializer of a static member, this code may name the private callbacks.
const Class<SDKPushVexo> SDKPushVexo::s_Class("SDKPushVexo", [](Builder<SDKPushVexo>& c) {
    c.Base<Manager>();
    c.Function("ShowNotifyDelay", &SDKPushVexo::ShowNotifyDelay);
    c.Function("ShowNotifyWhenRepeat", &SDKPushVexo::ShowNotifyWhenRepeat);
    c.Function("CancelNotify", &SDKPushVexo::CancelNotify);
    c.Function("TogglePushSets", &SDKPushVexo::TogglePushSets);
    c.Function("ToggleOnBootUpAuto", &SDKPushVexo::ToggleOnBootUpAuto);
    c.Function("DisableDebug", &SDKPushVexo::DisableDebug);
    c.Function("CallbackVexo_SUC", &SDKPushVexo::CallbackVexo_SUC);
    c.Function("CallbackVexo_FAIL", &SDKPushVexo::CallbackVexo_FAIL);
});
