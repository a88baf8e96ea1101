#include "engine/platform/RecordingService.h"

#include "engine/platform/AccountService.h"

#include <algorithm>
#include <stdexcept>

std::optional<std::string> RecordingService::Call(std::string_view method, const std::vector<Json>& arguments) {
    if (!Has(method, arguments))
        throw std::runtime_error("The platform has no method " + std::string(method) + " with such arguments");

    Json list = Json::Array();
    for (const Json& argument : arguments)
        list.Add(argument);
    m_Calls.push_back(std::string(method) + list.Write());
    if (m_Calls.size() > MostNotes)
        m_Calls.pop_front();

    const auto result = m_Results.find(method);
    return result == m_Results.end() ? std::nullopt : std::optional(result->second);
}

bool RecordingService::Has(std::string_view method, const std::vector<Json>& arguments) const {
    return m_Methods.empty() || std::ranges::any_of(m_Methods, [&](const Method& known) {
        return known.Name == method && std::ranges::equal(known.Arguments, arguments, {}, {}, &Json::GetKind);
    });
}

namespace {

// Never destroyed: a call may be under way at the end.
AccountService* s_Accounts = nullptr;

RecordingService& RecordedActivity() {
    using enum Json::Kind;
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

PlatformService& PlatformService::LogViewer() {
    static RecordingService service;
    return service;
}
