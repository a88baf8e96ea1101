/*
 * Stores script values under a key as JSON and turns them back, and tells by a stored time whether
 * a new day has begun. On the way in, a script value is checked and converted recursively before
 * anything is written. On the way out, simple values become script values again, while arrays and
 * objects stay Json objects that scripts can hand back to Set.
 */
#include "client/config/device/PlayerPrefsX.h"

#include "engine/base/DateTime.h"
#include "engine/base/Errors.h"
#include "engine/base/Utf16.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptValue.h"

#include <cmath>

namespace {

// The outermost table has depth 0, so 200 nested tables pass and the next one throws.
constexpr int MaxDepth = 200;
constexpr int MaxCount = 1'000'000;

// Applied to keys, member names and text values alike.
std::string Storable(std::string text) {
    if (!Utf16::IsUtf8(text))
        throw TypeError("A text that isn't UTF-8 can't be stored.");
    return text;
}

// Limits the depth, since tables may contain themselves. Limits the number of values, too: if each table holds the next one twice, a
// few dozen tables have more values than there is memory.
Json FromScript(const ScriptValue& value, int& count, int depth = 0) {
    // The count is shared by the whole recursion through the reference, while the depth belongs to
    // each branch. Nil values and the tables themselves count too.
    if (++count > MaxCount)
        throw TypeError("A table with more than a million values can't be stored.");
    switch (value.GetKind()) {
    case ScriptValue::Kind::Nil: return nullptr;
    case ScriptValue::Kind::Bool: return value.As<bool>();
    case ScriptValue::Kind::Text: return Storable(value.As<std::string>());
    case ScriptValue::Kind::Number: {
        const double number = value.As<double>();
        // 5.0 is stored as the integer 5. From 2^63 on, a cast to 64 bits would overflow, so 1e300
        // stays a real number, as do infinity and NaN.
        const bool isWhole = number == std::trunc(number) && std::fabs(number) < 0x1p63;
        return isWhole ? Json(static_cast<std::int64_t>(number)) : Json(number);
    }
    case ScriptValue::Kind::Table: {
        if (depth == MaxDepth)
            throw TypeError("A table with more than 200 levels can't be stored.");
        const ScriptTable table = value.As<ScriptTable>();
        const int length = table.Length();
        const auto entries = table.Entries();
        Json json = Json::Object();
        // A table is an array if it has no entries besides 1 to its length: {10, 20} becomes
        // [10,20]. With an additional x = 1 there are three entries for a length of 2, so it
        // becomes an object with the names "1", "2" and "x". An empty table becomes an object.
        if (length > 0 && entries.size() == static_cast<std::size_t>(length)) {
            json = Json::Array();
            for (int i = 1; i <= length; ++i)
                json.Add(FromScript(table.Get<ScriptValue>(i), count, depth + 1));
        } else {
            for (const auto& [name, member] : entries)
                json.Set(Storable(name.TextForm()), FromScript(member, count, depth + 1));
        }
        return json;
    }
    default:
        // Accepts what an earlier Get returned for an array or object; other kinds, such as
        // functions, throw.
        if (value.Holds<Json>())
            return *value.As<std::shared_ptr<Json>>();
        throw TypeError("This can't be stored: " + value.TextForm());
    }
}

// A missing value and a stored null both become nil, so scripts can't tell them apart by Get.
ScriptValue ToScript(const std::optional<Json>& json) {
    switch (json ? json->GetKind() : Json::Kind::Null) {
    case Json::Kind::Null: return {};
    case Json::Kind::Bool: return json->Bool();
    case Json::Kind::Integer:
    // Integers come back as doubles, which are exact only up to 2^53.
    case Json::Kind::Real: return json->Real();
    case Json::Kind::Text: return json->Text();
    default: return std::make_shared<Json>(*json);
    }
}

}  // namespace

void PlayerPrefsX::SaveNowTickByKey(std::string_view key) { Preferences::SetText(key, ToText(WallClock::Local().Ticks())); }

// Only reads the stamp, so the answer stays true until SaveNowTickByKey is called again. No stamp
// counts as a new day, an unreadable one doesn't.
bool PlayerPrefsX::ChecIsNewDayByKey(std::string_view key) {
    const std::string stamp = Preferences::GetText(key);
    if (stamp.empty())
        return true;
    const auto ticks = ParseInteger(stamp);
    if (!ticks)
        return false;
    // Cuts the stamp to its midnight and adds a day. A stamp from Monday 15:00 gives Tuesday 0:00,
    // and the result is true for any later local time, even if fewer than 24 hours have passed.
    const DateTime nextDay(DateTime(*ticks).Date().Ticks() + DateTime::TicksPerDay);
    return WallClock::Local() > nextDay;
}

const Class<PlayerPrefsX> PlayerPrefsX::s_Class("PlayerPrefsX", [](Builder<PlayerPrefsX>& c) {
    c.New<>();
    c.Function("DeleteKey", &PlayerPrefsX::DeleteKey);
    c.Function("HasKey", &PlayerPrefsX::HasKey);
    c.Function("Get", [](std::string_view key) { return ToScript(Get(key)); });
    c.Function("Set", [](std::string_view key, const ScriptValue& value) {
        int count = 0;
        // Both conversions finish before Set is entered, so a value that can't be stored throws
        // without replacing the old one.
        Set(Storable(std::string(key)), FromScript(value, count));
    });
    c.Function("ChecIsNewDayByKey", &PlayerPrefsX::ChecIsNewDayByKey);
    c.Function("SaveNowTickByKey", &PlayerPrefsX::SaveNowTickByKey);
});

namespace {

// JSON arrays and objects that Get returns to scripts. Scripts can keep them, store them again with Set, and read their
// text with tostring.
const Class<Json> s_JsonClass("Json", [](Builder<Json>& c) { c.Function("__tostring", &Json::TextForm); });

}  // namespace
