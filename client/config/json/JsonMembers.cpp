#include "client/config/json/JsonMembers.h"

#include "client/config/json/JsonManager.h"
#include "engine/base/Errors.h"
#include "engine/log/Log.h"

namespace {

[[noreturn]] void Fail(std::string_view name, std::string_view expected) {
    throw TypeError("\"" + std::string(name) + "\" should be " + std::string(expected) + ".");
}

const Json* Find(const Json& object, std::string_view name) {
    if (!object.IsObject())
        throw TypeError("An element with \"" + std::string(name) + "\" should be an object.");
    return object.Find(name);
}

std::string TextOf(const Json& value, std::string_view name) {
    if (!value.IsText())
        Fail(name, "a text");
    return std::string(value.Text());
}

}  // namespace

const Json& JsonMembers::Get(const Json& object, std::string_view name) {
    const Json* const value = Find(object, name);
    if (!value)
        Fail(name, "there");
    return *value;
}

int JsonMembers::GetInteger(const Json& object, std::string_view name) {
    const Json& value = Get(object, name);
    if (value.IsNull())
        Fail(name, "a number");
    return ToInt32(value);
}

std::optional<std::string> JsonMembers::FindText(const Json& object, std::string_view name) {
    const Json* const value = Find(object, name);
    return value && !value->IsNull() ? std::optional(TextOf(*value, name)) : std::nullopt;
}

std::span<const Json> JsonMembers::GetList(const Json& object, std::string_view name) {
    const Json& list = Get(object, name);
    if (!list.IsArray())
        Fail(name, "a list");
    return list.Elements();
}

std::vector<std::string> JsonMembers::GetTexts(const Json& object, std::string_view name) {
    std::vector<std::string> texts;
    for (const Json& element : GetList(object, name))
        texts.push_back(TextOf(element, name));
    return texts;
}

bool JsonMembers::ForEachInFile(const std::string& path, const std::function<void(const Json&)>& read) try {
    const auto elements = JsonManager::DeserializeFile<std::vector<Json>>(path);
    if (!elements)
        throw TypeError(path + " holds no list.");
    for (const Json& element : *elements)
        read(element);
    return true;
} catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
}
