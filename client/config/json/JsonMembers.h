#pragma once

#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The members of an object in a file from a server. What is wrong there costs as little as it can, and a line in the log that
// names file and key: a value that the object is nothing without costs this one object, any other one counts as missing.
//
//     JsonMembers::ForEachInFile(path, [this](const JsonMembers& server) {
//         servers.push_back({server.GetInteger("id"), server.FindText("name")});
//     });
class JsonMembers {
public:
    using Reader = std::function<void(const JsonMembers& object)>;

    // Hand over the object that a file holds, or each one of its list, in order. An object whose reader throws is left out. False
    // when there was anything wrong, which is logged.
    static bool ReadFile(const std::string& path, const Reader& read);
    static bool ForEachInFile(const std::string& path, const Reader& read);

    // The place is for the log: the file, and what leads to the object in it. Throws a TypeError for anything else.
    JsonMembers(const Json& object, std::string place);

    bool Has(std::string_view name) const { return m_Object.Find(name); }

    // These throw a TypeError for what is missing or wrong.
    int GetInteger(std::string_view name) const;
    std::string GetAddress(std::string_view name) const;             // without the blanks around it
    std::vector<std::string> GetTexts(std::string_view name) const;  // the same; its elements that are none are left out
    void ForEach(std::string_view name, const Reader& read) const;   // of a list, as for a file

    // These log what is wrong, and have nothing then.
    std::optional<int> FindInteger(std::string_view name) const;
    std::optional<std::string> FindText(std::string_view name) const;  // a number as it is written
    std::optional<std::string> FindVersion(std::string_view name, int parts) const;  // of which so many numbers count
    std::optional<std::string> FindAddress(std::string_view name) const;
    std::vector<std::string> FindTexts(std::string_view name) const;
    std::optional<JsonMembers> FindObject(std::string_view name) const;  // also one that stands there as a text, in JSON
    OrderedMap<std::string, std::string> FindAllTexts() const;  // by the members' names

    // A value that can be read and makes no sense.
    void Report(std::string_view name, std::string_view fault) const;

private:
    std::string PlaceOf(std::string_view name) const { return m_Place + "." + std::string(name); }
    template <class F> auto Get(std::string_view name, const F& convert) const;

    Json m_Object;
    std::string m_Place;
};
