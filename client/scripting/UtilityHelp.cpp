/*
 * Walks object trees, formats colours and time spans, reads dates and periods, and sends web
 * forms. The tree functions recurse from a node into its children. The functions for time spans
 * share Duration, which splits a total into days, hours, minutes and seconds, and they differ in
 * which parts they show and pad. PostWWW is a coroutine that waits for its request and then passes
 * it to the callback.
 */
#include "client/scripting/UtilityHelp.h"

#include "client/assets/MD5Job.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <vector>

// Tests a child, then everything below it, and only then the next sibling, so a deep match under
// the first child wins over a direct second child. The node itself is not tested, and a null node
// ends the loop at once.
Transform* UtilityHelp::FindInChildren(const Transform* node, std::string_view name) {
    for (int i = 0; node && i < node->ChildCount(); ++i) {
        Transform* const child = node->Child(i);
        if (child->Name() == name)
            return child;
        if (Transform* const found = FindInChildren(child, name))
            return found;
    }
    return nullptr;
}

SceneObject* UtilityHelp::FindObjectInChildren(const Transform* node, std::string_view name) {
    const Transform* const found = FindInChildren(node, name);
    return found ? &found->GetSceneObject() : nullptr;
}

void UtilityHelp::ForeachChildDo(SceneObject* object, const EventHandler& handler) {
    if (!object)
        return Log::Error("ForeachChildDo");
    if (handler)
        handler(object);
    // The count is read after the handler has run and again on each pass, so children that the
    // handler adds to this object are visited too.
    for (int i = 0; i < object->ChildCount(); ++i)
        ForeachChildDo(object->Child(i), handler);
}

void UtilityHelp::SetChildrenActive(SceneObject* object, bool active) {
    if (!object)
        return Log::Error("SetChildrenActive");
    // Sets the flag of every object in the tree, so with true, a child that had been switched off
    // separately is switched on as well.
    object->SetActive(active);
    for (int i = 0; i < object->ChildCount(); ++i)
        SetChildrenActive(object->Child(i), active);
}

std::string UtilityHelp::GetMd5Hash(std::string_view text) { return MD5Job::Md5Sum(text); }

// Maps 0 to 255 onto 0 to 1, so 51 becomes 0.2, with full opacity. Values outside that range are
// not clamped.
Color UtilityHelp::RGBColor(int red, int green, int blue) {
    return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255, 1};
}

std::string UtilityHelp::RGB16Str(int red, int green, int blue) { return Format("{0:X}{1:X}{2:X}", red, green, blue); }

std::string UtilityHelp::GetStringByteLenWithMaxLen(std::string_view text, int maxBytes) {
    // A UTF-16 code unit needs at most 3 bytes in UTF-8, and a surrogate pair needs 4 for its two
    // units. With 10 bytes, 3 units fit. A negative limit becomes 0 before the cast, which would
    // otherwise make it huge.
    return Utf16::Substring(text, 0, static_cast<std::size_t>(std::max(0, maxBytes / 3)));
}

float UtilityHelp::GetPercent(int value, int total) { return GetPercent(static_cast<float>(value), static_cast<float>(total)); }

// The check for 0 also prevents a division by zero. 3 of 4 gives 0.75, and 5 of 4 is capped at 1.
float UtilityHelp::GetPercent(float value, float total) { return value <= 0 || total <= 0 ? 0 : std::min(1.0f, value / total); }

void UtilityHelp::Assert(bool condition) {
    if (!condition)
        throw std::runtime_error("");
}

DateTime UtilityHelp::GetLocalDTBySec(double secondsSince1970) {
    constexpr double MostSeconds = 5e11;  // beyond every date
    // Written as a negation so that NaN, which fails every comparison, is refused too. The limit
    // also keeps the milliseconds within 64 bits for the cast below.
    if (!(std::fabs(secondsSince1970) < MostSeconds))
        throw RangeError("No date is that far away.");
    const auto milliseconds = static_cast<std::int64_t>(std::round(secondsSince1970 * 1000));
    return WallClock::ToLocal(DateTime(DateTime::TicksTo1970 + milliseconds * DateTime::TicksPerMillisecond));
}

namespace {

struct Duration {
    // Each part comes straight from the total: 90061 gives 1 day, 3661 / 3600 = 1 hour, 61 / 60 =
    // 1 minute and 1 second.
    explicit Duration(int total) : Days(total / 86400), Hours(total % 86400 / 3600), Minutes(total % 3600 / 60), Seconds(total % 60) {}
    int Days, Hours, Minutes, Seconds;  // all 0 or negative when the total is negative

    // Returns days and hours as "2d3h". Leaves out what is 0.
    std::string DaysAndHours() const { return (Days ? ToText(Days) + "d" : "") + (Hours ? ToText(Hours) + "h" : ""); }
};

}  // namespace

// Minutes and seconds appear even when they are 0, with two digits: 5 gives "00m05s", and 86461
// gives "1d01m01s" with units.
std::string UtilityHelp::GetDetailTimeSringWithDHMS_colon(int seconds, bool withUnits) {
    const Duration time(seconds);
    std::string text;
    if (time.Days)
        text += Format("{0}{1}", time.Days, withUnits ? "d" : ":");
    if (time.Hours)
        text += Format("{0:00}{1}", time.Hours, withUnits ? "h" : ":");
    text += Format("{0:00}{1}", time.Minutes, withUnits ? "m" : ":");
    return text + Format("{0:00}{1}", time.Seconds, withUnits ? "s" : "");
}

std::string UtilityHelp::GetDetailTimeSringWithDHMS(int seconds) {
    const Duration time(seconds);
    return time.DaysAndHours() + ToText(time.Minutes) + "m" + ToText(time.Seconds) + "s";
}

// Parts that are 0 vanish, so 86400 gives "1d", and 0 gives an empty text.
std::string UtilityHelp::GetDetailTimeSringWithChineseDHMS(int seconds) {
    const Duration time(seconds);
    std::string text = time.DaysAndHours();
    if (time.Minutes > 0)
        text += ToText(time.Minutes) + "m";
    if (time.Seconds > 0)
        text += ToText(time.Seconds) + "s";
    return text;
}

std::string UtilityHelp::GetDetailTimeSringWithHMS(int seconds, bool withUnits) {
    const Duration time(seconds);
    const auto part = [withUnits](int amount, const char* unit) { return ToText(amount) + (withUnits ? unit : ""); };
    const std::string hours = time.Hours ? part(time.Hours, "h") : "";
    const std::string minutes = ToText(time.Minutes) + "m";  // with its "m" also without units
    // Tested from the largest unit down, so the parts above the chosen one are 0. Zero hours are
    // left out after days, but zero minutes stay: 86400 gives "1d" and 3600 gives "1h0m". Below
    // one second the result is "0", without a unit.
    if (seconds >= 86400)
        return part(time.Days, "d") + hours;
    if (seconds >= 3600)
        return hours + minutes;
    if (seconds >= 60)
        return minutes + part(time.Seconds, "s");
    return seconds >= 1 ? part(time.Seconds, "s") : "0";
}

DateTime UtilityHelp::ConvertDateTime(std::string_view date, std::string_view time) {
    const std::vector<std::string> days = Split(date, '-'), hours = Split(time, ':');
    if (days.size() != 3 || hours.size() != 3) {
        Log::Error("ConvertDateTime : " + std::string(date) + "  " + std::string(time));
        return WallClock::Utc();
    }
    return DateTime(ToInt32(days[0]), ToInt32(days[1]), ToInt32(days[2]), ToInt32(hours[0]), ToInt32(hours[1]), ToInt32(hours[2]));
}

DateTime UtilityHelp::ConvertDateTime(DateTime day, std::string_view time) {
    const std::vector<std::string> hours = Split(time, ':');
    if (hours.size() != 3) {
        Log::Error("ConvertDateTime : " + std::string(time));
        return day;
    }
    // Replaces the time of day instead of adding to it: 23:00 on a day becomes 07:08:09 on the
    // same day for "7:08:09".
    return DateTime(day.Year(), day.Month(), day.Day(), ToInt32(hours[0]), ToInt32(hours[1]), ToInt32(hours[2]));
}

int UtilityHelp::GetPeriodSeconds(std::string_view period) {
    if (period.empty() || period == "--")
        return 0;
    unsigned secondsEach = 1;
    switch (period.back()) {
    case 'd':
    case 'D': secondsEach = 86400; break;
    case 'h':
    case 'H': secondsEach = 3600; break;
    case 'm':
    case 'M': secondsEach = 60; break;
    }
    // A factor of 1 means that no unit letter was recognised, so the whole text is read as a
    // number.
    if (secondsEach != 1)
        period.remove_suffix(1);
    try {
        // Multiplies as unsigned, because a signed overflow would be undefined, whereas this
        // wraps. "3d" gives 3 * 86400 = 259200, and negative amounts come out right after the cast
        // back.
        return static_cast<int>(static_cast<unsigned>(ToInt32(period)) * secondsEach);
    } catch (const std::exception& error) {
        Log::Error(std::string("GetPeriodSeconds:") + error.what());
        return 0;
    }
}

std::string UtilityHelp::ReadAllBytes(const std::string& path) { return Files::ReadText(path); }
std::string UtilityHelp::ReadAllBytes2(const std::string& path) { return Files::ReadBytes(path); }
bool UtilityHelp::CheckFileExists(const std::string& path) { return Files::Exists(path); }

// The parameters are taken by value because the coroutine outlives the call: references could
// dangle once it resumes.
Routine UtilityHelp::PostWWW(std::string url, OrderedMap<std::string, Json> postData, OnPostWWWFinish onFinish) {
    WebRequest::Form form;
    for (const auto& [name, value] : postData)
        form.emplace_back(name, value.TextForm());
    const std::shared_ptr<WebRequest> request = WebRequest::Post(url, form);
    co_await request;
    if (request->Error().empty())
        Log::Info("request result :" + request->Text());
    else
        Log::Info("error is :" + request->Error());
    // Called after failures as well, so the callback has to look at Error() before it uses the
    // answer.
    if (onFinish)
        onFinish(*request);
}
