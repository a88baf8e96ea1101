#pragma once

#include "client/framework/messages/Manager.h"
#include "engine/frame/Routine.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Json;

// Notifications that the phone shows while the game isn't running: those that the game plans, and those that the push service
// sends to this device. The account with that service is a row of the table "normal/VexoPushChannel" for this application;
// without one, nothing is planned.
//
// What was planned and cancelled in this run stands in "push_log.txt" in the writable storage.
class SDKPushVexo final : public Manager {
public:
    // The name of the platform's class for notifications. Empty in builds without one.
    static inline std::string PushJavaClassName;

    // Plans a notification that is shown after some seconds. The platform decides what accept_from and accept_to mean.
    void ShowNotifyDelay(int uid, std::int64_t second, int accept_from, int accept_to, const std::string& title,
                         const std::string& content);
    void ShowNotifyWhenRepeat(int uid, const std::string& text, std::int64_t valueA, std::int64_t valueB);
    void CancelNotify(int uid);
    void TogglePushSets(int setId, bool enabled);
    void ToggleOnBootUpAuto();
    void DisableDebug(bool disable) { fileLogDisabled = disable; }  // stops writing to push_log.txt

    void OnStarted() override;

private:
    static const Class<SDKPushVexo> s_Class;

    Routine SetUpWhenLoaded();
    void EnsureSetup();
    void CallJava(std::string_view method, const std::vector<Json>& arguments);
    void WriteFileLog(std::string_view entry) const;

    // The platform reports the result of the registration here.
    void CallbackVexo_SUC(const std::string& token);
    void CallbackVexo_FAIL(const std::string&) {}

    bool fileLogDisabled = false;
    bool pushDisabled = false;  // the table has no account for this application
    bool setupTried = false;
};
