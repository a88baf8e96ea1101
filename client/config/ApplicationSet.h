#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

// The applications that an entry of a server's list is for: identifiers, or "identifier@version code" for one build alone.
using ApplicationSet = std::set<std::string, std::less<>>;

// Returns "identifier@version code" for this application, with the version code of the running build.
std::string BuildKeyOf(std::string_view application);

// Returns the first group for this very build; if there is none, the first for the application; else null.
template <class Group>
const Group* FindByApplication(const std::vector<Group>& groups, std::string_view application) {
    for (const std::string& name : {BuildKeyOf(application), std::string(application)})
        for (const Group& group : groups)
            if (group.HasPackage(name))
                return &group;
    return nullptr;
}
