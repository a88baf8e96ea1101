#pragma once

#include "engine/platform/PlatformService.h"

#include <deque>
#include <functional>
#include <map>

// Stands in for every platform service on machines that have none: notes the calls and does nothing. Tests call
// PlatformService::Answer to report what a phone would report later.
class RecordingService final : public PlatformService {
public:
    struct Method {
        std::string Name;
        std::vector<Json::Kind> Arguments;
    };

    // Accepts only calls of these methods; if there are none, accepts every call.
    explicit RecordingService(std::vector<Method> methods = {}) : m_Methods(std::move(methods)) {}

    static RecordingService& Of(PlatformService& service) { return dynamic_cast<RecordingService&>(service); }

    std::optional<std::string> Call(std::string_view method, const std::vector<Json>& arguments = {}) override;

    // What the method returns from now on; nothing at first.
    void SetResult(std::string method, std::string text) { m_Results[std::move(method)] = std::move(text); }

    // The latest 100 calls, oldest first, as "Method" and a JSON array of its arguments: PayItem["..."].
    const std::deque<std::string>& Calls() const { return m_Calls; }

private:
    static constexpr std::size_t MostNotes = 100;

    bool Has(std::string_view method, const std::vector<Json>& arguments) const;

    std::vector<Method> m_Methods;
    std::map<std::string, std::string, std::less<>> m_Results;
    std::deque<std::string> m_Calls;
};
