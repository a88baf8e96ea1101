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
// sends to this device. The table "normal/VexoPushChannel" has to have a row for this application, with its account at the
// push service. Without such a row, or on a platform without notifications, none are shown.
//
// Calls of ShowNotifyDelay and CancelNotify are logged in "push_log.txt" in the writable storage. Each run begins a new file.
class SDKPushVexo final : public Manager {
public:
    // The name of the platform's class for notifications, which the build has to set. While it is empty, no notifications are shown.
    static inline std::string PushJavaClassName;

    // Plans a notification that is shown after some seconds. The platform decides what accept_from and accept_to mean.
    void ShowNotifyDelay(int uid, std::int64_t second, int accept_from, int accept_to, const std::string& title,
                         const std::string& content);
    // Passes these values on to the platform, without the uid.
    void ShowNotifyWhenRepeat(int uid, const std::string& text, std::int64_t valueA, std::int64_t valueB);
    void CancelNotify(int uid);  // cancels the notification that ShowNotifyDelay has planned with this uid
    void TogglePushSets(int setId, bool enabled);  // passes these values on to the platform
    void ToggleOnBootUpAuto();  // passes this call on to the platform
    void DisableDebug(bool disable) { fileLogDisabled = disable; }  // stops writing to push_log.txt

    void OnStarted() override;

private:
    static const Class<SDKPushVexo> s_Class;

    Routine SetUpWhenLoaded();
    void EnsureSetup();
    void CallJava(std::string_view method, const std::vector<Json>& arguments);
    void WriteFileLog(std::string_view entry) const;

    // Called by the platform when the push service has registered this device. Passes the device's token on to the scripts, by
    // MessagePush:RequestSubmitTokenAndPhone(token, 1).
    void CallbackVexo_SUC(const std::string& token);
    void CallbackVexo_FAIL(const std::string&) {}  // does nothing

    bool fileLogDisabled = false;
    bool pushDisabled = false;  // the table has no account for this application
    bool setupTried = false;
};
