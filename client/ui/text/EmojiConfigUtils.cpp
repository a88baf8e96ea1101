/*
 * Reads the emoji table once and keeps it as an index by code. EmojiIndex fills the index through
 * Fill, which takes each row's members with TextIn and NumberIn; these throw on a bad row, and
 * EmojiIndex catches and logs that.
 */
#include "client/ui/text/EmojiConfigUtils.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"

#include <optional>

namespace {

// Empty means not read yet; an index without emoji means the table was read but gave none.
std::optional<EmojiConfigUtils::Index> s_Index;

std::string TextIn(const Json& row, std::string_view member) {
    const Json& value = row[member];
    if (value.IsNull())
        throw KeyError("An emoji has no \"" + std::string(member) + "\".");
    return JsonValue::Read<std::string>(value);
}

float NumberIn(const Json& row, std::string_view member) {
    const std::string text = TextIn(row, member);
    const auto number = ParseNumber(text);
    if (!number)
        throw FormatError("\"" + text + "\" is no number for an emoji's \"" + std::string(member) + "\".");
    return static_cast<float>(*number);
}

// Adds rows straight to the index, so those before a throwing row stay. The members' len remains 0
// here; EmojiText::FindCodes sets it in its own copy.
void Fill(EmojiConfigUtils::Index& index, const std::string& table) {
    for (const Json& row : JsonManager::Deserialize<std::vector<Json>>(table).value_or(std::vector<Json>())) {
        const EmojiInfo emoji{.x = NumberIn(row, "X"), .y = NumberIn(row, "Y"), .size = NumberIn(row, "Size")};
        const std::string code = TextIn(row, "Key");
        if (!index.try_emplace(code, emoji).second)
            throw KeyError("There are two emoji " + code + ".");
    }
}

}  // namespace

const EmojiConfigUtils::Index& EmojiConfigUtils::EmojiIndex() {
    if (s_Index)
        return *s_Index;
    Index& index = s_Index.emplace();  // set first: a table that can't be read isn't read again for each text
    const auto table = ResourceManager::LoadMultiVersionConfigBytes("ui/UIEmojiConfig");
    if (table && !table->empty())
        try {
            Fill(index, *table);
        } catch (const std::exception& error) {
            // Each good row adds one entry, so the size counts them: 2 if the third row is wrong.
            Log::Error("The table ui/UIEmojiConfig can't be read behind its row " + ToText(index.size()) + ": " + error.what());
        }
    return index;
}

// References from EmojiIndex dangle after this.
void EmojiConfigUtils::Clear() { s_Index.reset(); }
