/*
 * Converts members of JSON objects to plain types and keeps a fault from spreading beyond the
 * value or object it is in. The converters throw, ReadAt puts the place in front of the message,
 * and ReadOrLog ends the error by logging it. The Get methods throw to their caller, whereas the
 * Find methods catch. LogFault also counts, and the two file readers compare that count before and
 * after to get their result.
 */
#include "client/config/json/JsonMembers.h"

#include "client/config/json/JsonManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"

#include <ranges>
#include <span>

namespace {

int s_Faults = 0;  // so far

void LogFault(const std::string& fault) {
    ++s_Faults;
    Log::Error(fault);
}

[[noreturn]] void Refuse(const Json& value, std::string_view expected) {
    throw TypeError("This should be " + std::string(expected) + ": " + value.Write().substr(0, 80));
}

int IntegerOf(const Json& value) {
    // ToInt32 makes null 0, so without this check a missing member would pass as the number 0.
    if (value.IsNull())
        Refuse(value, "a number");
    return ToInt32(value);
}

std::string TextOf(const Json& value) {
    const bool isNumber = value.GetKind() == Json::Kind::Integer || value.GetKind() == Json::Kind::Real;
    if (!isNumber && !value.IsText())
        Refuse(value, "a text");
    return isNumber ? value.Write() : std::string(value.Text());
}

std::string AddressOf(const Json& value) {
    const std::string_view address = value.IsText() ? Trim(value.Text()) : "";
    if (address.empty())
        Refuse(value, "a text that isn't empty");
    return std::string(address);
}

Json ParsedOf(const Json& value) { return Json::Parse(value.Text()); }

std::string VersionOf(const Json& value, int parts) {
    std::string version = TextOf(value);
    // Only the first `parts` pieces must be numbers from 0 up: with 2, "1.4.x" passes and is
    // returned whole; with 3 it is refused. A version with fewer pieces isn't refused for that.
    for (const std::string& number : Split(version, '.') | std::views::take(parts))
        if (ParseInt32(number).value_or(-1) < 0)
            Refuse(value, "a version");
    return version;
}

std::span<const Json> ElementsOf(const Json& value) {
    if (!value.IsArray())
        Refuse(value, "a list");
    return value.Elements();
}

// Calls `read`. Any error becomes a TypeError that begins with the place.
template <class F> auto ReadAt(const std::string& place, const F& read) try { return read(); } catch (const std::exception& error) {
    // A finished message reads, for example, "servers.json[1].id: This should be a number: null".
    throw TypeError(place + ": " + error.what());
}

template <class F> void ReadOrLog(const F& read) try { read(); } catch (const std::exception& error) {
    LogFault(error.what());
}

template <class F> void ForEachOf(std::span<const Json> list, const std::string& place, const F& read) {
    // Each element is caught by itself, so that the loop goes on after a bad one.
    for (std::size_t i = 0; i < list.size(); ++i)
        ReadOrLog([&] { read(list[i], place + "[" + std::to_string(i) + "]"); });
}

// Passes the content of a file and the file's name to `read`. Returns true when no fault was logged meanwhile.
template <class F> bool ReadWhole(const std::string& path, const F& read) {
    const int before = s_Faults;
    // DeserializeFile logs a failure without LogFault, so it isn't counted there. The null used in
    // its place is then refused by `read`, which counts it. With no slash in the path, rfind gives
    // npos, and npos + 1 is 0: the whole path becomes the name.
    ReadOrLog([&] { read(JsonManager::DeserializeFile<Json>(path).value_or(nullptr), path.substr(path.rfind('/') + 1)); });
    return s_Faults == before;
}

}  // namespace

bool JsonMembers::ReadFile(const std::string& path, const Reader& read) {
    return ReadWhole(path, [&](const Json& file, const std::string& name) { read(JsonMembers(file, name)); });
}

bool JsonMembers::ForEachInFile(const std::string& path, const Reader& read) {
    return ReadWhole(path, [&](const Json& file, const std::string& name) {
        ForEachOf(ReadAt(name, [&] { return ElementsOf(file); }), name,
                  [&](const Json& element, const std::string& place) { read(JsonMembers(element, place)); });
    });
}

JsonMembers::JsonMembers(const Json& object, std::string place) : m_Object(object), m_Place(std::move(place)) {
    // Uses m_Place, as `place` has been moved from.
    if (!object.IsObject())
        ReadAt(m_Place, [&] { Refuse(object, "an object"); });
}

template <class F> auto JsonMembers::Get(std::string_view name, const F& convert) const {
    return ReadAt(PlaceOf(name), [&] { return convert(m_Object[name]); });
}

int JsonMembers::GetInteger(std::string_view name) const { return Get(name, IntegerOf); }
std::string JsonMembers::GetAddress(std::string_view name) const { return Get(name, AddressOf); }

std::vector<std::string> JsonMembers::GetTexts(std::string_view name) const {
    std::vector<std::string> texts;
    const std::span<const Json> list = Get(name, ElementsOf);
    ForEachOf(list, PlaceOf(name),
              [&](const Json& element, const std::string& place) { texts.push_back(ReadAt(place, [&] { return AddressOf(element); })); });
    // An empty list is accepted, but one without a usable element counts as wrong: [7, true] logs
    // two faults and then throws.
    if (texts.empty() && !list.empty())
        throw TypeError(PlaceOf(name) + ": Nothing in it can be used.");
    return texts;
}

void JsonMembers::ForEach(std::string_view name, const Reader& read) const {
    ForEachOf(
        Get(name, ElementsOf), PlaceOf(name), [&](const Json& element, const std::string& place) { read(JsonMembers(element, place)); });
}

std::optional<int> JsonMembers::FindInteger(std::string_view name) const {
    std::optional<int> number;
    ReadOrLog([&] { number = GetInteger(name); });
    return number;
}

std::optional<std::string> JsonMembers::FindText(std::string_view name) const {
    std::optional<std::string> text;
    // Null is tested first, since TextOf would refuse it and a missing member would be logged as a
    // fault.
    if (!m_Object[name].IsNull())
        ReadOrLog([&] { text = Get(name, TextOf); });
    return text;
}

std::optional<std::string> JsonMembers::FindVersion(std::string_view name, int parts) const {
    std::optional<std::string> version;
    ReadOrLog([&] { version = Get(name, [parts](const Json& value) { return VersionOf(value, parts); }); });
    return version;
}

std::optional<std::string> JsonMembers::FindAddress(std::string_view name) const {
    std::optional<std::string> address;
    if (const Json& value = m_Object[name]; !value.IsNull() && value != Json(""))
        ReadOrLog([&] { address = GetAddress(name); });
    return address;
}

std::optional<JsonMembers> JsonMembers::FindObject(std::string_view name) const {
    std::optional<JsonMembers> object;
    // A text is parsed first, and the result must be an object just like a direct value. When the
    // constructor refuses it, emplace leaves the optional empty.
    if (const Json& value = m_Object[name]; !value.IsNull())
        ReadOrLog([&] { object.emplace(value.IsText() ? Get(name, ParsedOf) : value, PlaceOf(name)); });
    return object;
}

std::vector<std::string> JsonMembers::FindTexts(std::string_view name) const {
    std::vector<std::string> texts;
    ReadOrLog([&] { texts = GetTexts(name); });
    return texts;
}

OrderedMap<std::string, std::string> JsonMembers::FindAllTexts() const {
    OrderedMap<std::string, std::string> texts;
    // Each member is caught by itself, so one bad value costs only its own entry. Unlike in
    // FindText, a null is logged.
    for (const JsonMember& member : m_Object.Members())
        ReadOrLog([&] { texts.insert_or_assign(member.Name, Get(member.Name, TextOf)); });
    return texts;
}

// Goes through LogFault, so a reported value also makes ReadFile and ForEachInFile return false.
void JsonMembers::Report(std::string_view name, std::string_view fault) const { LogFault(PlaceOf(name) + ": " + std::string(fault)); }
