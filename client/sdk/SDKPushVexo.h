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
    // What the platform calls the object that does all this. A build that has none leaves it empty.
    static inline std::string PushJavaClassName;

    // After so many seconds. What the acceptance is, the platform decides.
    void ShowNotifyDelay(int uid, std::int64_t second, int accept_from, int accept_to, const std::string& title,
                         const std::string& content);
    void ShowNotifyWhenRepeat(int uid, const std::string& text, std::int64_t valueA, std::int64_t valueB);
    void CancelNotify(int uid);
    void TogglePushSets(int setId, bool enabled);
    void ToggleOnBootUpAuto();
    void DisableDebug(bool disable) { fileLogDisabled = disable; }  // writes no more into that file

    void OnStarted() override;

private:
    static const Class<SDKPushVexo> s_Class;

    Routine SetUpWhenLoaded();
    void EnsureSetup();
    void CallJava(std::string_view method, const std::vector<Json>& arguments);
    void WriteFileLog(std::string_view entry) const;

    // What the platform reports of the registration.
    void CallbackVexo_SUC(const std::string& token);
    void CallbackVexo_FAIL(const std::string&) {}

    bool fileLogDisabled = false;
    bool pushDisabled = false;  // there is no account
    bool setupTried = false;
};
