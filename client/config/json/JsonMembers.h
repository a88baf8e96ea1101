#pragma once

#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Reads the members of an object in a file from a server, so that a mistake in the file does as little harm as possible. Where a needed
// value is wrong, that one object is left out; any other wrong value counts as missing. Each mistake is logged with file and key.
//
//     JsonMembers::ForEachInFile(path, [this](const JsonMembers& server) {
//         servers.push_back({server.GetInteger("id"), server.FindText("name")});
//     });
class JsonMembers {
public:
    using Reader = std::function<void(const JsonMembers& object)>;

    // Call `read` for the object in a file, or for each object of the list in a file, in order. An object is left out when `read`
    // throws. False when anything was wrong, which is logged.
    static bool ReadFile(const std::string& path, const Reader& read);
    static bool ForEachInFile(const std::string& path, const Reader& read);

    // `place` is for the log: the file, and the path to the object in it. Throws a TypeError when `object` isn't a JSON object.
    JsonMembers(const Json& object, std::string place);

    bool Has(std::string_view name) const { return m_Object.Find(name); }

    // These throw a TypeError for what is missing or wrong.
    int GetInteger(std::string_view name) const;
    std::string GetAddress(std::string_view name) const;             // a text, without the blanks around it
    std::vector<std::string> GetTexts(std::string_view name) const;  // a list of such texts; other elements are left out
    void ForEach(std::string_view name, const Reader& read) const;   // calls `read` for each object of a list, like ForEachInFile

    // These return nothing for a value that is missing or wrong, and log a wrong one. FindInteger, FindVersion and
    // FindTexts also log a missing one.
    std::optional<int> FindInteger(std::string_view name) const;
    std::optional<std::string> FindText(std::string_view name) const;  // also a number, as its text
    std::optional<std::string> FindVersion(std::string_view name, int parts) const;  // checks its first `parts` numbers
    std::optional<std::string> FindAddress(std::string_view name) const;
    std::vector<std::string> FindTexts(std::string_view name) const;
    std::optional<JsonMembers> FindObject(std::string_view name) const;  // also a text that contains the object as JSON
    OrderedMap<std::string, std::string> FindAllTexts() const;  // by the members' names

    // Logs a fault in a value that can be read, but makes no sense.
    void Report(std::string_view name, std::string_view fault) const;

private:
    std::string PlaceOf(std::string_view name) const { return m_Place + "." + std::string(name); }
    template <class F> auto Get(std::string_view name, const F& convert) const;

    Json m_Object;
    std::string m_Place;
};
