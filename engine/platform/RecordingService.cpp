/*
 * Checks each call against the known methods, notes it, and returns the result set for its name,
 * if there is one.
 */
#include "engine/platform/RecordingService.h"

#include <algorithm>
#include <stdexcept>

std::optional<std::string> RecordingService::Call(std::string_view method, const std::vector<Json>& arguments) {
    if (!Has(method, arguments))
        throw std::runtime_error("The platform has no method " + std::string(method) + " with such arguments");

    Json list = Json::Array();
    for (const Json& argument : arguments)
        list.Add(argument);
    m_Calls.push_back(std::string(method) + list.Write());
    // The 101st note pushes out the oldest.
    if (m_Calls.size() > MostNotes)
        m_Calls.pop_front();

    // A method without a set result gives std::nullopt, which makes AccountService ask its server.
    const auto result = m_Results.find(method);
    return result == m_Results.end() ? std::nullopt : std::optional(result->second);
}

bool RecordingService::Has(std::string_view method, const std::vector<Json>& arguments) const {
    return m_Methods.empty() || std::ranges::any_of(m_Methods, [&](const Method& known) {
               // Number, order and kinds of the arguments must all agree; their values don't
               // matter.
               return known.Name == method && std::ranges::equal(known.Arguments, arguments, {}, {}, &Json::GetKind);
           });
}
